/*
 * Checks a flow's demanded conditions against the current state of network, ads, purchases,
 * account and remote configuration. AreMet splits the combined flags and asks IsMet about each
 * one. Nothing is cached, so the answer holds only for the moment of the call.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Challenge;

namespace Quorvanta.Game.Flow;

internal sealed class FlowPreconditions(IInternetConnectivityService connectivity, AdManager ads)
{
    private static DateTime Now => TimeController.GetCurrentTime(DateTimeKind.Local);

    /// <summary>
    /// Stops at the first unmet condition. HasFlag is true for None in any value, so None reaches
    /// IsMet as well and passes through its default arm.
    /// </summary>
    public bool AreMet(ConfigPrecondition required) =>
        Enum.GetValues<ConfigPrecondition>().All(condition => !required.HasFlag(condition) || IsMet(condition));

    /// <summary>
    /// The limits are inclusive where &gt;= is used: exactly 48 hours since the purchase is enough,
    /// while interstitials need a count of at least 3.
    /// </summary>
    private bool IsMet(ConfigPrecondition condition) => condition switch
    {
        ConfigPrecondition.CheckInternet => connectivity.ConnectToAnyNetwork,
        ConfigPrecondition.CheckRewardVideo => ads.RewardAdIsReady(),
        ConfigPrecondition.CheckShowInterstitial => ads.InterstitialAdShownAtDay > 2,
        ConfigPrecondition.CheckRemoteConfig => Prefs.CustomRemoteConfigVersion > 0,
        ConfigPrecondition.CheckDailyChallenge => DailyChallengeBtnController.CanShowDcButton(),
        ConfigPrecondition.CheckUnRemoveAds => !ads.IsRemovedAds,
        ConfigPrecondition.CheckSeenWelcomePack => RemoteConfigController.Instance.OccasionalBundles?.WelcomePack?.HasWindowClosed == true,
        ConfigPrecondition.Check48HourWithOutPurchase => Now.Ticks - Prefs.LastPurchaseTime >= 48 * TimeSpan.TicksPerHour,
        ConfigPrecondition.CheckNotSignedIn => !PlayFabController.IsGoogleOidcAccountLinked,
        ConfigPrecondition.CheckVideoButton =>
            GameState.MaxUnlockedLevel + 1 >= RemoteConfigController.Instance.AdsConfig.FirstLevelWithCoinVideos,
        ConfigPrecondition.CheckAdRemovalInShop => EndsAds(RemoteConfigController.Instance.StaticBundles)
            || EndsAds(RemoteConfigController.Instance.OccasionalBundles),
        _ => true,
    };

    /// <summary>
    /// The pattern is also false when no bundle is found.
    /// </summary>
    private static bool EndsAds(ShopBundlesModel bundles) => bundles.FindForShop() is { RemoveAds: true };
}
