/*
 * Checks what is scheduled when the player leaves: which entries, at what time, with which text,
 * and whether they are delivered at all. Most tests change the configuration or the saved progress
 * of a running game first and then minimise or quit, because the schedule is made at that moment.
 * The later tests follow a batch through closing and restarting, and the question that asks the
 * player for permission. Delivery is separate from scheduling: a batch can exist while nothing is
 * delivered.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Notifications;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Notifications;

public sealed class ScheduleTests
{
    private static NotificationsConfig Config => RemoteConfigController.Instance.Notifications;

    /// <summary>
    /// Delays are in hours. At 19:30 the letter for the next evening is too close to the challenge
    /// at 20:00, so it moves to 22:00. At 21:59 the second letter would move to 23:59, which is too
    /// late, and goes to 10:00 on the day after. In the last row 0 and 721 come out as 24 and 48
    /// hours, 1 and 720 are kept, and the second 720 yields no entry.
    /// </summary>
    [Theory]
    [InlineData("09:00", false, "24 48", "", "Letter 11 10:00, Letter 12 10:00")]
    [InlineData("19:30", true, "24 48", "", "DailyChallenge 11 20:00, Letter 11 22:00, Letter 12 19:30")]
    [InlineData("20:30", true, "24", "", "DailyChallenge 11 20:00, Letter 11 22:00")]
    [InlineData("21:59", false, "24 24", "", "Letter 11 21:59, Letter 12 10:00")]
    [InlineData("22:00", false, "24", "", "Letter 12 10:00")]
    [InlineData("12:00", false, "24", "24 24 22", "Letter 11 12:00, Reminder 11 14:00, Reminder 11 16:00, Reminder 11 10:00")]
    [InlineData("12:00", false, "", "0 721 1 720 720", "Reminder 11 12:00, Reminder 12 12:00, Reminder 10 13:00, Reminder 09 12:00")]
    public void Leaving_schedules_by_day_and_two_hours_apart(
        string time, bool playedChallenge, string letters, string reminders, string due)
    {
        using HeadlessGame game = NotificationRig.AtHome(time: time);
        if (playedChallenge)
        {
            // Having played a challenge is what brings the DailyChallenge entry into the expected
            // list. The attempt is ended at once so that none is running on leaving.
            game.StartTodaysChallenge();
            game.Get<ChallengeExit>().EndRunningAttempt();
        }

        Config.CoinNotification = [];
        // Copies of the first configured entry that differ only in their delay, so the times alone
        // decide the outcome.
        Config.LetterNotification = [.. Hours(letters).Select(delay => Config.LetterNotification[0] with { Delay = delay })];
        Config.ReminderNotification = [.. Hours(reminders).Select(delay => Config.ReminderNotification[0] with { Delay = delay })];

        // A clock that moves between any two readings, as a real one does.
        game.Machine.Clock.SetUtcNow(NotificationRig.TenthOfJanuary(time));
        game.Machine.Clock.AutoAdvanceAmount = TimeSpan.FromMilliseconds(1);
        game.App.SetPaused(true);

        Assert.Equal(due, game.Timetable);
        // A challenge reminder is tied to its day, while letters and reminders stay valid after
        // theirs.
        Assert.All(game.Scheduled, entry => Assert.Equal(entry.Id.Contains("DailyChallenge"), entry.IsOnlyForItsDay));

        static IEnumerable<double> Hours(string list) => list.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(double.Parse);
    }

    /// <summary>
    /// With one day completed, the next evening calls to challenge 2, or to 1 if a new month has
    /// begun. In the third row 20:00 on 31 January, five hours behind UTC, is already 1 February in
    /// UTC, so 1 is expected. The Persian month ends on 20 January here.
    /// </summary>
    [Theory]
    [InlineData("English", "2027-01-30", 0, "2")]
    [InlineData("English", "2027-01-31", 0, "1")]
    [InlineData("English", "2027-01-30", -5, "1")]
    [InlineData("Persian", "2027-01-19", 0, "۲")]
    [InlineData("Persian", "2027-01-20", 0, "۱")]
    public void A_month_s_last_day_calls_to_the_first_challenge_of_the_next_month(
        string language, string day, int zone, string challenges)
    {
        using HeadlessGame game = NotificationRig.AtHome(language: language);
        game.Machine.Clock.SetLocalTimeZone(TimeZoneInfo.CreateCustomTimeZone("There", TimeSpan.FromHours(zone), "There", "There"));
        game.Machine.Clock.SetUtcNow(DateTimeOffset.Parse($"{day}T12:00Z"));
        game.StartTodaysChallenge();
        IMonthlyChallengeService challenge = game.Get<IMonthlyChallengeService>();
        challenge.RecordStars(3);
        challenge.FinalizeActiveAttempt(success: true, "won");
        // Makes sure that the win was counted, since the expected 2 is this one day plus one.
        Assert.Equal(1, challenge.GetPanelModel(0).CompletedDaysCount);

        game.Minimise();

        // The space in front keeps the digit from matching the end of a longer number.
        Assert.Contains($" {challenges}", game.Notification("DailyChallenge").Body);
    }

    [Fact]
    public void Entries_that_are_off_or_broken_use_up_no_letter_and_stop_no_other()
    {
        using HeadlessGame game = NotificationRig.AtHome(time: "12:00");
        game.StartTodaysChallenge();
        game.Get<ChallengeExit>().EndRunningAttempt();
        // Not a readable time, so no challenge entry may appear, although a challenge was played.
        Config.DailyStrikeNotification!.Time = "20.00";
        LetterNotificationConfig letter = Config.LetterNotification[0];
        // The first three are switched off, lack a title or name an unknown text. The next two use
        // the two closed letters, and the last finds none left.
        Config.LetterNotification =
        [
            letter with { IsEnable = false }, letter with { Title = "" }, letter with { Message = "NOTIF/NEW/BODY" },
            letter, letter, letter,
        ];
        Config.CoinNotification = [Config.CoinNotification[0] with { Coin = 0 }, Config.CoinNotification[0]];
        Config.ReminderNotification = [Config.ReminderNotification[0] with { Title = "NOTIF/NEW/TITLE" }];
        string[] answers = LevelsManager.Instance.GetMainLevel(39)!.AnswerWords;
        // Opens each answer completely except the second, which lacks its last two letters. This
        // leaves exactly two letters to announce.
        Prefs.LevelProgressToJson = new LevelProgress
        {
            Level = 40,
            LineWordProgresses = [.. answers.Select(word => new LineWordProgress
            {
                MainWord = word,
                GuessedLetterFormation = new string('1', word.Length - (word == answers[1] ? 2 : 0)),
            })],
        }.ToJson();

        game.Minimise();

        // An id starts with 32 characters for the batch and a colon, so cutting 33 leaves the kind
        // and the index. The index counts the entries left out, hence Letter:3 and Coin:1.
        Assert.Equal(["Letter:3", "Letter:4", "Coin:1"], game.Scheduled.Select(entry => entry.Id[33..]));
        Assert.Contains($"“{char.ToUpperInvariant(answers[1][^2])}”", game.Scheduled[0].Body);
        Assert.Contains($"“{char.ToUpperInvariant(answers[1][^1])}”", game.Scheduled[1].Body);
        // LetterCount is 2 although ConfigIndex is 4: it counts letters promised so far, not
        // entries. The batch id differs from run to run and is replaced before comparing.
        Assert.Equal(
            """{"Id":"B:Letter:4","BatchId":"B","Type":"Letter","ConfigIndex":4,"LetterCount":2,"PrizeValue":0,"Message":""}""",
            game.Scheduled[1].Payload.Replace(game.Scheduled[1].Id[..32], "B"));
    }

    /// <summary>
    /// U+2067 opens a right-to-left stretch, U+2066 a left-to-right one, and U+2069 closes either.
    /// Persian and Arabic have different digits for 50, so the rows can't share an expected text.
    /// </summary>
    [Theory]
    [InlineData("Persian", "\u2067۵۰ ")]
    [InlineData("Arabic", "\u2067في الحديقة ٥٠ ")]
    [InlineData("English", "\u206650 coins")]
    public void A_text_brings_its_own_direction_and_digits(string language, string beginning)
    {
        using HeadlessGame game = NotificationRig.AtHome(language: language);
        game.Quit();

        Assert.StartsWith(beginning, game.Notification("Coin").Body, StringComparison.Ordinal);
        Assert.EndsWith("\u2069", game.Notification("Coin").Title, StringComparison.Ordinal);
    }

    [Fact]
    public void Minimising_and_then_closing_leaves_one_batch_and_the_next_start_takes_it_away()
    {
        using HeadlessGame game = NotificationRig.AtHome();
        // Losing the focus is not leaving, so nothing is scheduled yet.
        game.SetFocus(false);
        Assert.Empty(game.Scheduled);

        game.Minimise();
        // A copy, so that the comparison after Quit is with the entries as they were. Closing a
        // minimised game must neither add a second batch nor replace the first.
        ScheduledNotification[] batch = [.. game.Scheduled];
        game.Quit();
        Assert.Equal(5, batch.Length);
        Assert.Equal(batch, game.Scheduled);

        game.Restart(kill: true);
        Assert.Empty(game.Scheduled);
    }

    /// <summary>
    /// In the last two rows a setting written later goes against the answer given on screen, and
    /// delivery follows the setting.
    /// </summary>
    [Theory]
    [InlineData("Yes", "", true)]
    [InlineData("No", "", false)]
    [InlineData("Escape", "", false)]
    [InlineData("No", "true", true)]
    [InlineData("Yes", "false", false)]
    public void The_player_is_asked_once_after_the_first_level_and_nothing_is_delivered_without_a_yes(
        string answer, string laterSetting, bool isDelivered)
    {
        using var machine = new TestMachine();
        FakeNotifications desktop = machine.Platform.Notifications;
        desktop.CanShow = true;
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        Assert.False(game.Shows("NotificationPermission"));
        game.Minimise();
        // Before the question has been asked, entries are scheduled but not delivered.
        Assert.Equal((true, false), (desktop.Scheduled.Count > 0, desktop.IsDelivering));
        game.Restore();

        game.EnterLevel();
        game.FinishLevel();
        game.Advance(2);
        game.Tap("Win/Next");
        game.WaitFor("NotificationPermission");
        game.Advance(1);
        if (answer == "Escape")
            game.Press(Key.Escape);
        else
            game.Tap($"NotificationPermission/{answer}");

        // Written between the answer and the restart, so that the next start reads it.
        machine.Settings.With(LocalNotificationService.AnswerSetting, laterSetting);
        game.Restart(kill: true);
        game.Advance(3);
        Assert.False(game.Shows("NotificationPermission"));
        game.Quit();
        // Even after a no the batch is still scheduled; only its delivery depends on the answer.
        Assert.Equal((true, isDelivered), (desktop.Scheduled.Count > 0, desktop.IsDelivering));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_question_follows_the_consent_form_and_only_where_a_notification_can_appear(bool canShow)
    {
        // Language and progress are set in advance, so this start already has a player past the
        // first level, who can be asked without playing one.
        using var machine = new TestMachine { Prepare = _ => (Prefs.CurrentLanguage, Prefs.UnlockedLevel) = ("Persian", 3) };
        // This region makes the consent form appear, which the question has to wait for.
        machine.Settings.With("Privacy.Region", "DE");
        machine.Platform.Notifications.CanShow = canShow;
        using var game = HeadlessGame.Start(machine);
        game.WaitFor("PrivacyConsent");
        game.Advance(2);
        // Two seconds with the form open show that the question does not come up over it.
        Assert.False(game.Shows("NotificationPermission"));

        game.Tap("PrivacyConsent/No");
        game.Advance(2);
        Assert.Equal(canShow, game.Shows("NotificationPermission"));
        // Where notifications can't appear, one console line takes the place of the question.
        Assert.Equal(canShow ? 0 : 1, game.App.Console.Lines.Count(line => line.Text.Contains("Notifications are blocked")));
    }
}
