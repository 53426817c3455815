/*
 * Brings a game into a known state for the notification tests and gives them short ways to leave
 * it and return. AtHome must come first. Minimising or quitting then fills the schedule, which the
 * tests read as a timetable or entry by entry. A click comes back by one of two paths: arguments
 * handed to the running app, or start arguments for a game that was ended.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Notifications;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Notifications;

internal static class NotificationRig
{
    /// <summary>A player on the home screen, on 10 January shortly before the given time.</summary>
    public static HeadlessGame AtHome(int levelNumber = 40, string language = "English", string time = "09:00")
    {
        HeadlessGame game = HeadlessGame.StartEmpty();
        // Five minutes early leaves room for the restart and a few steps; a test that needs the
        // exact time sets the clock again.
        game.Machine.Clock.SetUtcNow(TenthOfJanuary(time).AddMinutes(-5));
        // Set before Restart so that the new start finds these preferences: a player who has
        // chosen a language and played before.
        game.Machine.Prepare = _ =>
        {
            Prefs.Language = Prefs.CurrentLanguage = language;
            Prefs.FirstAskLanguage = true;
            Prefs.SetPlayedGame();
            // Levels are stored counting from zero, so level 40 is kept as 39.
            Prefs.UnlockedLevel = Prefs.LastPlayedLevel = levelNumber - 1;
            // With each tutorial phase marked as seen, no lesson gets in the way of a test.
            Array.ForEach(Enum.GetNames<Phase>(), Prefs.SetSeenTutorial);
        };
        game.Restart();
        game.Advance(2);
        // Closes whatever the start has opened, so that a view seen later comes from the test
        // itself.
        game.Get<IUiManager>().HideAllViews();
        return game;
    }

    public static DateTimeOffset TenthOfJanuary(string time) => DateTimeOffset.Parse($"2027-01-10T{time}Z");

    extension(HeadlessGame game)
    {
        // Tests also add to this list, to bring back an entry that a start has cleared.
        public List<ScheduledNotification> Scheduled => game.Machine.Platform.Notifications.Scheduled;

        /// <summary>"Letter 11 10:00" for each: kind, day of the month, time.</summary>
        public string Timetable => string.Join(
            ", ", game.Scheduled.Select(entry => $"{LocalNotificationPayload.Parse(entry.Payload)!.Type} {entry.Time:dd HH:mm}"));

        // The index is the entry's place in its configuration list, counting entries that were
        // left out. Single fails on none and on more than one, so a duplicate does not go
        // unnoticed.
        public ScheduledNotification Notification(string kind, int index = 0) =>
            game.Scheduled.Single(entry => entry.Id.EndsWith($":{kind}:{index}", StringComparison.Ordinal));

        /// <summary>Minimises the game, and clicks on one of the notifications that this schedules.</summary>
        public void LeaveAndOpen(string kind, int index = 0)
        {
            game.Minimise();
            game.ClickWhileMinimised(game.Notification(kind, index));
        }

        public void ClickWhileMinimised(ScheduledNotification notification)
        {
            // The click arrives before the window is restored, so the app already knows of it when
            // it comes back.
            game.App.ReceiveArguments(FakeNotifications.ClickOn(notification));
            game.Restore();
            game.Advance(2);
        }

        /// <summary>For a game that has ended.</summary>
        public void StartByClickOn(ScheduledNotification notification)
        {
            // The click travels in the start options, so Adjust has to be set before the restart.
            game.Machine.Adjust = options => options with { Arguments = FakeNotifications.ClickOn(notification) };
            game.Restart(kill: true);
            game.Advance(2.5);
        }

        public void StartTodaysChallenge()
        {
            IMonthlyChallengeService challenge = game.Get<IMonthlyChallengeService>();
            challenge.StartCalendarAttempt(challenge.GetPanelModel(0).Today, rewardedAdCompleted: false);
            game.Advance(2);
            // Fails here if no attempt has started, rather than later in a check that seems to
            // have nothing to do with it.
            Assert.True(challenge.HasActiveAttempt());
        }
    }
}
