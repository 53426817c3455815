/*
 * Offers the game's own clips through the same interface as the networks. Rewarded requests go to
 * a player that is created at the first show and kept until UnInitialize; banners and
 * interstitials report failure at once. Readiness hangs on three things: the Android switch has
 * initialized the service, no clip is playing, and Videos holds at least one entry that is not
 * null. ShowRewardedAd checks this before it takes the next clip.
 */
namespace Quorvanta.Game.Ads.Fallback;

/// <summary>The last resort for a rewarded ad: the game's own clips, in turn. It has no other kind of ad.</summary>
public sealed class LocalRewardedAdService : IAdService
{
    private LocalRewardedAdPlayer? _player;
    private int _nextVideoIndex;

    /// <summary>
    /// Subscribers are dropped, because nothing here raises the event.
    /// </summary>
    public event Action<AdRevenueData?>? RevenuePaid { add { } remove { } }

    public event Action<AdClickData?>? AdClicked { add { } remove { } }

    public string ServiceName => "LocalFallback";

    public bool IsInitialized { get; private set; }

    /// <summary>
    /// Initialize finishes within its call, so there is no state in between.
    /// </summary>
    public bool IsInitializing => false;

    public NetworkConnectionType StableConnectionType => NetworkConnectionType.Both;

    public bool EnableOnIOS { get; private set; } = true;

    /// <summary>
    /// The only one of the three switches that has an effect: to the networks and the configuration, this is an Android game.
    /// </summary>
    public bool EnableOnAndroid { get; private set; }

    public bool EnableInEditor { get; private set; } = true;

    /// <summary>The clips, played in turn. A null entry is skipped.</summary>
    public IReadOnlyList<IAdClip?> Videos { get; init; } = [];

    public void SetPlatformAvailability(bool enableOnIOS, bool enableOnAndroid, bool enableInEditor)
    {
        (EnableOnIOS, EnableOnAndroid, EnableInEditor) = (enableOnIOS, enableOnAndroid, enableInEditor);
        // Switching on is enough to make the service ready, without a call to Initialize.
        // Switching off also ends a running show.
        if (enableOnAndroid)
            IsInitialized = true;
        else if (IsInitialized)
            UnInitialize();
    }

    public void Initialize(Action? onSuccess, Action? onFailure)
    {
        IsInitialized = EnableOnAndroid;
        InvokeSafely(IsInitialized ? onSuccess : onFailure);
    }

    public void UnInitialize()
    {
        // The caller of a running show hears nothing. The turn goes back to the first clip, and
        // the next show creates a new player.
        _player?.Shutdown();
        (IsInitialized, _nextVideoIndex, _player) = (false, 0, null);
    }

    public bool IsStableNetwork(NetworkStatus networkStatus) => networkStatus > NetworkStatus.NoInternet;

    public void LoadBannerAd(Action? onLoaded, Action? onFailure) => InvokeSafely(onFailure);

    public bool IsBannerAdLoaded() => false;

    public void ShowBannerAd(Action? onOpened, Action? onFailure) => InvokeSafely(onFailure);

    /// <summary>
    /// There is no banner to hide, so hiding has always succeeded.
    /// </summary>
    public void HideBannerAd(Action? onHidden, Action? onFailure) => InvokeSafely(onHidden);

    public void LoadInterstitialAd(Action? onLoaded, Action? onFailure) => InvokeSafely(onFailure);

    public bool IsInterstitialAdLoaded() => false;

    public void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure) => InvokeSafely(onFailure);

    /// <summary>
    /// Loads nothing: the answer is whether a clip could be shown at this moment, so it fails while
    /// one is playing.
    /// </summary>
    public void LoadRewardedAd(Action? onLoaded, Action? onFailure) => InvokeSafely(IsRewardedAdLoaded() ? onLoaded : onFailure);

    /// <summary>
    /// The pattern also holds while there is no player yet.
    /// </summary>
    public bool IsRewardedAdLoaded() => IsInitialized && _player is not { IsShowing: true } && Videos.Any(static clip => clip is not null);

    public void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure)
    {
        if (IsRewardedAdLoaded())
            (_player ??= LocalRewardedAdPlayer.Create()).Show(TakeNextClip(), onOpened, onClosed, onRewarded, onFailure);
        else
            InvokeSafely(onFailure);
    }

    public void SetRegulations()
    {
    }

    /// <summary>
    /// An exception from a callback is logged and goes no further, so the steps after it still run.
    /// </summary>
    internal static void InvokeSafely(Action? callback) =>
        Guard.Run(() => callback?.Invoke(), e => MyDebug.LogError($"[LocalRewardedAd] Callback failed: {e}"));

    /// <summary>
    /// Needs an entry that is not null, or the loop would not end; ShowRewardedAd has checked that.
    /// The index moves on past the clip taken: with A, null, B and index 1, it skips the null,
    /// returns B and leaves the index at 0.
    /// </summary>
    private IAdClip TakeNextClip()
    {
        IAdClip? clip = null;
        for (; clip is null; _nextVideoIndex = (_nextVideoIndex + 1) % Videos.Count)
            clip = Videos[_nextVideoIndex];
        return clip;
    }
}
