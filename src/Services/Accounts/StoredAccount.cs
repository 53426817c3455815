using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Quorvanta.Services.Accounts;

/// <summary>All that the service knows of one player, apart from the user data.</summary>
public sealed class StoredAccount
{
    public required string Id { get; init; }
    public required string Username { get; init; }
    public required string PasswordHash { get; init; }
    public string? DisplayName { get; set; }
    public string? AvatarUrl { get; set; }
    public string? Email { get; set; }
    public string? PushToken { get; set; }

    /// <summary>When each ticket expires, by its hash.</summary>
    public Dictionary<string, DateTimeOffset> Tickets { get; set; } = [];

    /// <summary>The subject of each linked identity, by its connection.</summary>
    public Dictionary<string, string> OpenIds { get; set; } = [];

    public Dictionary<string, int> Statistics { get; set; } = [];

    /// <summary>Which of all the service's raises set each statistic: of equal scores, the earlier leads.</summary>
    public Dictionary<string, long> ReachedAs { get; set; } = [];

    /// <summary>The parts of this week's score, by the names that the uploads gave them.</summary>
    public Dictionary<string, int> WeeklyTallies { get; set; } = [];

    /// <summary>The same of weeks that the clock has left, in case that it was wrong and comes back.</summary>
    public Dictionary<long, Dictionary<string, int>> OtherWeeks { get; set; } = [];

    public Dictionary<string, int> Currencies { get; set; } = [];

    /// <summary>The latest entries of the <see cref="CoinBook"/>, in the order in which they last rose.</summary>
    public Dictionary<string, CoinShare> CoinShares { get; set; } = [];

    /// <summary>The tags of the latest subtractions, by which a game that missed a confirmation sees that it was given.</summary>
    public List<string> Receipts { get; set; } = [];

    public List<string> Items { get; set; } = [];
    public List<string> Friends { get; set; } = [];

    /// <summary>The players whom this one has asked to be friends.</summary>
    public HashSet<string> Asked { get; set; } = [];

    public void Grant(string currency, long amount) =>
        Currencies[currency] = int.CreateSaturating(Currencies.GetValueOrDefault(currency) + amount);

    /// <summary>What every other player may see.</summary>
    public JsonObject ToProfile() => ToProfile(Id, DisplayName, AvatarUrl);

    public static JsonObject ToProfile(string id, string? displayName, string? avatarUrl) =>
        new() { ["PlayerId"] = id, [nameof(DisplayName)] = displayName, [nameof(AvatarUrl)] = avatarUrl };

    public JsonObject ToAccountInfo() => new()
    {
        ["PlayFabId"] = Id,
        ["TitleInfo"] = new JsonObject { [nameof(DisplayName)] = DisplayName, [nameof(AvatarUrl)] = AvatarUrl },
    };
}

[JsonSerializable(typeof(StoredAccount))]
internal sealed partial class StoredAccountJson : JsonSerializerContext;
