using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>Which parts of a player's profile a call asks for.</summary>
public static class ProfileConstraints
{
    public static JsonObject NameAndAvatar() => new() { ["ShowDisplayName"] = true, ["ShowAvatarUrl"] = true };
}
