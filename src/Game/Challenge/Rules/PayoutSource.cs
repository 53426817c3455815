namespace Quorvanta.Game.Challenge.Rules;

/// <summary>The occasion of a payment. The wallet and analytics are told its name.</summary>
public enum PayoutSource
{
    /// <summary>A milestone claimed by hand. The coins fly at once.</summary>
    MonthlyChallenge,

    /// <summary>The stars of a play that has just ended. Its screen presents the coins.</summary>
    MonthlyChallengeCompletion,

    /// <summary>A celebrated milestone. Its popup presents the coins.</summary>
    MonthlyChallengeClaim,

    /// <summary>What was left unpaid by a closed game or a past month. The coins are added without an animation.</summary>
    MonthlyChallengeAuto,
}
