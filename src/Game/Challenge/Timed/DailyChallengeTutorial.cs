using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>The view "DailyChallengeTutorial".</summary>
public sealed class DailyChallengeTutorial() : ChallengeHelp(
    "CHALLENGE/HELP/PLAY/TITLE", "hourglass",
    (Icons.Timer, "CHALLENGE/HELP/PLAY/CLOCK"), (Icons.Letters, "CHALLENGE/HELP/PLAY/GRID"), (Icons.Star, "CHALLENGE/HELP/PLAY/STARS"));
