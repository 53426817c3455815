/*
 * Shows an interstitial if the rules allow it, from the first network that has one loaded, or else
 * by loading through the waterfall. Opening the ad updates the counters in AdRules, and closing it
 * or failing to show it starts a background load for the next time.
 */
namespace Quorvanta.Game.Ads.Roads;

/// <summary>The ads between levels. After each, the next is loaded in the background.</summary>
internal sealed class InterstitialRoad(Mediation mediation, AdRules rules, AdLoadAttempts attempts)
{
    public IAdService? LoadedNetwork => mediation.First(network => network.IsInterstitialAdLoaded());

    public void Show(Action? onOpened, Action? onClosed, Action? onFailure, bool forceToShow)
    {
        MyDebug.Verbose("ShowInterstitialAd");
        var request = new AdRequest(mediation.Telemetry, AdTypeEnum.Interstitial, "interstitial_default");
        if (!rules.CanShowInterstitialAd)
        {
            request.Refused("not_eligible");
            onFailure?.Invoke();
        }
        else if (LoadedNetwork is { } loaded)
        {
            request.Loaded(loaded);
            ShowFrom(loaded);
        }
        else if (forceToShow)
        {
            // Despite its name, forceToShow does not override the rules: it means that the caller
            // will not wait for a load. The request fails at once, and Fail starts loading for a
            // later call.
            Fail("not_ready", network: null);
        }
        else
        {
            MyDebug.Verbose("ShowInterstitialAd : Try to load and show");
            // Takes onFailure directly, not Fail: every network has just been asked, so another
            // round right away is avoided.
            attempts.Waterfall(AdTypeEnum.Interstitial, "TryToShowInterstitialAd", request, ShowFrom, onFailure);
        }

        void ShowFrom(IAdService network) => network.ShowInterstitialAd(
            onOpened: () =>
            {
                rules.InterstitialAdShown();
                request.Shown(network);
                onOpened?.Invoke();
            },
            onClosed: onClosed + LoadInBackground,
            onFailure: () => Fail("show_failed", network));

        void Fail(string reason, IAdService? network)
        {
            request.Failed("show", reason, network);
            onFailure?.Invoke();
            LoadInBackground();
        }
    }

    public void LoadInBackground() =>
        attempts.Waterfall(AdTypeEnum.Interstitial, "TryToLoadInterstitialAd", request: null, onLoaded: null, onFailure: null);
}
