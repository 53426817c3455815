/*
 * Answers the TapsellPlus calls with creatives from an AdServerClient, shown in an AdFrame or, for
 * banners, a BannerStrip. Request stores each loaded creative under a new response id, and the
 * show methods take it out through Take, so an id serves one show. Initialize belongs before the
 * first request, as it gives the server client its key.
 */
using Quorvanta.Game.Ads.Showing;

namespace Quorvanta.Game.Ads.Networks.Tapsell;

/// <summary>Stands where the TapsellPlus SDK would: it fetches its ads from an ad service and really shows them.</summary>
public sealed class SimulatedTapsellPlus(string address, IUiManager uiManager) : ITapsellPlus
{
    private const string Name = "TapsellPlus";

    private readonly AdServerClient _server = new(address);
    /// <summary>
    /// Keyed by response id and not by zone, so two ads loaded for one zone do not replace each
    /// other.
    /// </summary>
    private readonly Dictionary<string, Creative> _loaded = [];
    private BannerStrip? _banner;
    /// <summary>
    /// Raised before use, so the first ad is response-1 and the next response-2.
    /// </summary>
    private int _lastResponse;

    public void Initialize(string key, Action<string> onInitializeSuccess, Action<TapsellNetworkError?> onInitializeFailed)
    {
        _server.Key = key;
        _server.CheckKey(() => onInitializeSuccess(Name), error => onInitializeFailed(new TapsellNetworkError(Name, error, address)));
    }

    /// <summary>Does nothing: the simulated network keeps no log.</summary>
    public void SetDebugMode(int logLevel)
    {
    }

    public void SetGdprConsent(bool consent) => _server.HasConsent = consent;

    public void RequestRewardedVideoAd(
        string zoneId, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError) =>
        Request(AdTypeEnum.Rewarded, zoneId, onRequestResponse, onRequestError);

    public void RequestInterstitialAd(
        string zoneId, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError) =>
        Request(AdTypeEnum.Interstitial, zoneId, onRequestResponse, onRequestError);

    public void RequestStandardBannerAd(
        string zoneId, int bannerSize, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError) =>
        Request(AdTypeEnum.Banner, zoneId, onRequestResponse, onRequestError);

    public void ShowRewardedVideoAd(
        string responseId, Action onAdOpened, Action onAdRewarded, Action onAdClosed, Action<string?> onShowError)
    {
        // The reward hangs on OnWatched and can come while the ad is still up. The flag that the
        // close brings is ignored, as the payment does not depend on it.
        if (Take(responseId, onShowError) is { } creative)
            AdFrame.Show(
                uiManager, creative, isRewarded: true, new(onAdOpened, _ => onAdClosed(), onShowError) { OnWatched = onAdRewarded });
    }

    public void ShowInterstitialAd(string responseId, Action onAdOpened, Action onAdClosed, Action<string?> onShowError)
    {
        if (Take(responseId, onShowError) is { } creative)
            AdFrame.Show(uiManager, creative, isRewarded: false, new(onAdOpened, _ => onAdClosed(), onShowError));
    }

    public void ShowStandardBannerAd(
        string responseId, int horizontalGravity, int verticalGravity, Action onAdOpened, Action<string?> onShowError)
    {
        // Take has already posted the error when it returns null. A banner that is up stays,
        // because it is hidden only after this check.
        if (Take(responseId, onShowError) is not { } creative)
            return;
        // Only one strip is remembered. Replacing it without hiding it first would leave the old
        // one on the screen with nothing to destroy it by.
        HideStandardBannerAd();
        _banner = BannerStrip.Show(creative);
        App.Current.Post(onAdOpened);
    }

    public void HideStandardBannerAd()
    {
        _banner?.Object.Destroy();
        _banner = null;
    }

    /// <summary>
    /// Drops only a creative that still waits. One that has been shown left _loaded in Take, and
    /// its strip goes with HideStandardBannerAd, so a caller needs both calls.
    /// </summary>
    public void DestroyStandardBannerAd(string responseId) => _loaded.Remove(responseId);

    private void Request(AdTypeEnum type, string zoneId, Action<TapsellAdModel?> onResponse, Action<TapsellRequestError?> onError) =>
        _server.Load(
            type,
            zoneId,
            creative =>
            {
                string responseId = $"response-{++_lastResponse}";
                // Stored before the answer goes out, since the receiver may show the ad at once.
                _loaded[responseId] = creative;
                onResponse(new TapsellAdModel(responseId));
            },
            error => onError(new TapsellRequestError(zoneId, error)));

    /// <summary>
    /// Null means that the id is unknown and that the error is already on its way, so a caller has
    /// only to stop.
    /// </summary>
    private Creative? Take(string responseId, Action<string?> onShowError)
    {
        if (!_loaded.Remove(responseId, out Creative? creative))
            App.Current.Post(() => onShowError("No such ad: " + responseId));
        return creative;
    }
}
