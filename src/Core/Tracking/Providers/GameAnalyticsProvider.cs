/*
 * Offers each event to the progression, resource and ad handlers in turn, and sends it as a design
 * event if none accepts it. A handler returns true only after it has sent the event, so an event
 * goes out once. User id, language and consent are stored when set, and Initialize passes them on.
 * Unlike events, which are dropped until State is Ready, they can therefore be set at any time.
 */
using static Quorvanta.Core.Tracking.AnalyticsEventNames;
using static Quorvanta.Core.Tracking.AnalyticsProviderState;
using static Quorvanta.Core.Tracking.AnalyticsText;

namespace Quorvanta.Core.Tracking;

/// <summary>Sorts events into GameAnalytics' four kinds: progression, resource, ad, and design for all the rest.</summary>
public sealed class GameAnalyticsProvider(IGameAnalytics sdk) : IAnalyticsProvider
{
    private AnalyticsConsent _consent = AnalyticsConsent.Denied;
    private string? _userId;
    /// <summary>
    /// Null until the language property is first set, in which case Initialize leaves the dimension
    /// alone.
    /// </summary>
    private string? _appLanguage;

    public string Name => AnalyticsRoutingPolicy.GameAnalyticsProvider;

    public AnalyticsProviderState State { get; private set; }

    public void Initialize()
    {
        if (State is Initializing or Ready)
            return;

        State = Initializing;
        // The SDK may have been started elsewhere, and then it is only adopted.
        if (!sdk.IsInitialized)
            sdk.Initialize();
        // Must come before the calls below: SetUserId and SetConsent forward their value only when
        // State is Ready.
        State = Ready;
        SetUserId(_userId);
        if (_appLanguage is not null)
            sdk.SetCustomDimension01(_appLanguage);
        SetConsent(_consent);
    }

    public void Track(AnalyticsEvent analyticsEvent)
    {
        if (State != Ready || !_consent.AnalyticsStorage)
            return;

        // The order of short-circuiting matters: the first handler that returns true stops the
        // rest.
        if (!TryTrackProgression(analyticsEvent) && !TryTrackResource(analyticsEvent) && !TryTrackAd(analyticsEvent))
            sdk.NewDesignEvent(analyticsEvent.Name, analyticsEvent.Properties);
    }

    public void SetUserId(string? userId)
    {
        _userId = userId;
        // A blank id is stored but not sent, so clearing the user leaves the SDK with the id it
        // had.
        if (State == Ready && !string.IsNullOrWhiteSpace(userId))
            sdk.SetCustomId(userId);
    }

    public void SetUserProperty(string name, string value)
    {
        // The app language is the only property passed on; others are ignored.
        if (name != ProductAnalytics.AppLanguageUserProperty)
            return;

        // The service takes only the values that a dimension was set up with.
        _appLanguage = Locale.All.Any(locale => locale.Code == value) ? value : Unknown;
        if (State == Ready)
            sdk.SetCustomDimension01(_appLanguage);
    }

    public void SetConsent(AnalyticsConsent consent)
    {
        _consent = consent;
        if (State == Ready)
            sdk.SetEnabledEventSubmission(consent.AnalyticsStorage);
    }

    public void Flush()
    {
    }

    public void Shutdown() => State = Disabled;

    /// <summary>
    /// Null means that the event is not an ad action, which sends it on as a design event. Paid ad
    /// revenue takes that way.
    /// </summary>
    private static GAAdAction? ToAdAction(string eventName) => eventName switch
    {
        AdRequested => GAAdAction.Request,
        AdLoaded => GAAdAction.Loaded,
        AdShown => GAAdAction.Show,
        AdFailed => GAAdAction.FailedShow,
        AdRewarded => GAAdAction.RewardReceived,
        AdClicked => GAAdAction.Clicked,
        _ => null,
    };

    /// <summary>
    /// An absent or unlisted format becomes Undefined, so the ad event is still sent.
    /// </summary>
    private static GAAdType ToAdType(string? format) => format switch
    {
        "banner" => GAAdType.Banner,
        "interstitial" => GAAdType.Interstitial,
        "rewarded_video" => GAAdType.RewardedVideo,
        "video" => GAAdType.Video,
        "app_open" => GAAdType.AppOpen,
        _ => GAAdType.Undefined,
    };

    private static GAAdError ToAdError(string? reason) => reason switch
    {
        "offline" => GAAdError.Offline,
        "no_fill" => GAAdError.NoFill,
        "internal_error" => GAAdError.InternalError,
        "invalid_request" => GAAdError.InvalidRequest,
        "unable_to_precache" => GAAdError.UnableToPrecache,
        _ => GAAdError.Unknown,
    };

    /// <summary>
    /// Accepts by name alone. Missing level data does not turn the event away, because the mapper
    /// fills in Unknown.
    /// </summary>
    private bool TryTrackProgression(AnalyticsEvent sent)
    {
        if (sent.Name is not (ProgressionStarted or ProgressionCompleted or ProgressionMilestoneReached))
            return false;

        (string part1, string part2, string? part3) = sent.Name == ProgressionMilestoneReached
            ? GameAnalyticsProgressionMapper.MapMilestone(sent)
            : GameAnalyticsProgressionMapper.MapProgression(sent);
        // A reached milestone counts as Complete, like a finished level.
        GAProgressionStatus status = sent.Name == ProgressionStarted ? GAProgressionStatus.Start : GAProgressionStatus.Complete;
        sdk.NewProgressionEvent(status, part1, part2, part3, sent.Properties);
        return true;
    }

    private bool TryTrackResource(AnalyticsEvent sent)
    {
        if (sent.Name is not (EconomySource or EconomySink))
            return false;

        (string? currency, string? type, string? id) =
            (sent.Text("currency"), sent.Text("economy_item_type"), sent.Text("economy_item_id"));
        // A resource event needs all four values. If one is missing or the amount does not
        // convert, false lets the event go out as a design event instead of being lost.
        if (string.IsNullOrWhiteSpace(currency) || string.IsNullOrWhiteSpace(type) || string.IsNullOrWhiteSpace(id)
            || sent.Number("amount") is not { } amount)
            return false;

        GAResourceFlow flow = sent.Name == EconomySource ? GAResourceFlow.Source : GAResourceFlow.Sink;
        // The flow carries the direction, so the sign is removed: a sink of -50 and one of 50 both
        // send 50.
        sdk.NewResourceEvent(flow, currency, (float)Math.Abs(amount), type, GameAnalyticsIds.ToIdPart(id, Unknown), sent.Properties);
        return true;
    }

    private bool TryTrackAd(AnalyticsEvent sent)
    {
        // The pattern fails on null, so only names that ToAdAction knows get past this point.
        if (ToAdAction(sent.Name) is not { } action)
            return false;

        // The provider key is preferred over ad_provider, and Unknown is used only when both are
        // absent. An error is given for failed ads alone, where an absent or unlisted reason
        // becomes GAAdError.Unknown.
        sdk.NewAdEvent(
            action, ToAdType(sent.Text("ad_format")), sent.Text("provider") ?? sent.Text("ad_provider") ?? Unknown,
            sent.Text("placement") ?? Unknown, sent.Name == AdFailed ? ToAdError(sent.Text("failure_reason")) : null, sent.Properties);
        return true;
    }
}
