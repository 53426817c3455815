/*
 * Turns the free-form reason and source of a coin movement into the type, id and trigger that
 * analytics receives, plus a new attempt id. CurrencyController asks for every spend, and for
 * gains that bring no context. Known sources are matched without spaces or case; others pass
 * through under their own names.
 */
namespace Quorvanta.Game.Economy;

/// <summary>What analytics calls a gain or a spend of coins.</summary>
internal static class EconomyReasons
{
    private const StringComparison AnyCase = StringComparison.OrdinalIgnoreCase;

    public static EconomyAnalyticsContext OfSpend(string reason, string source)
    {
        string name = source.Replace(" ", "");
        if (name.Equals("MonthlyChallengeExtraTime", AnyCase))
            return Transaction(EconomyItemTypes.Retry, "monthly_challenge_retry", "monthly_challenge_retry_selected");
        // Any source that contains "Hint" ends here, such as "Free Hint"; the rest keep their name
        // without spaces.
        return name.Contains("Hint", AnyCase)
            ? Transaction(EconomyItemTypes.Hint, "hint_normal", "hint_used")
            : Transaction(EconomyItemTypes.Spend, name, reason);
    }

    public static EconomyAnalyticsContext OfGain(string reason, string source)
    {
        // Tested before the source, so a purchase from "Shop" is not taken for the shop's free
        // reward.
        if (reason.Equals("Purchase", AnyCase))
            return Transaction(EconomyItemTypes.Purchase, "purchase_coinpack", "purchase_completed");

        // "Main Level Complete" becomes "mainlevelcomplete" and matches below. An unlisted source
        // is reported as it came, spaces included.
        string name = source.Replace(" ", "");
        (string id, string trigger) = name.ToLowerInvariant() switch
        {
            "mainseasonprize" => ("season_reward", "popup_responded"),
            "specialrewardvideo" => ("gameplay_ad_reward", "ad_rewarded"),
            "spinner" => ("spinner_reward", "spinner_claimed"),
            "gameupdatereward" => ("update_reward", "popup_responded"),
            "extraworddialog" => ("gameplay_extraword_reward", "popup_responded"),
            "mainlevelcomplete" => ("gameplay_level_reward", "progression_completed"),
            "shop" => ("dailyshop_free_reward", "dailyshop_reward_claimed"),
            "referral" => ("referral_reward", "referral_submitted"),
            "returnnotification" or "notification" => ("notification_reward", "notification_opened"),
            _ => (OrUnknown(source), OrUnknown(reason)),
        };
        // The type depends on the name alone, so an unlisted source with "Video" in it is an ad
        // reward too.
        return Transaction(name.Contains("Video", AnyCase) ? EconomyItemTypes.AdReward : EconomyItemTypes.Reward, id, trigger);
    }

    public static string OrUnknown(string? name) => string.IsNullOrWhiteSpace(name) ? AnalyticsText.Unknown : name;

    private static EconomyAnalyticsContext Transaction(string type, string id, string trigger) =>
        new(type, id, trigger, RevenueAnalytics.NewAttemptId());
}
