using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>The server functions for levels, score and coins.</summary>
internal sealed class ProgressFunctions(AccountBook book, Leaderboards boards)
{
    public const string TotalScore = "Player Total Score";

    private const string LevelPrefix = "Player Level_";
    private const string Coins = "GC";
    private const string ReferralCoins = "RG";
    private const string ReferralBadge = "referralBadge";
    private const int ReferralReward = 300;
    private const int MostShares = 1000;
    private const int LongestShareName = 64;

    /// <summary>Coins that nobody won, in place of those that were spent twice.</summary>
    private const string Forgiven = "forgiven";

    private static readonly string[] Languages = ["Persian", "English", "Arabic", "Turkish"];

    /// <summary>Levels and the total score never fall: an installation that is behind hears of it in the answer.</summary>
    public JsonObject UpdateLevel(StoredAccount caller, JsonNode? arguments)
    {
        string language = arguments.Text("language");
        if (!Languages.Contains(language))
            throw Arguments.Invalid("language");

        boards.Raise(caller, LevelPrefix + language, arguments.Count("level"));
        boards.Raise(caller, TotalScore, arguments.Count("totalScore"));
        boards.RaiseWeekly(caller, arguments);
        book.Save(caller);
        return new JsonObject
        {
            ["serverCoins"] = caller.Currencies.GetValueOrDefault(Coins),
            ["coinShares"] = caller.CoinSharesToJson(),
            ["totalScore"] = caller.Statistics[TotalScore],

            // The game forces its restore offer for everything but 0, "false" included.
            ["forceSync"] = 0,
            ["levels"] = Languages.Select(name => (JsonNode)caller.Statistics.GetValueOrDefault(LevelPrefix + name)).ToJsonArray(),
            ["weeklyProtocolVersion"] = 2,
        };
    }

    /// <summary>
    /// An upload with shares changes the balance by as much as they have risen, so it undoes nothing that another installation has
    /// done, and counts once however often it comes. An older game sends only its wallet, which replaces the balance.
    /// </summary>
    public JsonObject UpdateCoins(StoredAccount caller, JsonNode? arguments)
    {
        if (arguments.Member("coinShares") is JsonObject shares)
            RaiseShares(caller, shares);
        else
            caller.Currencies[Coins] = arguments.Count("amount");
        book.Save(caller);
        return new JsonObject { ["serverCoins"] = caller.Currencies[Coins], ["coinShares"] = caller.CoinSharesToJson() };
    }

    /// <summary>The friend gets the coins; the caller gets a badge, which allows no second time.</summary>
    public JsonArray RedeemReferral(StoredAccount caller, JsonNode? arguments)
    {
        StoredAccount friend = book.Find(arguments.OptionalText("referralCode") ?? arguments.OptionalText("referralCodeOnGenericId"))
            ?? throw new RefusedException(Refusal.AccountNotFound, "No account has this code");
        if (friend.Id == caller.Id)
            throw new RefusedException(Refusal.InvalidParams, "Players cannot invite themselves");
        if (caller.Items.Contains(ReferralBadge))
            throw new RefusedException(Refusal.InvalidParams, "The player has redeemed a code before");

        friend.Grant(ReferralCoins, ReferralReward);
        caller.Items.Add(ReferralBadge);
        book.Save(friend);
        book.Save(caller);
        return new JsonArray(new JsonObject { ["ItemId"] = ReferralBadge });
    }

    private static void RaiseShares(StoredAccount caller, JsonObject shares)
    {
        long change = 0;
        foreach ((string installation, JsonNode? told) in shares)
        {
            CoinShare held = caller.CoinShares.GetValueOrDefault(installation) ?? new CoinShare(0, 0);
            CoinShare raised = caller.CoinShares[installation] =
                new CoinShare(Math.Max(held.Won, told.Total("won")), Math.Max(held.Spent, told.Total("spent")));
            change += raised.Won - held.Won - (raised.Spent - held.Spent);
            if (installation.Length > LongestShareName || caller.CoinShares.Count > MostShares)
                throw Arguments.Invalid("coinShares");
        }

        // Two installations may have spent the same coins before either heard of the other. Nobody is left in debt. What is forgiven is
        // told like a share, so that the shares add up to the balance also after this service has been set back.
        long debt = -(caller.Currencies.GetValueOrDefault(Coins) + change);
        if (debt > 0)
        {
            CoinShare before = caller.CoinShares.GetValueOrDefault(Forgiven) ?? new CoinShare(0, 0);
            caller.CoinShares[Forgiven] = before with { Won = before.Won + debt };
            change += debt;
        }

        caller.Grant(Coins, change);
    }
}
