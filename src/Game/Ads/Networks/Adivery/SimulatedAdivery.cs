/*
 * Plays the SDK's part with creatives from an AdServerClient, shown in an AdFrame or, for banners,
 * a BannerStrip. Prepare stores a full-screen creative under its placement and Show takes it out,
 * so one preparation serves one show. The outcome is told to all listeners, while a banner reports
 * through its own events. Configure belongs before the first load, as it gives the server client
 * its key.
 */
using Quorvanta.Game.Ads.Showing;

namespace Quorvanta.Game.Ads.Networks.Adivery;

/// <summary>Stands where the Adivery SDK would: it fetches its ads from an ad service and really shows them.</summary>
public sealed class SimulatedAdivery(string address, IUiManager uiManager) : IAdivery
{
    private readonly AdServerClient _server = new(address);
    private readonly List<AdiveryListener> _listeners = [];
    /// <summary>
    /// Preparing a placement again replaces the ad that waits there. IsRewarded is stored too,
    /// because Show gets only a placement and must pick the matching listener events.
    /// </summary>
    private readonly Dictionary<string, (Creative Creative, bool IsRewarded)> _prepared = [];

    public void Configure(string appId) => _server.Key = appId;

    public void AddListener(AdiveryListener listener) => _listeners.Add(listener);

    public void RemoveListener(AdiveryListener listener) => _listeners.Remove(listener);

    public void PrepareInterstitialAd(string placementId) => Prepare(placementId, isRewarded: false);

    public void PrepareRewardedAd(string placementId) => Prepare(placementId, isRewarded: true);

    public void Show(string placement)
    {
        if (!_prepared.Remove(placement, out (Creative Creative, bool IsRewarded) ad))
        {
            // Posted rather than told directly, so that the caller's Show can return before the
            // error arrives.
            App.Current.Post(() => Fail(placement, "No ad is prepared"));
            return;
        }

        // For a rewarded ad, the close carries the result: with isWatched false, the listener gets
        // a reward whose IsRewarded is false, and the adapter closes without paying.
        AdFrame.Show(uiManager, ad.Creative, ad.IsRewarded, new(
            OnOpened: () => Tell(to => (ad.IsRewarded ? to.OnRewardedAdShown : to.OnInterstitialAdShown)(placement)),
            OnClosed: isWatched => Tell(ad.IsRewarded
                ? to => to.OnRewardedAdClosed(new AdiveryReward(placement, isWatched))
                : to => to.OnInterstitialAdClosed(placement)),
            OnFailure: error => Fail(placement, error))
        {
            OnClicked = () => Tell(to => (ad.IsRewarded ? to.OnRewardedAdClicked : to.OnInterstitialAdClicked)(placement)),
        });
    }

    public IAdiveryBanner CreateBanner(string placementId, int bannerType, int bannerPosition) => new Banner(_server, placementId);

    private void Prepare(string placement, bool isRewarded) => _server.Load(
        isRewarded ? AdTypeEnum.Rewarded : AdTypeEnum.Interstitial,
        placement,
        creative =>
        {
            // Stored before the news goes out, since a listener may call Show at once.
            _prepared[placement] = (creative, isRewarded);
            Tell(to => (isRewarded ? to.OnRewardedAdLoaded : to.OnInterstitialAdLoaded)(placement));
        },
        error => Fail(placement, error));

    private void Fail(string placement, string reason) => Tell(to => to.OnError(new AdiveryError(placement, reason)));

    /// <summary>
    /// Goes through a copy of the list, so a listener may be added or removed while the news is
    /// being told.
    /// </summary>
    private void Tell(Action<AdiveryListener> news) => Array.ForEach([.. _listeners], news);

    private sealed class Banner(AdServerClient server, string placement) : IAdiveryBanner
    {
        private Creative? _creative;
        private BannerStrip? _shown;

        public event Action? OnAdLoaded;

        public event Action? OnAdClicked;

        public event Action<string>? OnError;

        public void LoadAd() => server.Load(
            AdTypeEnum.Banner,
            placement,
            creative =>
            {
                _creative = creative;
                OnAdLoaded?.Invoke();
            },
            error => OnError?.Invoke(error));

        /// <summary>
        /// A second call keeps the strip that is already up. Without a creative it throws, which
        /// the adapter turns into a banner error.
        /// </summary>
        public void Show() => _shown ??= BannerStrip.Show(
            _creative ?? throw new InvalidOperationException("No banner is loaded"), () => OnAdClicked?.Invoke());

        /// <summary>
        /// Keeps the creative, so the banner can be shown again without another load.
        /// </summary>
        public void Hide()
        {
            _shown?.Object.Destroy();
            _shown = null;
        }

        public void Destroy()
        {
            Hide();
            _creative = null;
        }

        public bool IsLoaded() => _creative is not null;
    }
}
