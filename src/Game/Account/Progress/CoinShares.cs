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

    private readonly Dictionary<string, Share> _shares;

    private CoinShares(Dictionary<string, Share> shares) => _shares = shares;

    public static CoinShares None { get; } = new([]);

    /// <summary>All that was won, less all that was spent.</summary>
    public long Sum => _shares.Values.Sum(share => share.Won - share.Spent);

    /// <summary>Null for anything but an object.</summary>
    public static CoinShares? Read(JsonNode? json)
    {
        if (json is not JsonObject told)
            return null;

        Dictionary<string, Share> shares = [];
        foreach ((string installation, JsonNode? share) in told)
            shares[installation] = new Share(Total(share, "won"), Total(share, "spent"));
        return new CoinShares(shares);
    }

    public JsonObject ToJson()
    {
        JsonObject json = [];
        foreach ((string installation, Share share) in _shares)
            json[installation] = new JsonObject { ["won"] = share.Won, ["spent"] = share.Spent };
        return json;
    }

    /// <param name="change">Negative for coins spent.</param>
    public CoinShares Add(string installation, int change)
    {
        (long won, long spent) = ShareOf(installation);
        return new CoinShares(new(_shares) { [installation] = change > 0 ? new(won + change, spent) : new(won, spent - change) });
    }

    public bool Has(string name) => _shares.ContainsKey(name);

    /// <summary>Whether both count the same under this name.</summary>
    public bool HasSame(string installation, CoinShares? other) => ShareOf(installation) == other?.ShareOf(installation);

    public CoinShares MergeWith(CoinShares other)
    {
        Dictionary<string, Share> merged = new(_shares);
        foreach ((string installation, Share theirs) in other._shares)
        {
            Share ours = ShareOf(installation);
            merged[installation] = new Share(Math.Max(ours.Won, theirs.Won), Math.Max(ours.Spent, theirs.Spent));
        }

        return new CoinShares(merged);
    }

    private static long Total(JsonNode? share, string key) =>
        long.TryParse(share.Text(key), CultureInfo.InvariantCulture, out long total) ? Math.Clamp(total, 0, LargestTotal) : 0;

    private Share ShareOf(string installation) => _shares.GetValueOrDefault(installation) ?? new Share(0, 0);

    // A class: the collections of a struct would have to be compiled in the home screen's first frames, and make one of them late.
    private sealed record Share(long Won, long Spent);
}
