/*
 * Sets out the calls by which the adapter reaches TapsellPlus: Initialize first, then a request,
 * then a show under the response id from the answer. Outcomes come back through the delegates
 * given to each call, not through a shared listener.
 */
namespace Quorvanta.Game.Ads.Networks.Tapsell;

/// <summary>The TapsellPlus SDK. A request is answered with a response id, which names the ad until it has been shown.</summary>
public interface ITapsellPlus
{
    const int Banner320X50 = 1;
    const int GravityBottom = 2;
    const int GravityCenter = 5;

    /// <param name="onInitializeSuccess">Is told the network's name.</param>
    void Initialize(string key, Action<string> onInitializeSuccess, Action<TapsellNetworkError?> onInitializeFailed);

    void SetDebugMode(int logLevel);

    void SetGdprConsent(bool consent);

    void RequestRewardedVideoAd(string zoneId, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError);

    void RequestInterstitialAd(string zoneId, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError);

    void RequestStandardBannerAd(
        string zoneId, int bannerSize, Action<TapsellAdModel?> onRequestResponse, Action<TapsellRequestError?> onRequestError);

    /// <summary>
    /// The reward has a callback apart from the close, so a caller that gets an error afterwards
    /// must remember by itself that the ad has paid.
    /// </summary>
    void ShowRewardedVideoAd(string responseId, Action onAdOpened, Action onAdRewarded, Action onAdClosed, Action<string?> onShowError);

    void ShowInterstitialAd(string responseId, Action onAdOpened, Action onAdClosed, Action<string?> onShowError);

    void ShowStandardBannerAd(
        string responseId, int horizontalGravity, int verticalGravity, Action onAdOpened, Action<string?> onShowError);

    /// <summary>
    /// Takes no id, unlike the destroy call, so it cannot be aimed at one particular banner.
    /// </summary>
    void HideStandardBannerAd();

    void DestroyStandardBannerAd(string responseId);
}

/// <summary>
/// Both the model and its id can be null, so check both.
/// </summary>
public sealed record TapsellAdModel(string? ResponseId);

public sealed record TapsellRequestError(string ZoneId, string? Message);

public sealed record TapsellNetworkError(string AdNetworks, string ErrorMessage, string ErrorDomain);
