namespace Quorvanta.Game.Challenge.Rules.Saving;

/// <summary>Stored as numbers. Only older versions wrote <see cref="Lost"/>.</summary>
public enum MonthlyChallengeStoredDayStatus { NotStarted, InProgress, Completed, Lost }
