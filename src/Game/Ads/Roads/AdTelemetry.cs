/*
 * Passes the networks' revenue and click reports on to RevenueAnalytics, under the id of the
 * request that put the ad on screen. AdRequest stores that id when an ad is shown, and the two
 * handlers look it up by network and format. Reports may come from another thread than the
 * showing, so the dictionary is only touched under its lock.
 */
namespace Quorvanta.Game.Ads.Roads;

/// <summary>Ties the clicks and the revenue that networks report, from any thread, to the request that opened the ad.</summary>
internal sealed class AdTelemetry
{
    private readonly Dictionary<string, AdCorrelation> _adCorrelations = [];
    private IReadOnlyList<IAdService> _subscriptions = [];

    public void Subscribe(IReadOnlyList<IAdService> networks)
    {
        // Without this, subscribing twice to the same network would run each handler twice and
        // report its revenue double.
        Unsubscribe();
        // The list is kept so that Unsubscribe later detaches from the same networks, even if the
        // caller has moved on to another list.
        _subscriptions = networks;
        foreach (IAdService network in networks)
        {
            network.RevenuePaid += OnAdRevenuePaid;
            network.AdClicked += OnAdClicked;
        }
    }

    public void Unsubscribe()
    {
        foreach (IAdService network in _subscriptions)
        {
            network.RevenuePaid -= OnAdRevenuePaid;
            network.AdClicked -= OnAdClicked;
        }

        _subscriptions = [];
        lock (_adCorrelations)
            _adCorrelations.Clear();
    }

    public void RememberAdCorrelation(string mediationProvider, string adFormat, string requestId, string placement)
    {
        // One entry per network and format: the newest ad shown replaces the one before.
        lock (_adCorrelations)
            _adCorrelations[AdCorrelationKey(mediationProvider, adFormat)] = new AdCorrelation(requestId, placement);
    }

    /// <summary>
    /// Both sides may spell names differently, so " NetA " with "Banner" and "neta" with "banner"
    /// both give "neta:banner". A null part counts as empty.
    /// </summary>
    private static string AdCorrelationKey(string? mediationProvider, string? adFormat) =>
        $"{mediationProvider?.Trim()}:{adFormat?.Trim()}".ToLowerInvariant();

    private AdCorrelation Correlate(string? mediationProvider, string? adFormat, string? reportedPlacement)
    {
        AdCorrelation? opened;
        lock (_adCorrelations)
            opened = _adCorrelations.GetValueOrDefault(AdCorrelationKey(mediationProvider, adFormat));
        // A report without a remembered ad still goes out, under a new id and with the placement
        // that the network gave. Where an ad is remembered, its own placement wins over the
        // reported one.
        return opened ?? new AdCorrelation(RevenueAnalytics.NewAttemptId(), reportedPlacement);
    }

    private void OnAdRevenuePaid(AdRevenueData? paid)
    {
        if (paid is null)
            return;
        (string requestId, string? placement) = Correlate(paid.MediationProvider, paid.AdFormat, paid.Placement);
        RevenueAnalytics.TrackAdRevenue(
            requestId, paid.ImpressionId, paid.AdFormat, paid.MediationProvider, paid.AdProvider, placement,
            paid.Revenue, paid.Currency, paid.Precision, paid.AdUnitId, paid.CreativeId, paid.ImpressionDepth);
    }

    private void OnAdClicked(AdClickData? click)
    {
        if (click is null)
            return;
        (string requestId, string? placement) = Correlate(click.MediationProvider, click.AdFormat, click.Placement);
        RevenueAnalytics.TrackAdClicked(requestId, click.AdFormat, click.MediationProvider, placement, click.MediationProvider);
    }

    private sealed record AdCorrelation(string RequestId, string? Placement);
}
