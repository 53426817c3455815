using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>The view "StreakTutorial".</summary>
public sealed class StreakTutorial() : ChallengeHelp(
    "CHALLENGE/HELP/CALENDAR/TITLE", "star-full",
    (Icons.Calendar, "CHALLENGE/HELP/CALENDAR/DAYS"), (Icons.Gift, "CHALLENGE/HELP/CALENDAR/PRIZES"),
    (Icons.Video, "CHALLENGE/HELP/CALENDAR/EARLIER"));
