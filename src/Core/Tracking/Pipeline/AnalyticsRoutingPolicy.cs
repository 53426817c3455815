/*
 * Decides for each pair of event and provider whether the event is delivered, from a table of
 * event names and the providers allowed for them. Allow and AllowMany fill the table and return
 * the same instance, so calls can be chained as in CreateQuorvantaDefault. The dispatcher then
 * calls ShouldRoute once per lane for every valid event. Events missing from the table follow
 * routeUnknownEvents.
 */
using static Quorvanta.Core.Tracking.AnalyticsEventNames;

namespace Quorvanta.Core.Tracking;

/// <summary>Which outside service gets which event. The debug history and the game's own backend get them all.</summary>
public sealed class AnalyticsRoutingPolicy(bool routeUnknownEvents) : IAnalyticsRoutingPolicy
{
    public const string DebugProvider = "Debug";
    public const string FirebaseProvider = "Firebase";
    public const string GameAnalyticsProvider = "GameAnalytics";
    public const string AppMetricaProvider = "AppMetrica";
    public const string NorvekProvider = "Norvek";

    /// <summary>
    /// Provider names are compared without regard to case, both here and inside the sets of
    /// _routes; event names must match exactly.
    /// </summary>
    private static readonly StringComparer ProviderNames = StringComparer.OrdinalIgnoreCase;

    private readonly Dictionary<string, HashSet<string>> _routes = [];

    /// <summary>
    /// An event added to the game needs an entry here too, otherwise routeUnknownEvents alone
    /// decides whether the outside services get it.
    /// </summary>
    public static AnalyticsRoutingPolicy CreateQuorvantaDefault(bool routeUnknownEvents) => new AnalyticsRoutingPolicy(routeUnknownEvents)
        .AllowMany(
            [
                ScreenOpened, PopupOpened, PopupResponded, TabSelected, LanguageSelected, FeedbackSubmitted, InviteShared,
                ReferralSubmitted, RateUsResponded, SpinnerSpun, SpinnerClaimed, DailyShopRewardClaimed, TutorialStarted,
                TutorialCompleted, LiveOpsShown, LiveOpsClicked, NotificationReceived, NotificationOpened, ErrorLogged,
                ProgressionUnlocked, DeepLinkOpened,
            ],
            FirebaseProvider)
        .AllowMany(
            [
                MonthlyChallengeCalendarOpened, MonthlyChallengeDaySelected, MonthlyChallengeAttemptStarted,
                MonthlyChallengeAttemptStartFailed, MonthlyChallengeRetrySelected, MonthlyChallengeRewardGranted, SessionStarted,
                SessionEnded, ApplicationBackground, ApplicationForeground, OfferShown, OfferClicked, RemoteConfigActivated,
                RemoteConfigSyncFailed, ExperimentAssigned, AnalyticsHealth,
            ],
            FirebaseProvider, AppMetricaProvider)
        .AllowMany([HintUsed, ShuffleUsed, AdShown, AdFailed, AdRewarded, AdClicked, EconomySource, EconomySink], GameAnalyticsProvider)
        .AllowMany(
            [AdRequested, AdLoaded, AdRevenuePaid, ProgressionAbandoned], FirebaseProvider, GameAnalyticsProvider, AppMetricaProvider)
        .AllowMany([ProgressionStarted, ProgressionCompleted, ProgressionMilestoneReached], FirebaseProvider, GameAnalyticsProvider);

    /// <summary>Without providers the event is known, and reaches no outside service.</summary>
    public AnalyticsRoutingPolicy Allow(string eventName, params string[] providerNames)
    {
        if (string.IsNullOrWhiteSpace(eventName))
            throw new ArgumentException("Event name is required.", nameof(eventName));

        // A second call for the same event adds to its providers and never takes any away.
        if (!_routes.TryGetValue(eventName, out HashSet<string>? allowed))
            _routes[eventName] = allowed = new HashSet<string>(ProviderNames);
        allowed.UnionWith(providerNames);
        return this;
    }

    public AnalyticsRoutingPolicy AllowMany(IEnumerable<string> eventNames, params string[] providerNames)
    {
        foreach (string eventName in eventNames)
            Allow(eventName, providerNames);
        return this;
    }

    /// <summary>
    /// The table is asked last. HintUsed, listed for GameAnalytics alone, gives false for Firebase
    /// whatever routeUnknownEvents says, because a listed event never falls back to that flag.
    /// </summary>
    public bool ShouldRoute(AnalyticsEvent analyticsEvent, IAnalyticsProvider provider) =>
        ProviderNames.Equals(provider.Name, DebugProvider)
        || ProviderNames.Equals(provider.Name, NorvekProvider)
        || (_routes.TryGetValue(analyticsEvent.Name, out HashSet<string>? allowed) ? allowed.Contains(provider.Name) : routeUnknownEvents);
}
