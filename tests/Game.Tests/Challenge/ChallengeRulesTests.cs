/*
 * Checks the rules of the monthly challenge through its service, without touching a screen. A test
 * calls Start, bends Track, Config, the clock or the stored record, then starts and finalises
 * attempts and compares Month, Gained and the stored text. Reading Month or a panel model is
 * itself a step under test: it repairs plays that were cut short, pays what is owed and rewrites
 * the record, so the order of reads inside an expected tuple matters. The shared helpers come from
 * ChallengeRig, and unless SetTime is called today is 15 July 2026.
 */
using System.Text.Json;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Tests.Challenge;

public sealed class ChallengeRulesTests : ChallengeRig
{
    /// <summary>
    /// Looked up at each use, so changes made through it land in the configuration held by the
    /// current controller instance.
    /// </summary>
    private static MonthlyChallengeConfigModel Config => RemoteConfigController.Instance.MonthlyChallengeConfig;

    /// <summary>
    /// Tehran is 3 hours 30 minutes ahead of UTC, so its midnight falls at 20:30 UTC. The two times
    /// here lie one second apart across it: 20:29:59 is still 30 Azar 1405, 20:30:00 is already 1
    /// Dey, which is 22 December 2026 although the UTC date is still the 21st.
    /// </summary>
    [Fact]
    public void The_Persian_day_turns_at_midnight_in_Tehran()
    {
        SetTime("2026-12-21T20:29:00");
        Start("Persian");
        SetTime("2026-12-21T20:29:59");
        Assert.False(Service.HasPlayedToday());
        Play(30, stars: 0);
        Assert.Equal(("آذر 1405", 30, true), (Month.MonthTitle, Month.Today, Service.HasPlayedToday()));

        SetTime("2026-12-21T20:30:00");
        // 1 Dey is a Tuesday. The offset of 3 counts from Saturday, the first day of the Persian
        // week.
        Assert.Equal(("دی 1405", 1, 30, 3), (Month.MonthTitle, Month.Today, Month.DaysInMonth, Month.FirstWeekdayOffset));
        Assert.False(Service.HasPlayedToday());
        MonthlyChallengeAttemptContext attempt = Service.StartAttempt(1).AttemptContext!;
        Assert.Equal(
            (new DateTime(2026, 12, 22), "monthly_challenge_fa:persian:1405-10-01"),
            (attempt.SelectedGregorianDate, attempt.ChallengeContentId));

        // With a reset hour of 4 the day turns at 04:00 local time, so at 00:00 the player is
        // still on day 30.
        Track.DailyResetHour = 4;
        Assert.Equal(30, Month.Today);
    }

    /// <summary>
    /// The play is recorded with a date in July 2027. Back in 2026 it has to count for the 15th,
    /// but a bare "last play is not before today" would go on saying yes for a year. The check on
    /// 16 July rules that out.
    /// </summary>
    [Fact]
    public void A_day_played_while_the_clock_was_a_year_ahead_counts_as_played_today_and_not_for_a_year()
    {
        Start();
        Game.Machine.Clock.Ahead = TimeSpan.FromDays(365);
        Play(15, stars: 0);
        Game.Machine.Clock.Ahead = TimeSpan.Zero;
        Assert.Equal((15, true), (Month.Today, Service.HasPlayedToday()));

        SetTime("2026-07-16T12:00");
        Assert.False(Service.HasPlayedToday());
        Play(16, stars: 0);
        Assert.True(Service.HasPlayedToday());
    }

    /// <summary>
    /// While today is open no day carries the suggestion. Once the 10th has its three stars, the
    /// 9th is the latest open day. A panel asked for nothing (0), for a future day (20) or for the
    /// completed one (10) falls back to the 9th, while the open 8th is kept as asked.
    /// </summary>
    [Fact]
    public void Once_today_is_completed_the_latest_open_day_is_suggested()
    {
        SetTime("2026-08-10T12:00");
        Start();
        Assert.DoesNotContain(Month.Days, day => day.IsSuggested);
        Play(10, stars: 3);
        Assert.Equal(9, Month.Days.Single(day => day.IsSuggested).Day);
        Assert.Equal([9, 9, 9, 8], ((int[])[0, 20, 10, 8]).Select(asked => Service.GetPanelModel(asked).SelectedDay.Day));
    }

    /// <summary>
    /// The settings pile up and are not reset between checks, so the expected reasons also fix
    /// which one wins. At the end both the track and the whole feature are off, and FeatureDisabled
    /// is the one reported.
    /// </summary>
    [Fact]
    public void A_start_is_refused_with_its_reason()
    {
        Start();
        Play(15, stars: 3);
        Refused("FutureDay", Service.StartAttempt(0));
        Refused("FutureDay", Service.StartAttempt(16));
        Refused("CompletedNotReplayable", Service.StartAttempt(15));
        Refused("RewardedAdRequired", Service.StartAttempt(14));
        // Day 14 has no failed play yet, so there is nothing to retry, even with a video watched.
        Refused("FailedRetryUnavailable", Service.StartFailedEndingRetry(14, rewardedAdCompleted: true));

        (Track.CalendarRewardedAdEntryLimitEnabled, Track.MaxCalendarRewardedAdEntriesPerDay) = (true, 1);
        // This start uses up the single video entry allowed for day 14. A second start is refused
        // while the attempt runs, and the retry after its failure is refused because the entry is
        // spent.
        Service.StartCalendarAttempt(14, rewardedAdCompleted: true);
        Refused("MaxAttemptsReached", Service.StartCalendarAttempt(14, rewardedAdCompleted: true));
        Service.FinalizeActiveAttempt(success: false, "a");
        Refused("CalendarAdEntryLimitReached", Service.StartFailedEndingRetry(14, rewardedAdCompleted: true));

        Track.CalendarRewardedAdEntryEnabled = false;
        Refused("RewardedAdUnavailable", Service.StartCalendarAttempt(13, rewardedAdCompleted: true));
        Track.IsEnabled = false;
        Refused("TrackUnavailable", Service.StartAttempt(13));
        Config.IsEnabled = false;
        Refused("FeatureDisabled", Service.StartAttempt(13));

        // Compares the name of the reason, so renaming a member of the enum breaks these checks.
        static void Refused(string reason, MonthlyChallengeStartResult result) => Assert.Equal(reason, $"{result.FailureReason}");
    }

    /// <summary>
    /// The three stars pay 10, 20 and 40. The first play earns 10, plays that do not beat the best
    /// result earn nothing, and the 5 counts as 3 stars, which leaves 20 + 40 = 60. Together that
    /// is 70.
    /// </summary>
    [Fact]
    public void Every_star_is_paid_once_however_often_the_day_is_played_or_reported()
    {
        Start();
        // Only the case of the letters differs from the stored calendar name. The plays must still
        // land in the same month record.
        Track.CalendarId = "Gregorian";
        // Select is lazy: the plays run one after another while Assert.Equal walks the sequence.
        Assert.Equal([10, 0, 0, 0, 0, 60], ((int[])[1, 0, 1, 0, 0, 5]).Select(stars => Play(15, stars).CoinsGranted));
        string lastResult = PlayerPrefsMonthlyChallengeRepository.Load().AllDays().Single().LastResultId!;
        // No attempt is active at this point. A result id that the day already holds is recognised
        // as a repeat, an unknown one finds nothing to close.
        Assert.Equal(MonthlyChallengeFinalizeStatus.Duplicate, Service.FinalizeActiveAttempt(success: true, lastResult).Status);
        Assert.Equal(MonthlyChallengeFinalizeStatus.NoActiveAttempt, Service.FinalizeActiveAttempt(success: true, "other").Status);
        Assert.Equal((70, 3, 1), (Gained, Month.StarCount, Month.CompletedDaysCount));
    }

    /// <summary>
    /// Two stars are worth 10 + 20 = 30 coins. Finalising fails, either because the track is gone
    /// from the configuration or because the running attempt carries another id, but it must still
    /// release the attempt. The stars recorded before that stay in the save, and the next panel
    /// model pays them.
    /// </summary>
    [Theory]
    [InlineData(MonthlyChallengeFinalizeStatus.InvalidConfig)]
    [InlineData(MonthlyChallengeFinalizeStatus.StaleAttempt)]
    public void An_attempt_that_cannot_be_finalised_is_closed_and_paid_by_the_next_repair(MonthlyChallengeFinalizeStatus status)
    {
        Start();
        MonthlyChallengeAttemptContext attempt = Service.StartAttempt(15).AttemptContext!;
        Service.RecordStars(2);
        if (status == MonthlyChallengeFinalizeStatus.InvalidConfig)
            Config.Tracks.Remove(Track);
        else
            MonthlyChallengeRuntimeContext.SetActiveAttempt(attempt with { AttemptId = "other" });

        Assert.Equal((status, false), (Service.FinalizeActiveAttempt(success: false, "a").Status, Service.HasActiveAttempt()));
        Service.GetPanelModel(0);
        Assert.Equal(30, Gained);
    }

    /// <summary>
    /// Both policies must give the same outcome: the star already won is paid and the day is
    /// playable again.
    /// </summary>
    [Theory]
    [InlineData("KeepAttemptConsumedAndMarkFailed")]
    [InlineData("WaitForServerResult")]
    public void A_play_that_was_cut_short_is_paid_and_can_be_started_again(string policy)
    {
        Start();
        Track.InProgressRecoveryPolicy = policy;
        LeaveRunning(day: 3);
        // Month is read first in the tuple, which triggers the repair. Only then does Gained show
        // the 10 coins.
        Assert.Equal((true, 10, false), (Month.Days[2].IsPlayable, Gained, Service.HasActiveAttempt()));

        // With day 15 really running, the repair of day 4 must leave that active attempt alone.
        Service.StartAttempt(15);
        LeaveRunning(day: 4);
        Assert.Equal((true, 20, 15), (Month.Days[3].IsPlayable, Gained, Service.GetActiveAttempt()!.Day));

        // Writes a day as a crash would leave it: in progress in the save, with an attempt id that
        // matches no running attempt.
        void LeaveRunning(int day) => EditMonth(month => month.Days.Add(
            new() { Day = day, Stars = 1, Status = MonthlyChallengeStoredDayStatus.InProgress, CurrentAttemptId = $"{day}" }));
    }

    /// <summary>
    /// The past days give 4 × 3 + 2 = 14 stars, one short of the 15 that completed_7 needs, and the
    /// play on the 15th adds the last. The gain is 10 for that star and 300 for the milestone. The
    /// reached milestones that give a hint or zero coins must not wait for a celebration.
    /// </summary>
    [Fact]
    public void Only_coins_are_celebrated_and_each_milestone_is_paid_once()
    {
        Start();
        Track.RewardMilestones[0].RewardType = "Hint";
        Track.RewardMilestones[1].AutoClaim = false;
        (Track.RewardMilestones[2].RequiredStars, Track.RewardMilestones[2].RewardAmount) = (1, 0);
        (Track.RewardMilestones[4].RequiredStars, Track.RewardMilestones[4].RequiredCompletedDays) = (0, 40);
        GivePast((1, 3), (2, 3), (3, 3), (4, 3), (5, 2));
        Assert.Equal("Milestone not reached", Service.ClaimReward("completed_7").Message);
        Play(15, stars: 1);

        Assert.Equal("completed_7", Assert.Single(Service.GetPendingMilestones()).MilestoneId);
        EditMonth(month => Assert.Single(month.PendingCelebrationMilestoneIds));
        Assert.Equal((true, false), (Service.ClaimPendingMilestone("completed_7"), Service.ClaimPendingMilestone("completed_7")));
        Assert.Equal(
            ["Reward grant failed", "Already claimed", "Missing milestone"],
            ((string[])["completed_3", "completed_7", "other"]).Select(id => Service.ClaimReward(id).Message));
        // Forty completed days would mean 120 stars, more than July can give. The requirement
        // comes out as 31 × 3 = 93, so the milestone stays within reach.
        Assert.Equal((310, 93), (Gained, Month.Rewards[^1].RequiredStars));
    }

    /// <summary>
    /// Five stars reach the milestone worth 100 coins. Stars put straight into the save are not
    /// paid while their month is current, but as soon as Month shows another one, whether through a
    /// new calendar or a new date.
    /// </summary>
    [Fact]
    public void A_month_that_is_over_pays_what_it_owes_also_after_a_change_of_calendar()
    {
        Start();
        GivePast((1, 3), (2, 2));
        Assert.Equal((5, 0), (Month.StarCount, Gained));

        Track.CalendarId = "persian";
        Assert.Equal((0, 100), (Month.StarCount, Gained));

        GivePast((1, 3), (2, 2));
        Assert.Equal((5, 100), (Month.StarCount, Gained));
        SetTime("2026-08-01T12:00");
        // 1 August lies in the next Persian month too, so the persian record is now over and pays
        // its own 100.
        Assert.Equal((0, 200, 200), (Month.StarCount, Gained, Gained));
    }

    /// <summary>
    /// The old record has a null track, a null list and days without star counts. The day with
    /// status 2 becomes three stars that are already paid, hence a gain of 0, and the null track is
    /// dropped on writing.
    /// </summary>
    [Fact]
    public void An_old_record_is_brought_up_to_date_and_an_unreadable_one_is_kept_aside()
    {
        Start();
        Prefs.MonthlyChallengeSaveData = """
            {"Version": 1, "Tracks": [null, {"TrackId": "monthly_challenge_en", "CalendarId": "gregorian", "Months": [
              {"CalendarYear": 2026, "CalendarMonth": 7, "ClaimedMilestoneIds": null,
               "Days": [{"Day": 2, "Status": 2}, {"Day": 3, "Status": 3}]}]}]}
            """;
        Track.LostDayRecoveryEnabled = false;
        Assert.Equal((3, 0, MonthlyChallengeDayState.Lost), (Month.StarCount, Gained, Month.Days[2].State));
        Assert.StartsWith("""{"Version":2,"Tracks":[{"TrackId":"monthly_challenge_en",""", Prefs.MonthlyChallengeSaveData);
        Assert.Contains("\"CompletionRewardGranted\":true,\"Stars\":3,\"StarsRewarded\":3}", Prefs.MonthlyChallengeSaveData);

        // JSON that breaks off halfway gives an empty month, and the exact text is copied to a
        // preference of its own before anything can overwrite it.
        Prefs.MonthlyChallengeSaveData = "{\"Tracks\": [";
        Assert.Equal((0, "{\"Tracks\": ["), (Month.StarCount, Prefs.UnreadableMonthlyChallengeSaveData));
    }

    /// <summary>
    /// The month holds 1 + 13 × 3 = 40 stars, and its milestones are marked as claimed so that none
    /// of them adds coins. The 120 copied months must leave the main record as soon as Month is
    /// read, yet come back whole when the clock returns to one of them.
    /// </summary>
    [Fact]
    public void Ten_years_of_challenges_weigh_no_more_than_one_month_and_every_day_is_kept()
    {
        Start();
        EditMonth(month => month.ClaimedMilestoneIds = [.. Track.RewardMilestones.Select(milestone => milestone.MilestoneId)]);
        GivePast([(1, 1), .. Enumerable.Range(2, 13).Select(day => (day, 3))]);
        int weight = Prefs.MonthlyChallengeSaveData.Length;
        MonthlyChallengeSaveData record = PlayerPrefsMonthlyChallengeRepository.Load();
        List<MonthlyChallengeMonthSaveData> months = record.Tracks.Single().Months;
        months.AddRange(Enumerable.Range(1, 120).Select(ago => new DateTime(2026, 7, 1).AddMonths(-ago)).Select(first =>
            new MonthlyChallengeMonthSaveData
            {
                CalendarYear = first.Year,
                CalendarMonth = first.Month,
                Days = months[0].Days,
                ClaimedMilestoneIds = months[0].ClaimedMilestoneIds,
            }));
        Prefs.MonthlyChallengeSaveData = JsonSerializer.Serialize(record);
        Assert.Equal(("July 2026", 40), (Month.MonthTitle, Month.StarCount));
        Assert.Equal(weight, Prefs.MonthlyChallengeSaveData.Length);

        // A wrong clock leads back a year, twice. What is won there is paid once and kept.
        Game.Machine.Clock.Ahead = TimeSpan.FromDays(-365);
        Assert.Equal(("July 2025", 40), (Month.MonthTitle, Month.StarCount));
        Assert.Equal(MonthlyChallengeStartFailureReason.CompletedNotReplayable, Service.StartAttempt(2).FailureReason);
        // Day 1 already had one star, so only the second and third are paid: 20 + 40. That lifts
        // the month from 40 to 42 stars, which the second trip back finds again.
        Assert.Equal(60, Play(1, stars: 3).CoinsGranted);
        Game.Machine.Clock.Ahead = TimeSpan.Zero;
        Assert.Equal(("July 2026", 40), (Month.MonthTitle, Month.StarCount));
        Assert.Equal(weight, Prefs.MonthlyChallengeSaveData.Length);
        Game.Machine.Clock.Ahead = TimeSpan.FromDays(-365);
        Assert.Equal((42, 60), (Month.StarCount, Gained));
    }

    /// <summary>
    /// Each step undoes the previous damage and adds another, so every fallback has a single cause.
    /// A fault in the Persian track must not affect the English one, and its warning is written
    /// once although the tracks are looked up many times.
    /// </summary>
    [Fact]
    public void A_broken_track_gives_way_to_its_built_in_twin_with_one_warning()
    {
        Start();
        MonthlyChallengeTrackConfig remote = Track;
        Config.Tracks[0].DailyResetHour = 24;
        Assert.Same(remote, Track);
        remote.BaseGameplayDurationSeconds = 0;
        Assert.Equal(120, Track.BaseGameplayDurationSeconds);
        (remote.BaseGameplayDurationSeconds, remote.StarCoinRewards) = (120, [10, int.MaxValue, 40]);
        Assert.Equal([10, 20, 40], Track.StarCoinRewards);
        (remote.StarCoinRewards, remote.StarProgressThresholds) = ([10, 20, 40], [0.5, 0.5, 1]);
        Assert.Equal(("monthly_challenge_en", 0.33), (Track.TrackId, Track.StarProgressThresholds[0]));
        Assert.Single(Game.App.Console.Lines, line =>
            line.Text.EndsWith("DailyResetHour is invalid for track monthly_challenge_fa.", StringComparison.Ordinal));

        Config.Tracks.Clear();
        Assert.Equal("monthly_challenge_en", Track.TrackId);
    }

    /// <summary>
    /// In one case the mapped track exists but is invalid, in the other the name matches no track.
    /// Both must end on the gregorian calendar. The offset of int.MinValue is the hardest value for
    /// a range check, since Math.Abs throws on it.
    /// </summary>
    [Theory]
    [InlineData("monthly_challenge_tr")]
    [InlineData("misspelt")]
    public void A_language_whose_own_track_cannot_be_used_keeps_its_built_in_calendar(string mapped)
    {
        Start("Turkish");
        Config.Tracks.Add(Track with { TrackId = "monthly_challenge_tr", Timezone = "Europe/Istanbul", UtcOffsetMinutes = int.MinValue });
        Config.LanguageTrackMappings.Single(mapping => mapping.Language == "Turkish").TrackId = mapped;
        Assert.Equal(("gregorian", 10), (Track.CalendarId, Play(15, stars: 1).CoinsGranted));

        MonthlyChallengeTrackConfig english = Config.Tracks.Single(track => track.TrackId == "monthly_challenge_en");
        // Switching off the English track hides the button for Turkish as well, so the fallback
        // obeys that track's switch.
        english.IsEnabled = false;
        Assert.False(DailyChallengeBtnController.CanShowDcButton());

        Config.LanguageTrackMappings.Clear();
        Assert.Equal(Config.DefaultTrackId, Track.TrackId);
    }

    /// <summary>
    /// All gregorian tracks are removed and the one added has an offset of almost seven days, so
    /// the configuration itself holds no usable gregorian track.
    /// </summary>
    [Fact]
    public void A_broken_track_has_its_built_in_calendar_also_among_tracks_of_other_names()
    {
        Start("Turkish");
        Config.Tracks.RemoveAll(track => track.CalendarId == "gregorian");
        Config.Tracks.Add(Track with { TrackId = "tr", UtcOffsetMinutes = 9999 });
        Config.LanguageTrackMappings.Single(mapping => mapping.Language == "Turkish").TrackId = "tr";

        Assert.Equal(("gregorian", 10), (Service.GetPanelModel(0).CalendarId, Play(15, stars: 1).CoinsGranted));
    }

    /// <summary>
    /// Plays a day from start to result and returns what was paid. The video counts as watched, so
    /// past days and repeats are let in. The attempt is reported as failed whatever the stars,
    /// because stars are paid either way, and the result id is built from the attempt id so that
    /// two plays are not taken for duplicates.
    /// </summary>
    private MonthlyChallengeFinalizeResult Play(int day, int stars)
    {
        string attempt = Service.StartCalendarAttempt(day, rewardedAdCompleted: true).AttemptId!;
        Service.RecordStars(stars);
        return Service.FinalizeActiveAttempt(success: false, $"{attempt}:failed");
    }
}
