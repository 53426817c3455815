using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>Another player, as the service shows one. The avatar is a name for <see cref="ImageKeeper"/>, never an address.</summary>
public sealed record FriendInfo(string PlayFabId, string DisplayName, string Avatar)
{
    internal static FriendInfo From(string? id, JsonNode? profile) =>
        new(id ?? "", profile.Text("DisplayName") ?? "", profile.Text("AvatarUrl") ?? "");
}
