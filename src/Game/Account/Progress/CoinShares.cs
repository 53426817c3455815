using System.Collections.Immutable;
using System.Globalization;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>
/// How many coins each installation has ever won and spent on an account. These totals only rise, so of two copies the higher is the
/// later. The service and every installation keep a copy and merge what they hear: a message may be lost, late or repeated, and the
/// service may forget its last hours, and still every coin counts once.
/// </summary>
public sealed class CoinShares
{
    private const long LargestTotal = 1L << 40;

    private readonly ImmutableDictionary<string, (long Won, long Spent)> _totals;

    private CoinShares(ImmutableDictionary<string, (long Won, long Spent)> totals) => _totals = totals;

    /// <summary>All that was won, less all that was spent.</summary>
    public long Sum => _totals.Values.Sum(total => total.Won - total.Spent);

    /// <summary>Null for anything but an object.</summary>
    public static CoinShares? Read(JsonNode? json) => json is JsonObject shares
        ? new(shares.ToImmutableDictionary(share => share.Key, share => (Total(share.Value, "won"), Total(share.Value, "spent"))))
        : null;

    public JsonObject ToJson() => new(_totals.Select(
        share => KeyValuePair.Create(share.Key, (JsonNode?)new JsonObject { ["won"] = share.Value.Won, ["spent"] = share.Value.Spent })));

    /// <param name="change">Negative for coins spent.</param>
    public CoinShares Add(string installation, int change)
    {
        (long won, long spent) = _totals.GetValueOrDefault(installation);
        return new(_totals.SetItem(installation, change > 0 ? (won + change, spent) : (won, spent - change)));
    }

    public CoinShares MergeWith(CoinShares other) => new(_totals.SetItems(other._totals.Select(share =>
    {
        (long won, long spent) = _totals.GetValueOrDefault(share.Key);
        return KeyValuePair.Create(share.Key, (Math.Max(won, share.Value.Won), Math.Max(spent, share.Value.Spent)));
    })));

    private static long Total(JsonNode? share, string key) =>
        long.TryParse(share.Text(key), CultureInfo.InvariantCulture, out long total) ? Math.Clamp(total, 0, LargestTotal) : 0;
}
