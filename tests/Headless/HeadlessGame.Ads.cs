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
        if (Machine is { AdNetworks: not null })
        {
            EndScriptedAd(watchesToTheEnd);
            return;
        }

        IUiManager ui = Get<IUiManager>();
        AdvanceUntil(() => ui.IsCovered, awaited: "an ad opens");
        Advance(0.5);

        // A clip ends by itself; an interstitial shows its close button only when its time is up.
        AdvanceUntil(() => !ui.IsCovered || !watchesToTheEnd || Shows("Ad/Earned") || (Shows("Ad/Close") && !Shows("Ad/Timer")));
        AdvanceUntil(() => !ui.IsCovered || Shows("Ad/Close") || Shows("LocalRewardedAdPlayer/Close"));
        if (ui.IsCovered)
            Tap(Shows("Ad/Close") ? "Ad/Close" : "LocalRewardedAdPlayer/Close");
        Frame();
    }

    private void EndScriptedAd(bool watchesToTheEnd)
    {
        ScriptedAdService.Ad ad = ScriptedAds.Ads.LastOrDefault() ?? throw Missing("No ad has been asked for.");
        Do(ad.Open);
        if (watchesToTheEnd)
            Do(ad.Reward);
        Do(ad.Close);
    }
}
