namespace Quorvanta.Game.Challenge.Rules.Saving;

/// <summary>Stored as numbers.</summary>
public enum MonthlyChallengeAttemptResultStatus { None, Success, Failed, RecoveredAsFailed }
