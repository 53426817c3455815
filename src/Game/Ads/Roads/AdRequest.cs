/*
 * Reports one ad request to RevenueAnalytics under a single id. The constructor announces the
 * request, and the owner then calls the other methods as loading and showing proceed. Id, format
 * and placement are fixed at construction, so the events of one request can be joined. Showing
 * also hands the id to the telemetry, through which later clicks and revenue find their request.
 */
namespace Quorvanta.Game.Ads.Roads;

/// <summary>One request for an ad, and the events that trace it. Without a network they name the mediation itself.</summary>
internal sealed class AdRequest
{
    private readonly AdTelemetry _telemetry;
    private readonly string _id = RevenueAnalytics.NewAttemptId();
    private readonly double _startedAt = App.Current.Time.RealNow;
    private readonly string _format;
    private readonly string _placement;

    /// <summary>Sends "ad_requested".</summary>
    public AdRequest(AdTelemetry telemetry, AdTypeEnum type, string placement, IAdService? network = null)
    {
        _format = type switch
        {
            AdTypeEnum.Rewarded => "rewarded_video",
            AdTypeEnum.Interstitial => "interstitial",
            _ => "banner",
        };
        (_telemetry, _placement) = (telemetry, placement);
        RevenueAnalytics.TrackAdRequested(_id, _format, NameOf(network), placement);
    }

    /// <summary>
    /// Held at zero or above, so a clock that steps back gives no negative latency. The cast
    /// truncates: 1.2345 seconds become 1234.
    /// </summary>
    private long ElapsedMilliseconds => (long)Math.Max(0, (App.Current.Time.RealNow - _startedAt) * 1000);

    public void Loaded(IAdService network) =>
        RevenueAnalytics.TrackAdLoaded(_id, _format, network.ServiceName, _placement, ElapsedMilliseconds);

    public void Shown(IAdService network)
    {
        // Registered on showing, not on loading: an ad that is loaded but not yet on screen must
        // not take over the clicks of the one before it.
        _telemetry.RememberAdCorrelation(network.ServiceName, _format, _id, _placement);
        RevenueAnalytics.TrackAdImpression(_id, _format, network.ServiceName, _placement);
    }

    public void Rewarded(IAdService network) =>
        RevenueAnalytics.TrackAdRewarded(_id, network.ServiceName, _placement, rewardType: null, rewardAmount: 0);

    public void Failed(string stage, string reason, IAdService? network = null) =>
        RevenueAnalytics.TrackAdFailed(_id, _format, NameOf(network), _placement, stage, reason, ElapsedMilliseconds);

    public void Refused(string reason) =>
        RevenueAnalytics.TrackAdFailed(_id, _format, NameOf(null), _placement, "eligibility", reason, latencyMs: 0);

    private static string NameOf(IAdService? network) => network?.ServiceName ?? "mediation";
}
