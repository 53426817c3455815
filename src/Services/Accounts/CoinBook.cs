using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>
/// All that was ever done to an account's coins, as a bank keeps its book. Each run of a game has an entry, each purchase and each reward.
/// The account's record holds the latest ones, and the older ones have rows of their own, so no limit ever ends the book.
/// </summary>
internal sealed class CoinBook(ServiceStore store)
{
    public const string Coins = "GC";

    private const int EntriesInRecord = 50;

    /// <summary>In one message. A game that has been played for ten years without the service has as many to tell.</summary>
    private const int MostEntries = 40_000;

    private const int LongestName = 64;

    /// <summary>Coins that nobody won, in place of those that were spent twice.</summary>
    private const string Forgiven = "forgiven";

    private static readonly CoinShare Nothing = new(0, 0);

    /// <summary>The names in a caller's question, which are one text. Null for an older game, which asks for none.</summary>
    public static string[]? ReadNames(JsonNode? question, string key)
    {
        string[]? names = question.Member(key).AsText()?.Split(' ');
        return names is { Length: > MostEntries } ? throw Arguments.Invalid(key) : names;
    }

    /// <summary>Null for an older game, which sends only its wallet.</summary>
    public static JsonObject? ReadUpload(JsonNode? arguments) => arguments.Entries("coinShares", MostEntries);

    /// <summary>
    /// Changes the balance by as much as the entries have risen. So an upload undoes nothing that another installation has done, and counts
    /// once however often it comes. Saving the account is the caller's part.
    /// </summary>
    public void Raise(StoredAccount account, JsonObject upload)
    {
        long change = 0;
        Dictionary<string, CoinShare> raised = [];
        foreach ((string name, JsonNode? told) in upload)
        {
            if (name.Length > LongestName)
                throw Arguments.Invalid("coinShares");
            CoinShare held = Find(account, name) ?? Nothing;
            var higher = new CoinShare(Math.Max(held.Won, told.Total("won")), Math.Max(held.Spent, told.Total("spent")));
            if (higher == held)
                continue;
            raised[name] = higher;
            change += higher.Won - held.Won - (higher.Spent - held.Spent);
        }

        // Two installations may have spent the same coins before either heard of the other. Nobody is left in debt. What is forgiven is
        // an entry too, so that the entries add up to the balance also after this service has been set back.
        long debt = -(account.Currencies.GetValueOrDefault(Coins) + change);
        if (debt > 0)
        {
            CoinShare before = raised.GetValueOrDefault(Forgiven) ?? Find(account, Forgiven) ?? Nothing;
            raised[Forgiven] = before with { Won = before.Won + debt };
            change += debt;
        }

        Enter(account, raised);
        account.Grant(Coins, change);
    }

    /// <summary>What the book says of these entries and, after them, the latest ones. All there are where none are named.</summary>
    public JsonObject Tell(StoredAccount account, IEnumerable<string>? names)
    {
        IEnumerable<string> older = (names ?? store.Keys(ShelfOf(account))).Where(name => !account.CoinShares.ContainsKey(name));
        JsonObject told = [];
        foreach (string name in older.Concat(account.CoinShares.Keys))
        {
            if (Find(account, name) is { } share)
                told[name] = new JsonObject { ["won"] = share.Won, ["spent"] = share.Spent };
        }

        return told;
    }

    private static string ShelfOf(StoredAccount account) => $"accounts.coins {account.Id}";

    private CoinShare? Find(StoredAccount account, string name) =>
        account.CoinShares.TryGetValue(name, out CoinShare? latest) ? latest
        : store.Get(ShelfOf(account), name)?.Split(' ') is [string won, string spent] ? new CoinShare(long.Parse(won), long.Parse(spent))
        : null;

    private void Enter(StoredAccount account, Dictionary<string, CoinShare> raised)
    {
        List<KeyValuePair<string, CoinShare>> entries = [.. account.CoinShares.ExceptBy(raised.Keys, entry => entry.Key), .. raised];
        foreach ((string name, CoinShare share) in entries.SkipLast(EntriesInRecord))
            store.Set(ShelfOf(account), name, $"{share.Won} {share.Spent}");
        account.CoinShares = entries.TakeLast(EntriesInRecord).ToDictionary();
    }
}
