/*
 * Plays day 9 through its three rewarded videos: entry, extra time and retry. Before each one is
 * watched to its end, GiveUpThenWatch closes it early, which must grant nothing. The shortened
 * rules make any second lost behind a video visible on the clock.
 */
namespace Quorvanta.Game.Tests.Challenge;

/// <summary>With the game's own networks, whose ads take time and pay while they still cover the game.</summary>
public sealed class ChallengeAdsTests() : ChallengeRig(scriptsAds: false)
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Entry_extra_time_and_retry_are_each_paid_by_a_whole_video_which_costs_no_second_of_play(bool isSoldOut)
    {
        // Has to come before Start, since it changes the machine's settings.
        if (isSoldOut)
            SellOutAdNetworks();
        // One continue per attempt, so the second timeout leads to the finish screen and its retry
        // button.
        Start();
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds, Track.MaxContinuesPerAttempt) = (5, 3, 1);
        OpenCalendar();
        Game.Tap("Day-9");

        GiveUpThenWatch("DailyStreak/Start");
        AssertFreshPlay();

        GiveUpThenWatch("ExtraTimeVideo/Video");
        Game.AdvanceUntil(() => Clock == "0:03", mostSeconds: 2);

        GiveUpThenWatch("DailyChallengeFinish/Retry");
        AssertFreshPlay();

        // Index 8 is day 9. Entry and retry count as paid entries, extra time does not, and no
        // coins moved.
        Assert.Equal((2, 0), (Month.Days[8].CalendarRewardedAdEntryCount, Gained));
        Assert.Equal(["rewarded_ad_closed", "rewarded_ad_closed"], Reported("monthly_challenge_attempt_start_failed", "failure_reason"));
        Assert.Empty(Game.Errors);
    }

    private void GiveUpThenWatch(string button)
    {
        Game.WaitForRewardedAd();
        Click(button);
        Game.CloseAd();
        Game.Advance(4);
        Game.WaitForRewardedAd();
        Click(button);
        Game.WatchAd();
    }

    private void AssertFreshPlay()
    {
        AwaitPlay();
        Assert.Equal(("0:05", 9, false), (Clock, Service.GetActiveAttempt()!.Day, Ui.IsPanelShowing));
        Assert.True(Music.Instance.IsPlaying);
    }
}
