/*
 * Plays an ad network by keeping the callbacks that the game passes in, so that a test can fire
 * them by hand. Load requests go through Begin, which records a Load and, unless silent, answers
 * it within the same call. Interstitial and rewarded ads go through Show, which only records an
 * Ad; HeadlessGame then calls its Open, Reward and Close. Banners open and hide at once and leave
 * no Ad.
 */
using Quorvanta.Game.Ads;

namespace Quorvanta.Headless;

/// <summary>An ad network without a screen. Its ads do nothing until the test says how they go on, also twice or late.</summary>
public sealed class ScriptedAdService(string name = "TapsellPlus") : IAdService
{
    /// <summary>
    /// Kinds whose Load was made to succeed and that have not been shown since. The set decides the
    /// loaded checks only while HasAds is false.
    /// </summary>
    private readonly HashSet<AdTypeEnum> _loaded = [];

    public event Action<AdRevenueData?>? RevenuePaid;

    public event Action<AdClickData?>? AdClicked;

    /// <summary>While set, an ad of every kind is loaded at all times. Otherwise loads fail, unless it <see cref="IsSilent"/>.</summary>
    public bool HasAds { get; set; } = true;

    /// <summary>Loads wait in <see cref="Loads"/> for the test's answer.</summary>
    public bool IsSilent { get; set; }

    public bool FailsToStart { get; set; }

    public List<Load> Loads { get; } = [];

    /// <summary>Every interstitial and rewarded ad that was asked for, oldest first.</summary>
    public List<Ad> Ads { get; } = [];

    public bool ShowsBanner { get; private set; }

    public string ServiceName => name;

    public bool IsInitialized { get; private set; }

    /// <summary>
    /// Initialize finishes within its own call, so there is no state in between.
    /// </summary>
    public bool IsInitializing => false;

    public NetworkConnectionType StableConnectionType => NetworkConnectionType.Both;

    public void Report(AdRevenueData revenue) => RevenuePaid?.Invoke(revenue);

    public void Report(AdClickData click) => AdClicked?.Invoke(click);

    /// <summary>
    /// The flag is set before the callback runs, so a callback that reads IsInitialized sees the
    /// outcome.
    /// </summary>
    public void Initialize(Action? onSuccess, Action? onFailure) => ((IsInitialized = !FailsToStart) ? onSuccess : onFailure)?.Invoke();

    public void UnInitialize() => IsInitialized = false;

    public bool IsStableNetwork(NetworkStatus networkStatus) => networkStatus > NetworkStatus.NoInternet;

    public void LoadBannerAd(Action? onLoaded, Action? onFailure) => Begin(AdTypeEnum.Banner, onLoaded, onFailure);

    public void LoadInterstitialAd(Action? onLoaded, Action? onFailure) => Begin(AdTypeEnum.Interstitial, onLoaded, onFailure);

    public void LoadRewardedAd(Action? onLoaded, Action? onFailure) => Begin(AdTypeEnum.Rewarded, onLoaded, onFailure);

    public bool IsBannerAdLoaded() => HasAds || _loaded.Contains(AdTypeEnum.Banner);

    public bool IsInterstitialAdLoaded() => HasAds || _loaded.Contains(AdTypeEnum.Interstitial);

    public bool IsRewardedAdLoaded() => HasAds || _loaded.Contains(AdTypeEnum.Rewarded);

    public void ShowBannerAd(Action? onOpened, Action? onFailure)
    {
        _loaded.Remove(AdTypeEnum.Banner);
        ShowsBanner = true;
        onOpened?.Invoke();
    }

    public void HideBannerAd(Action? onHidden, Action? onFailure)
    {
        ShowsBanner = false;
        onHidden?.Invoke();
    }

    public void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure) =>
        Show(AdTypeEnum.Interstitial, onOpened, onClosed, onRewarded: null, onFailure);

    public void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure) =>
        Show(AdTypeEnum.Rewarded, onOpened, onClosed, onRewarded, onFailure);

    public void SetRegulations()
    {
    }

    private void Begin(AdTypeEnum type, Action? onLoaded, Action? onFailure)
    {
        // Succeed marks the kind as loaded before it tells the game, whose callback may check at
        // once. The immediate answer below needs no mark, since HasAds alone makes the checks
        // true.
        var load = new Load(type, Succeed: (() => _loaded.Add(type)) + onLoaded, Fail: () => onFailure?.Invoke());
        Loads.Add(load);
        if (!IsSilent)
            (HasAds ? onLoaded : onFailure)?.Invoke();
    }

    private void Show(AdTypeEnum type, Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure)
    {
        // A success lasts for one show: while HasAds is false, the kind then counts as unloaded
        // until another Succeed.
        _loaded.Remove(type);
        // The wrappers let a test call each step even where the game passed no callback.
        Ads.Add(new Ad(() => onOpened?.Invoke(), () => onClosed?.Invoke(), () => onRewarded?.Invoke(), () => onFailure?.Invoke()));
    }

    public sealed record Load(AdTypeEnum Type, Action Succeed, Action Fail);

    public sealed record Ad(Action Open, Action Close, Action Reward, Action Fail);
}
