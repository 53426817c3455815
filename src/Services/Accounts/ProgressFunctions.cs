using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>The server functions for levels, score and coins.</summary>
internal sealed class ProgressFunctions(AccountBook book, CoinBook coins, Leaderboards boards)
{
    public const string TotalScore = "Player Total Score";

    private const string LevelPrefix = "Player Level_";
    private const string ReferralCoins = "RG";
    private const string ReferralBadge = "referralBadge";
    private const int ReferralReward = 300;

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
            ["serverCoins"] = caller.Currencies.GetValueOrDefault(CoinBook.Coins),
            ["coinShares"] = coins.Tell(caller, CoinBook.ReadNames(arguments, "coinShares")),
            ["totalScore"] = caller.Statistics[TotalScore],

            // The game forces its restore offer for everything but 0, "false" included.
            ["forceSync"] = 0,
            ["levels"] = Languages.Select(name => (JsonNode)caller.Statistics.GetValueOrDefault(LevelPrefix + name)).ToJsonArray(),
            ["weeklyProtocolVersion"] = 2,
        };
    }

    /// <summary>The wallet of an older game replaces the balance.</summary>
    public JsonObject UpdateCoins(StoredAccount caller, JsonNode? arguments)
    {
        JsonObject? shares = CoinBook.ReadUpload(arguments);
        if (shares is not null)
            coins.Raise(caller, shares);
        else
            caller.Currencies[CoinBook.Coins] = arguments.Count("amount");
        book.Save(caller);
        return new JsonObject
        {
            ["serverCoins"] = caller.Currencies.GetValueOrDefault(CoinBook.Coins),
            ["coinShares"] = coins.Tell(caller, shares?.Select(share => share.Key)),
        };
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
}
