namespace Quorvanta.Core.PlayerData;

/// <summary>Progress found on the server, which the player may take over.</summary>
public sealed record LevelToRetrieveModel
{
    /// <summary>One level for each language, in the order of <see cref="Localization.LanguageHandler.SupportedLanguages"/>.</summary>
    public IReadOnlyList<int> Levels { get; init; } = [];

    public int TotalScore { get; init; }

    public bool ForceSync { get; init; }

    public int Coins { get; init; }

    public ProgressRecoveryMode RecoveryMode { get; init; }

    /// <summary>Carries out the player's yes, then tells its argument whether that worked.</summary>
    public Action<Action<bool>>? ConfirmRequested { get; init; }

    public Action<Action<bool>>? RejectRequested { get; init; }
}
