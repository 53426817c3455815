namespace Quorvanta.Game.LiveOps;

/// <summary>What the home screen advertises now, and which of it may open by itself.</summary>
public static class LiveOpsRules
{
    private static readonly LiveOpsModel[] BasicLiveOps =
    [
        new("free_coin", ViewNames.FreeCoin, LiveOpsType.Basic)
        {
            LevelIndex = 21,
            AutoPopup = "None",
            IconTitleKey = "MENU/SHOP/FREE_COINS/TITLE",
            IconImageKey = "MENU_ASSETS/SHOP/COINS/PACK_2",
        },
    ];

    /// <summary>The game's own live-ops, the removal of ads, and at most one bundle.</summary>
    /// <param name="completedLevel">Only straight after a level may the welcome pack's time begin, which this call then does.</param>
    public static List<LiveOpsModel> Choose(RemoteConfigController config, bool completedLevel)
    {
        List<LiveOpsModel> active = [.. BasicLiveOps.Where(basic => basic.LevelIndex <= Prefs.MaxUnlockedLevel)];
        if (config.ShopConfig?.ShopRemoveAds is { Popup: { } popup } removeAds && removeAds.IsValid())
        {
            active.Add(new LiveOpsModel(removeAds.Uuid, ViewNames.RemoveAdsPopup, LiveOpsType.Basic)
            {
                LiveOpsId = removeAds.Id,
                LevelIndex = removeAds.Level,
                AutoPopup = popup.AutoPopup,
                IconTitleKey = removeAds.Title,
                GeneralTitleKey = "MENU/SHOP/BUNDLE/NO_ADS/TITLE",
                IconImageKey = removeAds.Icon,
                RightAlign = true,
            });
        }

        if (ChooseBundle(config.OccasionalBundles, completedLevel) is { } bundle)
            active.Add(new BundleLiveOpsModel(bundle));
        return active;
    }

    /// <param name="isFirstOpen">The home screen has just been built.</param>
    public static bool PopsUp(LiveOpsModel liveOps, bool isFirstOpen) =>
        (liveOps.AutoPopup, Prefs.GetCountOfSeenLiveOpsPopup(liveOps.Uuid)) switch
        {
            ("OneTime" or "TwoTime" or "AppStartup", <= 0) => true,
            ("AppStartup", _) => isFirstOpen,
            ("TwoTime", 1) => liveOps is not BundleLiveOpsModel bundle
                || (bundle.ExpireAt is { } end && IsInFinalDay(end, TimeController.GetCurrentTime(end.Kind))),
            _ => false,
        };

    private static bool IsInFinalDay(DateTime expireAt, DateTime now) => (expireAt - now).TotalHours is > 0 and <= 24;

    private static ShopBundleItemModel? ChooseBundle(ShopOccasionalBundlesModel? bundles, bool completedLevel) =>
        bundles?.WelcomePack is { Popup.ShowInHome: true } welcome && welcome.IsValid(activeWhenCheck: completedLevel)
            ? welcome
            : bundles?.Items?.FirstOrDefault(bundle => bundle is { Popup.ShowInHome: true } && bundle.IsValid());
}
