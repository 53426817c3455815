/*
 * Plays the challenge as a user would, in a headless game: from the Home button through the
 * calendar, the level and the result panel, and back. Tests tap objects by name, let simulated
 * time pass and then check what is shown, which view is current, the coins and the ads requested.
 * State that would take long to reach is set directly through Service, Track, Prefs or GivePast.
 * Many tests set the extra time to 0, which removes the offer after time runs out and brings the
 * result at once.
 */
using Quorvanta.Game.Challenge.Rules.Saving;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Play;

namespace Quorvanta.Game.Tests.Challenge;

public sealed class ChallengeScreenTests : ChallengeRig
{
    /// <summary>
    /// One group per visible row, with 1 for an open letter and 0 for a hidden one: "100 11111" is
    /// a three-letter word with one hint beside a found five-letter word. It is empty while no row
    /// has appeared.
    /// </summary>
    private string Grid => string.Join(' ', Game.Get<GameplaySession>().WordRegion!.Lines.Select(row => row.Formation));

    /// <summary>
    /// The reasons are met one by one: level too low, app version too old, track off, feature off.
    /// Each leaves the player on Home.
    /// </summary>
    [Fact]
    public void The_home_button_says_why_it_does_not_open_and_never_flashes_its_lock()
    {
        Start(levelNumber: 32);
        Assert.True(Game.Shows("Challenge/lock"));
        Game.Tap("Home/Challenge");
        Game.WaitFor(Say("ALERT/DAILYCHALLENGE/REACH_LEVEL", 32));

        Prefs.UnlockedLevel = 32;
        Game.Await(Ui.ShowMain(ViewNames.Home));
        // Checked before any more time passes, so a lock that is drawn first and hidden a moment
        // later would be caught.
        Assert.False(Game.Shows("Challenge/lock"));
        Game.Advance(1);

        // A soft minimum version above the running one puts the update message before the
        // challenge. Accepting it notes the reward of 25 and opens one address.
        RemoteConfigController.Instance.UpdateConfig!.SoftMinVersion = "99.0";
        RemoteConfigController.Instance.UpdateConfig.Reward = 25;
        Game.Tap("Home/Challenge");
        Click("Message/Accept");
        Assert.Equal((25, 1), (Prefs.GameUpdateReward, Game.Machine.Platform.OpenedUrls.Count));

        Track.IsEnabled = false;
        AssertUnavailable();
        // The first toast has to be gone, or the second check could be satisfied by the old one.
        Game.AdvanceUntil(() => !Game.Shows("ErrorToast"));
        Track.IsEnabled = true;
        RemoteConfigController.Instance.MonthlyChallengeConfig.IsEnabled = false;
        AssertUnavailable();

        void AssertUnavailable()
        {
            Click("Home/Challenge");
            Game.WaitFor(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.DailyChallengeNotAvailableAlert));
            Assert.Equal(ViewNames.Home, Ui.CurrentMain);
        }
    }

    /// <summary>
    /// The longest word is swiped first, then the first answer is opened letter by letter with
    /// hints. Its row must appear ahead of the longer one, although it was found later.
    /// </summary>
    [Fact]
    public void Rows_come_with_their_words_and_hinted_letters_count_only_in_a_whole_word()
    {
        Start(coins: 2000);
        (Prefs.FreeRewardHint, Prefs.LevelTimeProgress) = (1, 42);
        PlayToday();
        ProgressBar bar = Game.Find("Progress/Bar").Get<ProgressBar>();
        string first = Game.Level.AnswerWords[0], longest = Game.Level.AnswerWords.MaxBy(word => word.Length)!;

        Game.Swipe(longest);
        Game.Advance(1);
        float afterLongest = bar.Value;
        SceneObject longestRow = Game.Find("DailyChallenge/Row");
        for (int letters = 1; letters <= first.Length; letters++)
        {
            // Checked before each hint, so it also covers the state with all but one letter open:
            // the bar has not moved yet.
            Assert.Equal(afterLongest, bar.Value);
            Game.Tap("Button-Hint");
            Game.Advance(0.6);
            Assert.Equal($"{new string('1', letters).PadRight(first.Length, '0')} {new string('1', longest.Length)}", Grid);
        }

        Assert.True(Game.Find("DailyChallenge/Row").WorldRect.Bottom < longestRow.WorldRect.Top);
        // Progress is the number of letters in whole words divided by the letters of all answers.
        // Words of 3 and 5 letters out of 20 give 0.4.
        Assert.Equal((float)(first.Length + longest.Length) / Game.Level.AnswerWords.Sum(word => word.Length), bar.Value, precision: 4);
        // The first hint is free, so a word of four letters costs three times the price.
        Assert.Equal((1 - first.Length) * RemoteConfigController.Instance.InGameCurrencies.HintPrice, Gained);
        Assert.Equal(first.Length, Reported("hint_used", "level_id").Count(id => id == "gregorian_2026-07-15"));
        Assert.False(Game.Get<GameplaySession>().Controller!.IsGameComplete);

        string extra = Game.Level.ExtraWords.First(word => word.Length >= Game.Level.MinLength && !Game.Level.AnswerWords.Contains(word));
        Game.Swipe(extra);
        Assert.False(Game.Find("Button-ExtraWord").Get<Button>().Enabled);
        Game.Press(Key.Escape);
        Click("DailyChallengeExit/Exit");
        Click("DailyStreak/Start");
        AwaitPlay();
        // Leaving and starting the same day again clears the rows but keeps the extra word that
        // was found.
        Assert.Equal(("", 1), (Grid, Game.Get<GameplaySession>().ExtraWord!.ExtraWords.Count));

        // Another day's level has its own.
        Service.FinalizeActiveAttempt(success: false, "");
        Service.StartCalendarAttempt(14, rewardedAdCompleted: true);
        AwaitPlay();
        Assert.Empty(Game.Get<GameplaySession>().ExtraWord!.ExtraWords);

        // The main level's own counters are none of the challenge's business.
        FindWordsFor(stars: 3);
        Game.WaitFor("DailyChallengeFinish/Continue");
        Assert.Equal((0, 42f, 32), (Prefs.ExtraProgress, Prefs.LevelTimeProgress, Prefs.UnlockedLevel));
    }

    /// <summary>
    /// With 99 coins the extra time cannot be bought. The shop takes the place of the offer, and
    /// closing it brings the offer back, so the player can still choose the video or give up.
    /// </summary>
    [Fact]
    public void Too_few_coins_open_the_shop_and_the_offer_returns_when_it_closes()
    {
        Start(coins: 99);
        Track.BaseGameplayDurationSeconds = 2;
        PlayToday();
        // The finger is still on the last letter when the clock reaches zero. Letting go
        // afterwards must not count the word.
        Game.PressAt(Game.WayOf(Game.Level.AnswerWords[0])[0]);
        Game.MoveThrough(Game.WayOf(Game.Level.AnswerWords[0])[1..]);
        Game.AdvanceUntil(() => Clock == "0:00");
        Game.Release();
        Assert.Equal("", Grid);

        Click("ExtraTimeVideo/Buy");
        Game.WaitFor("Shop");
        // Leaves the offer time to come back too early, while the shop is still open.
        Game.Advance(3);
        Assert.False(Game.Shows("ExtraTimeVideo"));
        Game.Press(Key.Escape);
        Click("ExtraTimeVideo/Video");
        // The video is closed without a reward, so no time is added and the offer is still there
        // to be closed.
        Game.CloseAd();
        Click("ExtraTimeVideo/Close");
        Game.WaitFor(Say("MENU/DAILYCHALLENGE/ENDING/LOSE_TITLE"));
        Game.WaitFor("DailyChallengeFinish/Missed");
        Game.Advance(1);
        Game.SavePicture("challenge/lost");
        // Nothing was won, so the panel names all that is left to win: 10 + 20 + 40.
        Assert.Equal((0, "70"), (Gained, Game.TextIn("PrizePlace")));

        Game.Tap("DailyChallengeFinish/Retry");
        AwaitPlay();
        Assert.Equal(2, Month.Days[14].AttemptCount);
        // The single ad is the one for extra time. Retrying today's level costs no video.
        Assert.Single(Game.ScriptedAds.Ads);
    }

    /// <summary>
    /// Thresholds of 0.1, 0.2 and 0.3 let three stars be reached before the level is complete. The
    /// time then runs out, and the result must follow without an offer of zero seconds.
    /// </summary>
    [Fact]
    public void No_time_of_zero_seconds_is_offered_and_three_stars_need_no_retry()
    {
        Start();
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds, Track.StarProgressThresholds) = (3, 0, [0.1, 0.2, 0.3]);
        PlayToday();
        FindWordsFor(stars: 3);
        Game.WaitFor("DailyChallengeFinish/Continue", mostSeconds: 10);
        Assert.False(Game.Shows("DailyChallengeFinish/Retry"));
        Assert.Equal(70, Gained);
    }

    /// <summary>
    /// A video's reward may arrive after the request has timed out. It then starts the day it was
    /// requested for, here day 3 although day 7 is selected by now, unless another play is running,
    /// in which case it starts nothing.
    /// </summary>
    [Fact]
    public void A_late_reward_starts_the_day_it_was_asked_for_and_never_breaks_into_a_play()
    {
        Start();
        OpenCalendar();
        AskForVideoInVain(day: 3);
        Game.Tap("Day-7");
        Game.ScriptedAds.Ads[0].Reward();
        Game.ScriptedAds.Ads[0].Close();
        AwaitPlay();
        Assert.Equal(3, Service.GetActiveAttempt()!.Day);

        // Left by a way that asks nothing, the day must not stay in progress.
        Game.Await(Ui.ShowMain(ViewNames.DailyStreak));
        AwaitCalendar();
        Assert.True(Month.Days[2].IsPlayable);

        AskForVideoInVain(day: 4);
        Game.Tap("Day-15");
        Game.Tap("DailyStreak/Start");
        AwaitPlay();
        // The reward for day 4 comes in the middle of day 15. The running attempt stays and day 4
        // is not charged with a try.
        Game.ScriptedAds.Ads[1].Reward();
        Game.Advance(2);
        Assert.Equal((15, 0), (Service.GetActiveAttempt()!.Day, Month.Days[3].AttemptCount));

        void AskForVideoInVain(int day)
        {
            Game.Tap($"Day-{day}");
            Game.Tap("DailyStreak/Start");
            // The second tap must not request another video: further down, Ads[1] is expected to
            // be the one for day 4.
            Game.Tap("DailyStreak/Start");
            Assert.True(Game.Shows("Start/Waiting"));
            Game.WaitFor("ErrorToast", mostSeconds: 11);
            Assert.Equal("rewarded_ad_timeout", Reported("monthly_challenge_attempt_start_failed", "failure_reason")[^1]);
        }
    }

    /// <summary>
    /// A refused level must close its attempt as failed. If the day stayed in progress, the start
    /// button would not come back.
    /// </summary>
    [Fact]
    public void A_level_that_is_refused_leads_back_to_a_day_that_can_be_started_again()
    {
        Start();
        OpenCalendar();

        // The pack that is loaded now holds levels of the wrong language.
        Prefs.CurrentLanguage = "Turkish";
        Game.Tap("DailyStreak/Start");
        Game.WaitFor("ErrorToast");
        Game.Advance(1);
        Assert.True(Game.Shows("ErrorToast") && Game.CanTap("DailyStreak/Start"));
        // Both counts are equal only if every logged error is a validation error.
        Assert.Equal(Game.Errors.Count(), Game.Errors.Count(error => error.Contains("validation failed", StringComparison.Ordinal)));
        EditMonth(month => Assert.Equal(MonthlyChallengeAttemptResultStatus.Failed, month.Days.Single().LastResult));
    }

    /// <summary>
    /// The attempt begins before its screen is loaded, so a failed load has to release the day.
    /// Once loading works again the same button starts it.
    /// </summary>
    [Fact]
    public void A_day_whose_screen_cannot_be_built_can_be_started_again()
    {
        Start();
        OpenCalendar();
        Game.ExpectsFailures = true;
        Damage(ViewNames.DailyChallenge);
        Game.Tap("DailyStreak/Start");
        Game.WaitFor("ErrorToast");

        Game.App.Assets.BeforeLoad = null;
        Click("DailyStreak/Start");
        AwaitPlay();
    }

    /// <summary>
    /// Covers both ways out of a play. Sixty seconds leave time to press Escape and quit, two
    /// seconds let the time run out so that the result panel appears. Where the calendar fails to
    /// load, Home takes its place.
    /// </summary>
    [Theory]
    [InlineData("DailyChallengeExit/Exit", 60)]
    [InlineData("DailyChallengeFinish/Close", 2)]
    public void A_play_whose_calendar_cannot_be_built_leads_home(string wayOut, int secondsToPlay)
    {
        Start();
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds) = (secondsToPlay, 0);
        PlayToday();
        Game.ExpectsFailures = true;
        Damage(ViewNames.DailyStreak);
        if (wayOut == "DailyChallengeExit/Exit")
            Game.Press(Key.Escape);
        Click(wayOut);
        Game.WaitFor("Home/Play");
    }

    /// <summary>
    /// The past days hold 12 stars and this play adds 3, which passes the milestones at 5 and 15
    /// together. The gain is 70 for the stars, then 170 with the first prize of 100 and 470 with
    /// the second of 300.
    /// </summary>
    [Fact]
    public void Two_prizes_open_in_turn_even_when_a_click_cuts_the_stars_short()
    {
        Start();
        GivePast((1, 3), (2, 3), (3, 3), (4, 3));
        Service.StartCalendarAttempt(15, rewardedAdCompleted: false);
        AwaitPlay();
        FindWordsFor(stars: 3);
        Click("DailyChallengeFinish/Continue");
        Game.WaitFor("DailyStreak/Sheet");
        Game.Advance(0.6);
        // A tap on a day while the new stars are still arriving: the handle reads 12, the count
        // from before, and the prizes must follow all the same.
        Game.Tap("Day-8");
        Assert.Equal("12", Game.TextIn("DailyStreak/Handle"));

        foreach ((int stars, int gained) in ((int, int)[])[(5, 170), (15, 470)])
        {
            Game.WaitFor(Say("MENU/DAILYCHALLENGE/MILESTONE/TITLE", stars));
            Game.WaitFor("Prize/Claim");
            // The calendar sheet makes way while a prize is open.
            Assert.False(Game.Shows("DailyStreak/Sheet"));
            Click("Prize/Claim");
            Assert.Equal(gained, Gained);
        }

        Game.Advance(4);
        Assert.Equal((2, false), (Game.FindAll("Milestone/Claimed").Count(), Ui.IsPanelShowing));
    }

    /// <summary>
    /// Ten hours after 22:00 it is 08:00 on the next day. The first tap only brings the calendar up
    /// to date, also across the end of a month. Otherwise it would start a day that has turned into
    /// a past one, or ask for a video that the button did not announce.
    /// </summary>
    [Theory]
    [InlineData("2026-07-15", "Jul 16")]
    [InlineData("2026-07-31", "Aug 1")]
    public void A_calendar_left_open_overnight_turns_to_the_new_day_before_it_starts_anything(string evening, string morning)
    {
        OpenCalendarLateOn(evening);
        Game.Machine.Clock.Advance(TimeSpan.FromHours(10));
        Game.Tap("DailyStreak/Start");
        Game.Advance(1);
        Assert.Equal((0, false), (Game.ScriptedAds.Ads.Count, Ui.IsPanelShowing));
        Assert.Equal(Say("CHALLENGE/START", morning), Game.TextIn("DailyStreak/Start"));
    }

    /// <summary>
    /// On the 15th the retry is free. After midnight the 15th is a past day and costs a video, so
    /// the first click only changes the button.
    /// </summary>
    [Fact]
    public void A_retry_that_midnight_has_given_a_price_shows_it_before_it_starts_the_video()
    {
        FailLateOn("2026-07-15", day: 15);
        Game.Machine.Clock.Advance(TimeSpan.FromHours(10));
        Click("DailyChallengeFinish/Retry");
        // A quick second tap on the same spot must not start the video either, before the player
        // can have seen the new icon.
        Game.TapAt(Game.App.Input.Pointer);
        Assert.Equal((0, true), (Game.ScriptedAds.Ads.Count, Game.Find("Retry").Get<FaceButton>().Icon == Icons.Video));

        Click("DailyChallengeFinish/Retry");
        Game.WatchAd();
        AwaitPlay();
        Assert.Equal(15, Service.GetActiveAttempt()!.Day);
        // Only the click that really led to a retry is reported.
        Assert.Equal(["rewarded_video"], Reported("monthly_challenge_retry_selected", "retry_method"));
    }

    /// <summary>
    /// July ends either before the button is pressed or while the video for it is running. A day of
    /// the old month can no longer be started, so the calendar opens on 1 August and no attempt may
    /// be left active.
    /// </summary>
    [Theory]
    [InlineData("DailyChallengeFinish/Retry", false)]
    [InlineData("DailyChallengeFinish/Retry", true)]
    [InlineData("DailyStreak/Start", true)]
    public void A_day_whose_month_ends_before_it_starts_leads_to_the_new_calendar(string button, bool endsDuringVideo)
    {
        if (button == "DailyStreak/Start")
        {
            OpenCalendarLateOn("2026-07-31");
            Game.Tap("Day-1");
        }
        else
        {
            // A video is needed only for a past day, so that case fails on day 1. The other fails
            // on the 31st itself, where the retry is free.
            FailLateOn("2026-07-31", day: endsDuringVideo ? 1 : 31);
        }

        if (endsDuringVideo)
            Click(button);
        Game.Machine.Clock.Advance(TimeSpan.FromHours(10));
        if (endsDuringVideo)
            Game.WatchAd();
        else
            Click(button);

        Game.Advance(1.5);
        Assert.Equal((ViewNames.DailyStreak, false), (Ui.CurrentMain, Service.HasActiveAttempt()));
        Assert.Equal(Say("CHALLENGE/START", "Aug 1"), Game.TextIn("DailyStreak/Start"));
        Game.Tap("DailyStreak/Start");
        AwaitPlay();
    }

    /// <summary>
    /// The way into day 14 is closed either because video entries are switched off or because its
    /// single entry is spent. The limit counts for each challenge day: day 13 is still offered in
    /// the second case, while in the first only today, already completed, can be selected.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void A_past_day_without_a_video_to_enter_it_is_neither_offered_nor_retried(bool isEntryEnabled, bool isEntryLimited)
    {
        Start();
        GivePast((15, 3));
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds) = (1, 0);
        (Track.CalendarRewardedAdEntryLimitEnabled, Track.MaxCalendarRewardedAdEntriesPerDay) = (isEntryLimited, 1);
        Service.StartCalendarAttempt(14, rewardedAdCompleted: true);
        // Set after the start, since day 14 could not be entered with video entries switched off.
        Track.CalendarRewardedAdEntryEnabled = isEntryEnabled;
        Game.WaitFor("DailyChallengeFinish/Continue");
        Assert.False(Game.Shows("DailyChallengeFinish/Retry"));
        Game.SavePicture("challenge/lost-for-good");

        Click("DailyChallengeFinish/Continue");
        AwaitCalendar();
        Assert.False(Month.Days[13].IsPlayable);
        Assert.Equal((isEntryEnabled, !isEntryEnabled), (Game.Shows("DailyStreak/Start"), Game.Shows("DailyStreak/Next")));
        Assert.Equal(isEntryEnabled ? 13 : 15, Month.SelectedDay.Day);
        Game.SavePicture("challenge/no-video-entry");

        Game.Tap("DailyStreak/Help");
        Game.WaitFor("StreakTutorial/OK");
        Assert.Equal(isEntryEnabled, Game.Shows(Say("CHALLENGE/HELP/CALENDAR/EARLIER")));
    }

    /// <summary>
    /// The day has one star from before and the new play wins none. The panel shows the best
    /// result, one star, and as prize only what is still open: 20 + 40 = 60.
    /// </summary>
    [Fact]
    public void A_play_without_a_star_is_not_called_close_and_leaves_the_day_what_was_won_before()
    {
        Start();
        GivePast((15, 1));
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds) = (1, 0);
        PlayToday();
        Game.WaitFor(Say("MENU/DAILYCHALLENGE/ENDING/LOSE_TITLE"));
        Game.WaitFor("DailyChallengeFinish/Retry");
        Assert.Equal(
            (1, $"{Track.StarCoinRewards.Skip(1).Sum()}"),
            (Game.Find("DailyChallengeFinish/Stars").Get<DailyChallengeStarRow>().Count, Game.TextIn("PrizePlace")));
    }

    /// <summary>
    /// The result panel is rebuilt after Settings closes. It must show the same text and pay no
    /// second time, and its button must still lead on: with three stars to the calendar, with one
    /// to a new play.
    /// </summary>
    [Theory]
    [InlineData(3, "WIN_TITLE", "Continue")]
    [InlineData(1, "STARS_TITLE", "Retry")]
    public void A_result_that_another_panel_pushes_aside_comes_back_as_it_was_and_pays_nothing_again(int stars, string title, string wayOn)
    {
        Start();
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds) = (20, 0);
        PlayToday();
        FindWordsFor(stars);
        Game.WaitFor($"DailyChallengeFinish/{wayOn}");
        // Lets the panel finish its animations, so that the text taken for comparison is the final
        // one.
        Game.Advance(3);
        (string result, int gained) = (Game.TextIn("DailyChallengeFinish"), Gained);

        Game.Await(Ui.ShowPanel(ViewNames.Settings, ShowOrder.STACK));
        Game.Advance(1);
        Assert.False(Game.Shows("DailyChallengeFinish"));
        Game.Press(Key.Escape);
        Game.WaitFor($"DailyChallengeFinish/{wayOn}");

        Assert.Equal((result, gained), (Game.TextIn("DailyChallengeFinish"), Gained));
        Assert.True(Game.Shows(Say($"MENU/DAILYCHALLENGE/ENDING/{title}")));
        Click($"DailyChallengeFinish/{wayOn}");
        Game.AdvanceUntil(() => Ui.CurrentMain == (stars == 3 ? ViewNames.DailyStreak : ViewNames.DailyChallenge));
        Assert.Empty(Game.Errors);
    }

    /// <summary>
    /// On the first of the month there are no earlier days, so completing day 1 leaves nothing to
    /// start.
    /// </summary>
    [Fact]
    public void With_every_day_done_only_the_way_home_is_left()
    {
        SetTime("2026-08-01T10:00");
        Start();
        GivePast((1, 3));
        OpenCalendar();
        Assert.False(Game.Shows("DailyStreak/Start"));
        Game.SavePicture("challenge/all-done");
        Game.Tap("DailyStreak/Next");
        Game.WaitFor("Home/Play");
    }

    /// <summary>
    /// Opens at 22:00, so that an advance of ten hours crosses midnight.
    /// </summary>
    private void OpenCalendarLateOn(string date)
    {
        SetTime($"{date}T22:00");
        Start();
        OpenCalendar();
    }

    /// <summary>
    /// Ends a play as lost by letting its single second run out. Starting through the service
    /// passes the video as watched, so past days work too and no ad is counted.
    /// </summary>
    private void FailLateOn(string date, int day)
    {
        OpenCalendarLateOn(date);
        (Track.BaseGameplayDurationSeconds, Track.ExtraTimeDurationSeconds) = (1, 0);
        Service.StartCalendarAttempt(day, rewardedAdCompleted: true);
        Game.WaitFor("DailyChallengeFinish/Retry");
    }

    /// <summary>
    /// Makes every later load of one view fail until BeforeLoad is replaced. The view is unloaded
    /// first, because one that is already in memory would not be loaded again.
    /// </summary>
    private void Damage(string viewName)
    {
        Ui.UnloadView(viewName);
        Game.App.Assets.BeforeLoad = key => key == $"Views/{viewName}" ? throw new IOException("Damaged.") : Task.CompletedTask;
    }
}
