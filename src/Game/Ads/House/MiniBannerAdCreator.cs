/*
 * Reserves the card's room in the parent view and makes the card at the first Shown event that
 * MayShow allows. Later events reuse it, and Hidden closes it if it exists.
 */
namespace Quorvanta.Game.Ads.House;

/// <summary>Holds a view's place for the mini card, which is made when it may first show.</summary>
public sealed class MiniBannerAdCreator(AdPlace bannerPlace, UiView parentView) : Component
{
    private AdManager _adManager = null!;
    private MiniBannerAd? _card;

    /// <summary>
    /// Only the Win place is tested for level and a ready slot here; elsewhere ShowBanner's own
    /// checks decide.
    /// </summary>
    private bool MayShow => bannerPlace != AdPlace.Win
        || (GameState.MaxUnlockedLevel >= RemoteConfigController.Instance.AdsConfig.LevelToShowRemoteAd
            && _adManager.MiniAdHandler.IsReady());

    public void Construct(AdManager adManager) => _adManager = adManager;

    protected override void Build()
    {
        Object.Sized(MiniBannerAd.Width, MiniBannerAd.Height);
        parentView.When(DisplayableLayoutStateEnum.Shown, () =>
        {
            if (MayShow)
                (_card ??= Object.AddChild("MiniBannerAd").Stretch().Add<MiniBannerAd>()).ShowBanner();
        });
        parentView.When(DisplayableLayoutStateEnum.Hidden, () => _card?.CloseBanner());
    }
}
