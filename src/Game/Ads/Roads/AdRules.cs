/*
 * Decides from the configuration, the saved counters and the unlocked level whether an ad may be
 * shown. Callers ask before showing and report afterwards, which moves the counters that the next
 * check reads. The daily counters have no timer: a check notices that the stored end of the day
 * has passed and resets them, so merely asking can write to Prefs.
 */
namespace Quorvanta.Game.Ads.Roads;

/// <summary>Who may be shown which ad and how often, and the counters that this goes by.</summary>
internal sealed class AdRules(Mediation mediation)
{
    /// <summary>
    /// Zero or less once the stored end of the day has passed, which is the signal for the daily
    /// reset.
    /// </summary>
    public static double RemainingTimeToTomorrow =>
        StoredMoment.Read(Prefs.AdLimitTime, Tomorrow, end => Prefs.AdLimitTime = end) - TimeController.GetCurrentTimeBySeconds();

    public static int RemainingInGameRewardVideo =>
        RemoteConfigController.Instance.AdsConfig.DailyInGameRvCap - Prefs.InGameRewardVideoShown;

    /// <summary>In game time: the last interstitial or earned reward.</summary>
    public float LatestAdShownTime { get; private set; }

    public bool CanShowInterstitialAd => !AdsPlayerPrefs.IsAdsRemoved && CheckInterstitialAdsLimitation();

    /// <summary>
    /// Until there is a configuration the comparison is with null and therefore false.
    /// </summary>
    public bool CanShowRewardVideo => UnlockedLevelNumber >= mediation.Config?.LevelToShowRewardedVideo;

    public bool CanShowBannerAd =>
        mediation.Config is { IsBannerAdEnable: true } config && !AdsPlayerPrefs.IsAdsRemoved
        && UnlockedLevelNumber >= config.LevelToShowBanner;

    private static double Tomorrow =>
        TimeController.GetTimeFrom1970BySecond(TimeController.GetCurrentTime(DateTimeKind.Local).Date.AddDays(1));

    private static int UnlockedLevelNumber => GameState.MaxUnlockedLevel + 1;

    private static int CurrentLevelNumber => GameState.CurrentLevel + 1;

    private static float Now => (float)App.Current.Time.Now;

    public bool CanShowInGameRewardVideo()
    {
        // Has to come first: on a new day yesterday's used-up count would otherwise still refuse
        // the video.
        CheckToResetAdsData();
        return CanShowRewardVideo && RemainingInGameRewardVideo > 0;
    }

    public void InterstitialAdShown()
    {
        Prefs.InterstitialAdShownAtDay++;
        Prefs.InterstitialAdShownCount++;
        Prefs.InterstitialAdShownAtLevel = CurrentLevelNumber;
        LatestAdShownTime = Now;
    }

    public void RewardedAdShown()
    {
        Prefs.RewardedAdWatched++;
        LatestAdShownTime = Now;
    }

    private bool CheckInterstitialAdsLimitation()
    {
        CheckToResetAdsData();
        // The first rule in list order that covers the level decides, and a negative MaxLevel
        // covers all levels, so it belongs last. Elapsed seconds are truncated: 29.9 does not
        // satisfy an interval of 30. The level distance is absolute, so going back counts too:
        // last ad at level 12, now at 9, gives 3. The cast to long keeps the subtraction from
        // overflowing.
        return mediation.Config is { } config
            && UnlockedLevelNumber >= config.LevelToShowInterstitial
            && config.LevelIntervalRules.Find(rule => rule.MaxLevel < 0 || rule.MaxLevel >= UnlockedLevelNumber) is { } bracket
            && (int)(Now - LatestAdShownTime) >= config.InterstitialAdsTimeInterval
            && Prefs.InterstitialAdShownAtDay < config.DailyInterstitialCap
            && Math.Abs(CurrentLevelNumber - (long)Prefs.InterstitialAdShownAtLevel) >= bracket.LevelInterval;
    }

    private void CheckToResetAdsData()
    {
        if (RemainingTimeToTomorrow > 0)
            return;
        Prefs.AdLimitTime = Tomorrow;
        Prefs.InterstitialAdShownAtDay = Prefs.InterstitialAdShownAtLevel = Prefs.InGameRewardVideoShown = 0;
        LatestAdShownTime = 0;
    }
}
