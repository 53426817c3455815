namespace Quorvanta.Game.Challenge;

/// <summary>The events that more than one of the challenge's screens sends.</summary>
internal static class ChallengeAnalytics
{
    /// <param name="attemptNumber">With 0 the event carries no attempt number.</param>
    public static void TrackStarted(MonthlyChallengeAttemptContext attempt, int attemptNumber) =>
        ProductAnalytics.TrackMonthlyChallengeAttemptStarted(
            attempt.TrackId, attempt.CalendarId, attempt.CalendarYear, attempt.CalendarMonth, attempt.Day, attempt.AttemptId,
            attempt.ChallengeContentId, MonthlyChallengeRuntimeContext.GetEntryFlowName(attempt.EntryFlow), attemptNumber);

    /// <param name="attempt">Null stands for the running one.</param>
    public static void TrackAnswer(string popup, string response, int coinCost = 0, MonthlyChallengeAttemptContext? attempt = null) =>
        ProductAnalytics.TrackPopupResponded(
            "gameplay", popup, response, coinCost, ProgressionLevel.MonthlyChallengeLevelType,
            MonthlyChallengeRuntimeContext.GetLevelId(attempt));
}
