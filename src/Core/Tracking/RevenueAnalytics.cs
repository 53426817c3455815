/*
 * Builds the events around money, remote configuration and experiments, and hands them to
 * EventBuilder. A public call starts a builder with the event's name, chains its fields and
 * returns what sending reports; calls that refuse their input return false before a builder
 * exists. The private extensions Ad, Offer and Audience hold the fields that related events share,
 * so a key changed there changes in all of them. Configuration and experiment calls also set
 * global properties on Analytics, and do so before they send. No attempt or request is remembered
 * here, so the caller must carry the ids from one call to the next.
 */
using static Quorvanta.Core.Tracking.AnalyticsEventNames;
using static Quorvanta.Core.Tracking.AnalyticsText;
using static Quorvanta.Core.Tracking.EventBuilder;

namespace Quorvanta.Core.Tracking;

/// <summary>The events of ads, offers, coins, configuration and experiments. Each call tells whether the event was accepted.</summary>
public static class RevenueAnalytics
{
    /// <summary>
    /// Goes into both provider fields when the caller names no provider.
    /// </summary>
    private const string NoNetworkChosen = "mediation";

    /// <summary>The id of an ad request or of a transaction.</summary>
    public static string NewAttemptId() => ProductAnalytics.NewAttemptId();

    /// <summary>
    /// The later calls for the same ad need this requestId again, as "request_id" is what ties
    /// their events together.
    /// </summary>
    public static bool TrackAdRequested(string? requestId, string? adFormat, string? adProvider, string? placement) =>
        Event(AdRequested).Ad(requestId, adFormat, adProvider, placement).Send();

    public static bool TrackAdLoaded(string? requestId, string? adFormat, string? adProvider, string? placement, long latencyMs) =>
        Event(AdLoaded).Ad(requestId, adFormat, adProvider, placement).AtLeastZero("latency_ms", latencyMs).Send();

    public static bool TrackAdImpression(string? requestId, string? adFormat, string? adProvider, string? placement) =>
        Event(AdShown).Ad(requestId, adFormat, adProvider, placement).Send();

    /// <summary>
    /// The mediation provider is optional here, whereas the revenue event passes it as a regular
    /// token.
    /// </summary>
    public static bool TrackAdClicked(
        string? requestId, string? adFormat, string? adProvider, string? placement, string? mediationProvider = null) =>
        Event(AdClicked).Ad(requestId, adFormat, adProvider, placement).OptionalToken("mediation_provider", mediationProvider).Send();

    /// <summary>
    /// The stage tells where the ad failed and the reason why; both are separate tokens, so they
    /// can be grouped apart.
    /// </summary>
    public static bool TrackAdFailed(
        string? requestId, string? adFormat, string? adProvider, string? placement,
        string? failureStage, string? failureReason, long latencyMs) =>
        Event(AdFailed).Ad(requestId, adFormat, adProvider, placement).Token("failure_stage", failureStage)
            .Token("failure_reason", failureReason).AtLeastZero("latency_ms", latencyMs).Send();

    /// <summary>
    /// The format is fixed, so callers pass none. Type and amount describe the reward and may be
    /// missing without holding back the event.
    /// </summary>
    public static bool TrackAdRewarded(string? requestId, string? adProvider, string? placement, string? rewardType, long rewardAmount) =>
        Event(AdRewarded).Ad(requestId, "rewarded_video", adProvider, placement)
            .OptionalToken("reward_type", rewardType).IfPositive("reward_amount", rewardAmount).Send();

    /// <summary>
    /// For callers that know one id and one provider. The id "a1" becomes both "request_id" and
    /// "impression_id", and the provider also serves as the mediation provider. The nulls and the
    /// depth of 0 mean that nothing is known of them.
    /// </summary>
    public static bool TrackAdRevenue(
        string? impressionId, string? adFormat, string? adProvider, string? placement,
        double revenue, string? currency, string? precision) =>
        TrackAdRevenue(
            impressionId, impressionId, adFormat, adProvider, adProvider, placement, revenue, currency, precision,
            adUnitId: null, creativeId: null, impressionDepth: 0);

    /// <summary>
    /// A negative or NaN revenue fails the comparison and returns false, while zero goes on. Ad has
    /// already given "ad_provider" with the "mediation" fallback; the second Token names it without
    /// that fallback, and "provider" keeps it. SendIfGiven gets the raw currency because the
    /// normalized one is never blank: a null has turned into "UNKNOWN" by then.
    /// </summary>
    public static bool TrackAdRevenue(
        string? requestId, string? impressionId, string? adFormat, string? mediationProvider, string? adProvider, string? placement,
        double revenue, string? currency, string? precision, string? adUnitId, string? creativeId, int impressionDepth) =>
        revenue >= 0 && Event(AdRevenuePaid).Ad(requestId, adFormat, adProvider, placement).Token("ad_provider", adProvider)
            .Identifier("impression_id", impressionId).Token("mediation_provider", mediationProvider).Value("revenue", revenue)
            .Value("currency", NormalizeCurrency(currency)).Token("revenue_precision", precision)
            .OptionalIdentifier("ad_unit_id", adUnitId).OptionalIdentifier("creative_id", creativeId)
            .IfPositive("impression_depth", impressionDepth).SendIfGiven(currency);

    /// <summary>
    /// Offer takes the gateway before the impression id, unlike the parameters here. Both are
    /// strings, so the compiler wouldn't notice a swap.
    /// </summary>
    public static bool TrackOfferShown(
        string? offerId, string? offerType, string? placement, double price, string? currency,
        string? impressionId = null, string? playerSegment = null, string? configVersion = null, string? gateway = null) =>
        Event(OfferShown).Offer(offerId, offerType, placement, price, currency, gateway, impressionId)
            .Audience(playerSegment, configVersion).Send();

    /// <summary>
    /// The purchase attempt goes out under two keys with the same value. Pass the id that the
    /// purchase itself uses, or the click can't be matched to it.
    /// </summary>
    public static bool TrackOfferClicked(
        string? offerId, string? offerType, string? placement, double price, string? currency, string? impressionId = null,
        string? purchaseAttemptId = null, string? playerSegment = null, string? configVersion = null, string? gateway = null) =>
        Event(OfferClicked).Offer(offerId, offerType, placement, price, currency, gateway, impressionId)
            .OptionalIdentifier("attempt_id", purchaseAttemptId).OptionalIdentifier("purchase_attempt_id", purchaseAttemptId)
            .Audience(playerSegment, configVersion).Send();

    public static bool TrackEconomySource(
        string? currency, long amount, string? itemType, string? itemId, string? transactionId, long balanceAfter, string? triggerEvent) =>
        TrackEconomy(EconomySource, currency, amount, itemType, itemId, transactionId, balanceAfter, triggerEvent);

    /// <summary>
    /// The event's name carries the direction, not the sign: spending 50 coins is an amount of 50,
    /// and -50 would be refused.
    /// </summary>
    public static bool TrackEconomySink(
        string? currency, long amount, string? itemType, string? itemId, string? transactionId, long balanceAfter, string? triggerEvent) =>
        TrackEconomy(EconomySink, currency, amount, itemType, itemId, transactionId, balanceAfter, triggerEvent);

    /// <summary>
    /// Sets the version for the events that follow, without sending one itself.
    /// </summary>
    public static void SetActiveRemoteConfigVersion(string? version) =>
        Analytics.SetGlobalProperty("remote_config_version", NormalizeToken(version));

    public static bool TrackRemoteConfigActivated(
        string? previousVersion, string? activatedVersion, string? source, string? country,
        long durationMs, bool configChanged, int attemptNumber)
    {
        // Comes before the event, so that the global version already agrees with
        // "activated_version" when it is sent.
        SetActiveRemoteConfigVersion(activatedVersion);
        // A blank country leaves the earlier global value in place, though the event below still
        // gets its own country field.
        if (!string.IsNullOrWhiteSpace(country))
            Analytics.SetGlobalProperty("country", NormalizeToken(country));

        // Attempts count from 1, so a 0 or a negative number is sent as 1.
        return Event(RemoteConfigActivated).Token("previous_version", previousVersion).Token("activated_version", activatedVersion)
            .Token("source", source).Token("country", country).AtLeastZero("duration_ms", durationMs)
            .Value("config_changed", configChanged).Value("attempt_number", Math.Max(attemptNumber, 1)).Send();
    }

    public static bool TrackRemoteConfigSyncFailed(
        string? activeFallbackVersion, string? fallbackSource, string? country, string? failureStage, string? failureReason,
        string? errorMessage, string? serverHost, long httpStatus, long durationMs, int attemptNumber)
    {
        // After a failed sync the game runs on the fallback, so that is the version later events
        // must carry. The global country isn't touched here.
        SetActiveRemoteConfigVersion(activeFallbackVersion);
        return Event(RemoteConfigSyncFailed).Token("active_fallback_version", activeFallbackVersion)
            .Token("fallback_source", fallbackSource).Token("country", country)
            .Token("failure_stage", failureStage).Token("failure_reason", failureReason)
            .Token("error_message", errorMessage, maxLength: 100, fallback: "none").Token("server_host", serverHost, maxLength: 100)
            .AtLeastZero("http_status", httpStatus).AtLeastZero("duration_ms", durationMs)
            .Value("attempt_number", Math.Max(attemptNumber, 1)).Send();
    }

    /// <summary>For a variant that the player has been assigned before.</summary>
    public static void SetActiveExperiment(string? experimentId, string? variant)
    {
        // Worked out once for the global and the user property, so the two can't differ.
        string group = NormalizeToken(variant, "default", IdLength);
        Analytics.SetGlobalProperty("experiment_id", NormalizeToken(experimentId, maxLength: IdLength));
        Analytics.SetGlobalProperty("experiment_variant", group);
        Analytics.SetUserProperty("experiment_variant", group);
    }

    /// <summary>
    /// Use this for a new assignment and SetActiveExperiment for a known one, which sends no event.
    /// The fallback and length limit match those used there, so a change to either belongs in both
    /// places.
    /// </summary>
    public static bool TrackExperimentAssigned(string? experimentId, string? variant)
    {
        SetActiveExperiment(experimentId, variant);
        return Event(ExperimentAssigned).Token("experiment_id", experimentId, IdLength)
            .Token("experiment_variant", variant, IdLength, fallback: "default").Send();
    }

    /// <summary>
    /// An amount of zero or less returns false and sends nothing. NorvekEventMapper reads
    /// "currency", "amount", "item_id" and "trigger_event" by these names, so renaming one here
    /// would make it refuse the event or lose the field. A blank transaction id gets a new one that
    /// the caller never learns; pass your own if it must match another record. The balance is sent
    /// as given, even when negative.
    /// </summary>
    private static bool TrackEconomy(
        string eventName, string? currency, long amount, string? itemType, string? itemId,
        string? transactionId, long balanceAfter, string? triggerEvent) =>
        amount > 0 && Event(eventName).Token("currency", currency, fallback: "coin").Value("amount", amount)
            .Token("economy_item_type", itemType).Token("economy_item_id", itemId, IdLength)
            .Token("item_type", itemType).Token("item_id", itemId, IdLength).Token("trigger_event", triggerEvent, IdLength)
            .Identifier("transaction_id", string.IsNullOrWhiteSpace(transactionId) ? NewAttemptId() : transactionId)
            .Value("balance_after", balanceAfter).Send();

    /// <summary>
    /// " usd " becomes "USD" and a blank becomes "UNKNOWN". The code isn't compared with any list
    /// of currencies.
    /// </summary>
    private static string NormalizeCurrency(string? currency) =>
        string.IsNullOrWhiteSpace(currency) ? "UNKNOWN" : currency.Trim().ToUpperInvariant();

    /// <summary>
    /// Writes the provider under two keys with the same fallback; a change to one key's value
    /// belongs in the other too.
    /// </summary>
    private static EventBuilder Ad(this EventBuilder builder, string? requestId, string? adFormat, string? adProvider, string? placement) =>
        builder.Identifier("request_id", requestId).Token("ad_format", adFormat).Token("ad_provider", adProvider, fallback: NoNetworkChosen)
            .Token("provider", adProvider, fallback: NoNetworkChosen).Token("placement", placement, IdLength);

    /// <summary>
    /// The one offer id fills "offer_id", "item_id" and "product_id", so reports keyed by any of
    /// them find the offer. The currency is never blank here, even for an offer without one.
    /// </summary>
    private static EventBuilder Offer(
        this EventBuilder builder, string? offerId, string? offerType, string? placement,
        double price, string? currency, string? gateway, string? impressionId) =>
        builder.Token("offer_id", offerId, IdLength).Token("item_id", offerId, IdLength).Token("product_id", offerId, IdLength)
            .Token("offer_type", offerType).Token("placement", placement, IdLength).AtLeastZero("value", price)
            .Value("currency", NormalizeCurrency(currency)).OptionalToken("gateway", gateway)
            .OptionalIdentifier("impression_id", impressionId);

    /// <summary>
    /// This version belongs to the offer's event alone and is separate from the global
    /// "remote_config_version".
    /// </summary>
    private static EventBuilder Audience(this EventBuilder builder, string? playerSegment, string? configVersion) =>
        builder.OptionalToken("player_segment", playerSegment).OptionalToken("config_version", configVersion);
}
