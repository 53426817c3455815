/*
 * Follows a notification from the moment it is scheduled to what a click on it does: letters
 * opened in a level, coins paid, or just the home screen. The tests leave the game so that a batch
 * is scheduled, pick entries from it, and return through the helpers of NotificationRig. Many then
 * repeat the click or use an entry from an earlier batch, since a reward may be given only once.
 * Results are read from the grid, the coin balance and the message on screen.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Notifications;

public sealed class OpenedNotificationTests
{
    private static int Coins => CurrencyController.GetBalance();

    [Theory]
    [InlineData("Persian")]
    [InlineData("Turkish")]
    public void The_second_letter_notification_opens_the_level_with_both_letters_and_does_so_once(string language)
    {
        using HeadlessGame game = NotificationRig.AtHome(language: language);
        // The last played level now differs from the level of the letters, so opening the last
        // played one would show the wrong grid.
        Prefs.LastPlayedLevel = 2;
        game.Quit();
        // Both entries are fetched before the game starts again, because a start empties the
        // schedule.
        ScheduledNotification first = game.Notification("Letter", 0), second = game.Notification("Letter", 1);

        game.StartByClickOn(second);

        Assert.Equal("Main", game.Get<IUiManager>().CurrentMain);
        // A click on the second entry opens the first letter too. Upper case follows the language,
        // which matters in Turkish, where i becomes İ.
        Assert.Equal(WordNormalizeUtil.ToUpper(game.Level.AnswerWords[0][..2], language), LettersIn(game));
        // Each text names its own letter in quotation marks, so the first speaks of the first
        // letter and the second of the next.
        Assert.Matches($"[«“]{LettersIn(game)[0]}[»”]", first.Body);
        Assert.Matches($"[«“]{LettersIn(game)[1]}[»”]", second.Body);

        // A later start of the same run leads home.
        game.Press(Key.Escape);
        game.SwitchLanguage(language);

        // Even if the schedule had outlived that start.
        game.Scheduled.Add(second);
        game.StartByClickOn(second);
        Assert.Equal("Home", game.Get<IUiManager>().CurrentMain);
        Assert.DoesNotContain(game.Errors, error => error.Contains("notification"));
        game.Get<IUiManager>().HideAllViews();
        // Entered in the normal way, the level still has two letters: the repeated click has added
        // none and taken none away.
        game.EnterLevel();
        Assert.Equal(2, LettersIn(game).Length);
    }

    [Fact]
    public void A_letter_notification_that_revealed_nothing_takes_no_letter_of_the_next_batch()
    {
        using HeadlessGame game = NotificationRig.AtHome();
        game.EnterLevel();
        game.Minimise();
        string word = game.Level.AnswerWords[0];
        // Written after the batch was scheduled: the first letter now counts as found already, so
        // the click has nothing left to open and reports an error.
        Prefs.LevelProgressToJson =
            new LevelProgress { Level = 40, LineWordProgresses = [new() { MainWord = word, GuessedLetterFormation = "1" }] }.ToJson();
        game.ClickWhileMinimised(game.Notification("Letter"));
        Assert.Contains(game.Errors, error => error.Contains("Could not handle local notification"));

        // This makes a new batch and returns without a click. The grid must still hold one letter,
        // so the failed click may not carry over to the new batch.
        game.Minimise();
        game.Restore();
        game.Advance(2);

        Assert.Single(LettersIn(game));
    }

    [Fact]
    public void A_letter_notification_in_the_middle_of_a_level_adds_to_what_was_found_and_keeps_the_time_played()
    {
        using HeadlessGame game = NotificationRig.AtHome();
        game.EnterLevel();
        string[] answers = game.Level.AnswerWords;
        game.Swipe(answers[0]);
        game.Advance(10);

        game.LeaveAndOpen("Letter");

        // The swiped word stays whole, and the notification adds the first letter of the next
        // word.
        Assert.Equal(answers[0] + answers[1][0], LettersIn(game), ignoreCase: true);
        // Ten seconds of play and two after the click make at least 12. A time that began again at
        // zero would be near 2.
        Assert.InRange(game.Get<GameplaySession>().Controller!.TimeOfFinishLevel, 12, 20);
        // Opening the level again is reported as leaving the old run and starting a new one.
        Assert.Equal(
            ["progression_started", "progression_abandoned", "progression_started"],
            game.Events.Select(sent => sent.Name).Where(name => name.StartsWith("progression_", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_letter_notification_ends_a_running_challenge_and_leads_to_its_letter()
    {
        using HeadlessGame game = NotificationRig.AtHome();
        Prefs.LastPlayedLevel = 2;
        game.StartTodaysChallenge();
        // Read before the click, since the click ends the attempt and it is then no longer the
        // active one.
        string attempt = game.Get<IMonthlyChallengeService>().GetActiveAttempt()!.AttemptId;

        game.LeaveAndOpen("Letter");

        Assert.Contains($"{attempt}:exit", Prefs.MonthlyChallengeSaveData);
        Assert.Equal(40, game.Level.LevelNumber);
        Assert.Single(LettersIn(game));
    }

    [Fact]
    public void A_coin_notification_pays_once_and_an_older_one_or_a_reminder_pays_nothing()
    {
        using HeadlessGame game = NotificationRig.AtHome();
        int before = Coins;
        game.Quit();
        ScheduledNotification coins = game.Notification("Coin");

        game.StartByClickOn(coins);
        Assert.Contains("50", game.TextIn("Message"));
        // Escape must not throw the prize away: its button is looked up straight afterwards.
        game.Press(Key.Escape);
        // The place is kept because the button may be gone after the first tap. The second tap
        // hits the same spot and must not pay again.
        Vector2 claim = game.Find("Message/Action").WorldCentre;
        game.TapAt(claim);
        game.TapAt(claim);
        game.Advance(1);
        Assert.Equal(before + 50, Coins);

        // Not again after a restart, even by a click on the same notification.
        game.Scheduled.Add(coins);
        game.StartByClickOn(coins);
        Assert.Equal((false, before + 50), (game.Shows("Message"), Coins));

        game.Get<IUiManager>().HideAllViews();
        game.Minimise();
        // Belongs to the batch of this first leave. The second Minimise below makes a newer batch,
        // so the later click comes from an outdated one.
        ScheduledNotification older = game.Notification("Coin");
        game.ClickWhileMinimised(game.Notification("Reminder"));
        game.Minimise();
        game.Scheduled.Add(older);
        game.ClickWhileMinimised(older);
        Assert.Equal((false, "Home"), (game.Shows("Message"), game.Get<IUiManager>().CurrentMain));
        Assert.DoesNotContain(game.Errors, error => error.Contains("notification"));
    }

    /// <summary>
    /// The prize of 50 stays open in each row. Opening a second coin notification, worth 70, adds
    /// to it, which makes 120; a reminder or a letter adds nothing.
    /// </summary>
    [Theory]
    [InlineData("Reminder", false, 50)]
    [InlineData("Reminder", true, 50)]
    [InlineData("Letter", false, 50)]
    [InlineData("Coin", false, 120)]
    [InlineData("Coin", true, 120)]
    public void A_prize_is_paid_whatever_was_opened_or_pushed_before_it_meanwhile(string opened, bool isPushedAside, int paid)
    {
        using HeadlessGame game = NotificationRig.AtHome();
        IUiManager ui = game.Get<IUiManager>();
        int before = Coins;
        // The prize is offered here but not taken, so it is still owed when the next notification
        // is opened.
        game.LeaveAndOpen("Coin");
        if (isPushedAside)
        {
            game.Await(ui.ShowPanel(ViewNames.Settings, ShowOrder.STACK));
            game.Advance(1);
        }

        // Changes the amount for the next batch only, so that the two prizes can be told apart by
        // their text.
        RemoteConfigController.Instance.Notifications.CoinNotification[0].Coin = 70;
        game.LeaveAndOpen(opened);
        // Leaves the panel or the level that has come in front of the prize.
        if (isPushedAside || opened == "Letter")
            game.Press(Key.Escape);

        List<string> offered = [];
        // Waits two seconds, then takes prizes one after another as they show up. The limit of
        // three ends the loop if a prize keeps coming back.
        for (game.Advance(2); game.Shows("Message") && offered.Count < 3; game.Advance(1))
        {
            // The text begins with the amount, so two characters are enough to tell 50 from 70.
            offered.Add(game.TextIn("Message/Content")[..2]);
            game.Tap("Message/Action");
        }

        Assert.Equal(opened == "Coin" ? ["50", "70"] : ["50"], offered);
        Assert.Equal(before + paid, Coins);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_prize_waits_for_a_running_challenge_and_for_the_wheel(bool isInChallenge)
    {
        using HeadlessGame game = NotificationRig.AtHome();
        IUiManager ui = game.Get<IUiManager>();
        if (isInChallenge)
            game.StartTodaysChallenge();
        else
            game.Await(ui.ShowPanel(ViewNames.Spinner, ShowOrder.OVERRIDE_CURRENT));

        game.LeaveAndOpen("Coin");
        // The click has been received, but the prize must not break into the challenge or cover
        // the wheel.
        Assert.False(game.Shows("Message"));

        ui.HideAllViews();
        // Hiding the views is enough to end the wait for the wheel; the challenge also needs the
        // home screen to be shown.
        if (isInChallenge)
            game.Await(ui.ShowMain(ViewNames.Home));
        game.WaitFor("Message/Action");
    }

    /// <summary>
    /// Without dots and spaces, the text of the grid is just the open letters in grid order.
    /// </summary>
    private static string LettersIn(HeadlessGame game) => game.Grid.Replace(".", "").Replace(" ", "");
}
