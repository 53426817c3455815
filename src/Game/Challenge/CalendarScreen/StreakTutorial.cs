/*
 * Supplies the calendar's help text to ChallengeHelp and decides at each opening whether its last
 * line is shown.
 */
using Quorvanta.Game.Challenge.Rules;
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>The view "StreakTutorial".</summary>
public sealed class StreakTutorial() : ChallengeHelp(
    "CHALLENGE/HELP/CALENDAR/TITLE", "star-full",
    (Icons.Calendar, "CHALLENGE/HELP/CALENDAR/DAYS"), (Icons.Gift, "CHALLENGE/HELP/CALENDAR/PRIZES"),
    (Icons.Video, "CHALLENGE/HELP/CALENDAR/EARLIER"))
{
    /// <summary>The configuration may open no missed day for a video.</summary>
    protected override void OnEnabled()
    {
        var today = new TrackToday(App.Shared<RemoteConfigMonthlyChallengeConfigProvider>().GetValidatedConfig());
        // No refusal means that a video can open a missed day. No saved record is passed in, so
        // the player's own progress plays no part.
        LastLine.SetActive(today.VideoRefusalOf(saved: null) is null);
    }
}
