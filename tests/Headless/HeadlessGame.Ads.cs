using Quorvanta.Game.Ads;

namespace Quorvanta.Headless;

public sealed partial class HeadlessGame
{
    /// <summary>
    /// The first scripted network of a machine that has some, see <see cref="TestMachine.ScriptAds"/>. They take no time and no frames.
    /// </summary>
    public ScriptedAdService ScriptedAds => Machine.AdNetworks?[0] ?? throw Missing("The machine's ads are not scripted.");

    public void WaitForRewardedAd() => AdvanceUntil(Get<AdManager>().RewardAdIsReady, awaited: "a rewarded ad is ready");

    /// <summary>Sits through the ad that has just been asked for, and closes it.</summary>
    public void WatchAd() => EndAd(watchesToTheEnd: true);

    /// <summary>Closes the ad that has just been asked for as soon as it lets the player.</summary>
    public void CloseAd() => EndAd(watchesToTheEnd: false);

    private void EndAd(bool watchesToTheEnd)
    {
        ScriptedAdService.Ad ad = ScriptedAds.Ads.LastOrDefault() ?? throw Missing("No ad has been asked for.");
        Do(ad.Open);
        if (watchesToTheEnd)
            Do(ad.Reward);
        Do(ad.Close);
    }
}
