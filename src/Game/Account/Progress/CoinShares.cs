using System.Globalization;
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Entries in the book of an account's coins, each with what it has ever won and spent. These totals only rise, so of two copies the higher
/// is the later. The service has the whole book, and a game what the service may lack; both merge what they hear. So a message may be lost,
/// late or repeated, and the service may forget its last hours, and still every coin counts once.
/// </summary>
public sealed class CoinShares
{
    private const long LargestTotal = 1L << 40;

    /// <summary>
    /// The service tells half as many unasked, and of the others what it is asked about. So a game holds two to six weeks of play, in
    /// messages of less than 10 kB.
    /// </summary>
    private const int LatestEntries = 100;

    private readonly OrderedDictionary<string, Share> _shares;

    private CoinShares(OrderedDictionary<string, Share> shares) => _shares = shares;

    public static CoinShares None { get; } = new([]);

    public bool IsEmpty => _shares.Count == 0;

    public CoinShares First => new(new(_shares.Take(1)));

    public IEnumerable<string> Names => _shares.Keys;

    /// <summary>All that was won, less all that was spent.</summary>
    public long Sum => _shares.Values.Sum(share => share.Won - share.Spent);

    public static CoinShares Of(IEnumerable<CoinReceipt> receipts)
    {
        OrderedDictionary<string, Share> shares = [];
        foreach (CoinReceipt receipt in receipts)
            shares[receipt.Name] = new Share(receipt.Coins, 0);
        return new CoinShares(shares);
    }

    /// <summary>Null for anything but an object.</summary>
    public static CoinShares? Read(JsonNode? json)
    {
        if (json is not JsonObject told)
            return null;

        OrderedDictionary<string, Share> shares = [];
        foreach ((string name, JsonNode? share) in told)
            shares[name] = new Share(Total(share, "won"), Total(share, "spent"));
        return new CoinShares(shares);
    }

    /// <summary>Null for an empty text.</summary>
    public static CoinShares? Parse(string json) => json.Length > 0 ? Read(JsonNode.Parse(json)) : null;

    public JsonObject ToJson()
    {
        JsonObject json = [];
        foreach ((string name, Share share) in _shares)
            json[name] = new JsonObject { ["won"] = share.Won, ["spent"] = share.Spent };
        return json;
    }

    /// <summary>For <see cref="Parse"/>.</summary>
    public string ToText() => ToJson().ToJsonString();

    /// <summary>
    /// The entries that another book lacks, less those from which coins were spent, for these are no receipts. Coins that go there take
    /// them along, or a copy of the data folder could claim one there once more.
    /// </summary>
    public IReadOnlyList<CoinReceipt> ReceiptsFor(CoinShares? other) =>
    [
        .. _shares.Where(entry => entry.Value.Spent == 0 && other?.Has(entry.Key) != true)
            .Select(entry => new CoinReceipt(entry.Key, int.CreateSaturating(entry.Value.Won))),
    ];

    public bool Has(string name) => _shares.ContainsKey(name);

    /// <param name="coins">Negative for coins spent.</param>
    public CoinShares Add(string name, long coins)
    {
        (long won, long spent) = ShareOf(name);
        return new CoinShares(new(_shares) { [name] = coins > 0 ? new(won + coins, spent) : new(won, spent - coins) });
    }

    public CoinShares MergeWith(CoinShares? other)
    {
        OrderedDictionary<string, Share> merged = new(_shares);
        foreach ((string name, Share theirs) in other?._shares ?? [])
        {
            Share ours = ShareOf(name);
            merged[name] = new Share(Math.Max(ours.Won, theirs.Won), Math.Max(ours.Spent, theirs.Spent));
        }

        return new CoinShares(merged);
    }

    /// <summary>What the service lacks of these, and the account's latest entries, which it has told last: it may forget them.</summary>
    public CoinShares WorthKeeping(CoinShares told)
    {
        HashSet<string> latest = [.. told.Names.TakeLast(LatestEntries)];
        return new(new(_shares.Where(entry => latest.Contains(entry.Key) || entry.Value != told.ShareOf(entry.Key))));
    }

    private static long Total(JsonNode? share, string key) =>
        long.TryParse(share.Text(key), CultureInfo.InvariantCulture, out long total) ? Math.Clamp(total, 0, LargestTotal) : 0;

    private Share ShareOf(string name) => _shares.GetValueOrDefault(name) ?? new Share(0, 0);

    // A class: the collections of a struct would have to be compiled in the home screen's first frames, and make one of them late.
    private sealed record Share(long Won, long Spent);
}
