/*
 * Plays the monthly challenge through the real screens. One journey keeps a running total of coins
 * and stars over a month, with paid entries, retries, kills and the change of month; its expected
 * numbers build on each other, so a changed step shifts those after it. The other test opens the
 * same screens in four languages, checks text and reading direction, and saves pictures along the
 * way.
 */
using Quorvanta.Game.Challenge.Widgets;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Challenge;

public sealed class ChallengeJourneyTests : ChallengeRig
{
    private string CountOnBar => Game.TextIn("DailyStreak/Handle");

    [Fact]
    public void A_month_of_challenges_from_the_home_screen_to_its_end()
    {
        Start(seenTutorials: false);
        // These three stars are where the bar's count starts.
        GivePast((2, 3));
        Assert.True(Game.Shows("HomeTutorial"));
        Game.Press(Key.Escape);
        Game.Advance(0.5);

        // Today, to three stars.
        OpenCalendar();
        Click("StreakTutorial/OK");
        Click(Say("CHALLENGE/START", "Jul 15"));
        Game.WaitFor("DailyChallengeTutorial");
        Game.Advance(5);
        // Five seconds behind the tutorial have cost no playing time.
        Assert.Equal("2:00", Clock);
        Click("DailyChallengeTutorial/OK");
        Game.Advance(0.5);
        Assert.False(Game.Shows("DailyChallenge/Row"));
        FindWordsFor(stars: 3);
        Game.WaitFor("DailyChallengeFinish/Title");
        // The stars pay 10, 20 and 40 coins. The balance has them already, while the label still
        // shows the old 500.
        Assert.Equal((70, "500"), (Gained, Game.TextIn("DailyChallengeFinish/Coins/Label")));
        Click("DailyChallengeFinish/Continue");

        // The return shows the month before the play, and then what it has gained.
        Game.WaitFor("DailyStreak/Sheet");
        Assert.Equal((0, "3"), (StarsOn(15), CountOnBar));
        foreach (int stars in (int[])[1, 2, 3])
            Game.AdvanceUntil(() => StarsOn(15) == stars, mostSeconds: 1);
        // The day's stars appear one by one before the bar moves. It then goes from 3 to 6, past
        // the milestone at 5.
        Assert.Equal("3", CountOnBar);
        SceneObject box = Game.FindAll("Milestone/Body").First();
        Game.AdvanceUntil(() => box.Position.Y < -30, mostSeconds: 3);
        Game.WaitFor(Say("MENU/DAILYCHALLENGE/MILESTONE/TITLE", 5));
        // The milestone's 100 coins are not paid until the prize is claimed.
        Assert.Equal((70, "6"), (Gained, CountOnBar));
        Game.WaitFor(Say("MENU/DAILYCHALLENGE/MILESTONE/SUBTITLE", 6));
        Click("Prize/Claim");
        Game.WaitFor("Milestone/Claimed");
        Game.Advance(3);
        Assert.Equal((170, "670"), (Gained, Game.TextIn("DailyStreak/Coins")));

        // An earlier day costs a video. Its time runs out, and 100 coins buy exactly 30 seconds, twice.
        Track.BaseGameplayDurationSeconds = 8;
        Assert.Equal(Say("CHALLENGE/START", "Jul 14"), Game.TextIn("DailyStreak/Start"));
        Game.Tap("Day-9");
        Game.Tap(Say("CHALLENGE/START", "Jul 9"));
        Game.WatchAd();
        AwaitPlay();
        FindWordsFor(stars: 1);
        Click("ExtraTimeVideo/Buy");
        // The clock counts up to 0:30 after the purchase, so it passes 0:29 once on the way up and
        // again on the way down. The measurement starts from the second: 28.8 seconds later it
        // shows 0:01, and 0.3 after that 0:00.
        Game.AdvanceUntil(() => Clock == "0:29");
        Game.AdvanceUntil(() => Clock == "0:30");
        Game.AdvanceUntil(() => Clock == "0:29");
        Game.Advance(28.8);
        // 170 less the 100 spent. The star found in this attempt is not paid until the attempt
        // ends.
        Assert.Equal(("0:01", 70), (Clock, Gained));
        Game.Advance(0.3);
        Assert.Equal("0:00", Clock);
        // The second extension is paid by a video, so the total below is 70 plus 10 for the star.
        Click("ExtraTimeVideo/Video");
        Game.WatchAd();
        // The limit has to outlast the 30 seconds just won.
        Game.WaitFor(Say("MENU/DAILYCHALLENGE/ENDING/STARS_TITLE"), mostSeconds: 35);
        Assert.Equal((80, "Jul 9"), (Gained, Game.TextIn("DailyChallengeFinish/Date")));

        // The retry costs a video, too. Escape asks before it is left; pressed again, it goes on.
        Track.BaseGameplayDurationSeconds = 120;
        Click("DailyChallengeFinish/Retry");
        Game.WatchAd();
        AwaitPlay();
        FindWordsFor(stars: 2);
        Game.Press(Key.Escape);
        Game.WaitFor("DailyChallengeExit");
        string stopped = Clock;
        Game.Advance(3);
        Assert.Equal(stopped, Clock);
        Game.Press(Key.Escape);
        Game.AdvanceUntil(() => Clock != stopped, mostSeconds: 2);
        Game.Tap("Button-Back");
        Click("DailyChallengeExit/Exit");
        AwaitCalendar();
        Game.Advance(2.5);
        // The retry pays only for the star that is new, 20 coins on top of 80. The bar adds up 3,
        // 3 and 2.
        Assert.Equal((100, 2, "8", "600"), (Gained, StarsOn(9), CountOnBar, Game.TextIn("DailyStreak/Coins")));
        Assert.Equal(
            ["free_calendar", "rewarded_calendar_ad", "failed_ending_rewarded_retry"],
            Reported("monthly_challenge_attempt_started", "entry_flow"));
        Assert.Equal(["timeout", "back_to_menu"], Reported("progression_abandoned", "abandon_reason"));
        // The attempt that timed out lasted 8 seconds and two extensions of 30, which makes 68.
        Assert.InRange(double.Parse(Reported("progression_abandoned", "duration_sec")[0]), 68, 71);

        // Killed after two stars: the next home screen pays them, once, and the day is open again.
        SetTime("2026-07-16T09:00");
        Game.Press(Key.Escape);
        Game.Advance(1);
        PlayToday();
        FindWordsFor(stars: 2);
        // The second restart shows that the 10 and 20 coins for the two stars are not paid again.
        // Progress is 8 + 2 stars out of 31 days × 3.
        for (int start = 0; start < 2; start++)
        {
            Game.Restart(kill: true);
            Game.Advance(2);
            Assert.Equal((130, "10/93"), (Gained, Game.TextIn("Challenge/Progress")));
        }

        GivePast((3, 3));
        PlayToday();
        FindWordsFor(stars: 3);
        Game.WaitFor("+40");

        // The 15th star's prize is still unclaimed when the month ends.
        Click("DailyChallengeFinish/Continue");
        Game.WaitFor("DailyStreak/Sheet");
        Game.Press(Key.Escape);
        // Ten stars, three given, one more from the replay and this one make 15. Adding it
        // straight to the save keeps the prize from being offered.
        GivePast((4, 1));
        Assert.Equal((170, 15), (Gained, Month.StarCount));
        // The month changes while the game is in the background, so the return of focus has to
        // notice it.
        Game.SetFocus(false);
        SetTime("2026-08-01T00:00");
        Game.SetFocus(true);
        Game.Advance(1);
        Assert.Equal("0/93", Game.TextIn("Challenge/Progress"));
        Click("FullBannerAd/Close");
        Game.Advance(1);
        OpenCalendar();
        Game.Advance(2);
        // The unclaimed prize adds 300 to the 170 with no panel to claim it from.
        Assert.Equal((470, "August 2026", "0"), (Gained, Game.TextIn("Sheet/Month"), CountOnBar));
        Assert.False(Ui.IsPanelShowing);
        Assert.Equal(["completion", "milestone_auto"], Reported("monthly_challenge_reward_granted", "claim_mode"));
    }

    [Theory]
    [InlineData("Persian", "شروع 24 تیر", "ش ی د س چ پ ج", "05:1")]
    [InlineData("English", "Play Jul 15", "S M T W T F S", "1:05")]
    [InlineData("Arabic", "ابدأ 15 يوليو", "ح ن ث ر خ ج س", "05:1")]
    [InlineData("Turkish", "Oyna: 15 Temmuz", "Pz Pt Sa Ça Pe Cu Ct", "1:05")]
    public void Every_language_has_its_own_calendar_and_its_own_direction(string language, string start, string weekdays, string clock)
    {
        Start(language);
        GivePast((1, 3), (2, 1), (3, 3), (5, 3), (6, 2), (8, 3), (9, 3), (13, 2), (14, 3));
        // Marks milestones as claimed and clears pending celebrations, so that none covers the
        // calendar.
        EditMonth(month =>
            (month.ClaimedMilestoneIds, month.PendingCelebrationMilestoneIds) = (["completed_3", "completed_7"], []));
        // The save was changed behind the home screen's back; showing it again makes it read the
        // new month.
        Game.Await(Ui.ShowMain(ViewNames.Home));
        Game.Advance(1);
        Track.BaseGameplayDurationSeconds = 66;
        Picture("home");
        OpenCalendar();
        Picture("calendar");
        Assert.Equal(start, Game.Find("DailyStreak/Start").Get<FaceButton>().Label.Value);
        Assert.Equal(weekdays, string.Join(' ', Game.FindAll("Weekday").Select(day => day.Get<Text>().Value)));

        int direction = language is "Persian" or "Arabic" ? -1 : 1;
        SKRect[] boxes = [.. Game.FindAll("Milestone").Select(box => box.WorldRect)];
        // Neighbours must follow the reading direction, with their centres further apart than half
        // their combined widths, so that no two overlap.
        Assert.All(boxes.Zip(boxes[1..]), pair => Assert.True(
            (pair.Second.MidX - pair.First.MidX) * direction > (pair.First.Width + pair.Second.Width) / 2));
        Assert.All(boxes, box => Assert.True(Game.Find("Track").WorldRect.Contains(box)));
        Assert.Equal(direction, Math.Sign(Game.Find("Day-2").WorldCentre.X - Game.Find("Day-1").WorldCentre.X));

        Game.Tap("DailyStreak/Start");
        AwaitPlay();
        Game.Advance(0.6);
        // Reads the raw text, since the order of minutes and seconds differs by direction: 1:05 is
        // stored as 05:1 in Persian and Arabic.
        Assert.Equal(clock, Game.Find("Timer/Time").Get<Text>().Value);
        FindWordsFor(stars: 1);
        Game.Tap("Button-Hint");
        Game.Advance(1.5);
        Picture("play");
        ChallengeStar[] stars = [.. Game.Find("DailyChallenge/Progress").FindInChildren<ChallengeStar>()];
        Assert.Equal([true, false, false], stars.Select(star => star.IsOn));
        Assert.Equal(direction, Math.Sign(stars[1].Object.WorldCentre.X - stars[0].Object.WorldCentre.X));

        FindWordsFor(stars: 2);
        Game.AdvanceUntil(() => Game.App.Audio.Played.Any(sound => sound.Name == "DC_UrgentTick"), mostSeconds: 70);
        Picture("last-seconds");
        // Five plain ticks have sounded by the time the urgent one starts.
        Assert.Equal(5, Game.App.Audio.Played.Count(sound => sound.Name == "DC_Tick"));
        FindWordsFor(stars: 3);
        Game.WaitFor("DailyChallengeFinish/Continue");
        Game.Advance(2.5);
        Picture("result");

        // Leaves the window in its tall shape, so the taps after a picture happen there. The two
        // frames let the layout follow the new size.
        void Picture(string name)
        {
            foreach ((string window, int width, int height) in ((string, int, int)[])[("wide", 1138, 640), ("tall", 540, 1100)])
            {
                Game.Resize(width, height);
                Game.Frame(2);
                Game.SavePicture($"challenge/{language}-{name}-{window}");
            }
        }
    }

    private int StarsOn(int day) => Game.Find($"Day-{day}").FindInChildren<DailyChallengeStarRow>().Single().Count;
}
