namespace Quorvanta.Game.Challenge;

/// <summary>
/// The rules of the challenge, and the only way to its state. Every call starts from the stored record; most also close, and pay,
/// an attempt that a closed game left running.
/// </summary>
public interface IMonthlyChallengeService
{
    /// <summary>The current month of the player's track. It is built for a challenge that is switched off, too.</summary>
    /// <param name="selectedDay">0 leaves the choice to the rules.</param>
    MonthlyChallengePanelModel GetPanelModel(int selectedDay);

    MonthlyChallengeStartResult StartAttempt(int day);

    /// <summary>A start that succeeds opens the play screen.</summary>
    MonthlyChallengeStartResult StartCalendarAttempt(int day, bool rewardedAdCompleted);

    MonthlyChallengeStartResult StartFailedEndingRetry(int day, bool rewardedAdCompleted);

    /// <summary>Stores the running attempt's stars, so that they outlive the game. They are paid when it ends.</summary>
    void RecordStars(int stars);

    /// <summary>Ends the running attempt and credits its new stars. The caller presents the coins.</summary>
    MonthlyChallengeFinalizeResult FinalizeActiveAttempt(bool success, string resultId);

    MonthlyChallengeRewardClaimResult ClaimReward(string milestoneId);

    /// <summary>Reached in this month, and waiting to be celebrated.</summary>
    IReadOnlyList<MonthlyChallengeRewardMilestoneConfig> GetPendingMilestones();

    /// <summary>Credits a waiting milestone. The caller presents the coins.</summary>
    bool ClaimPendingMilestone(string milestoneId);

    /// <summary>Whether any day was started since the track's day began. Changes nothing.</summary>
    bool HasPlayedToday();

    bool HasActiveAttempt();

    MonthlyChallengeAttemptContext? GetActiveAttempt();

    void ClearRuntimeAttempt();
}
