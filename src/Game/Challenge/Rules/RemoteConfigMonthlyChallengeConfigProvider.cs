namespace Quorvanta.Game.Challenge.Rules;

/// <summary>
/// The rules in force. A broken remote section never stops the challenge: the built-in rules stand in for what is broken.
/// </summary>
public sealed class RemoteConfigMonthlyChallengeConfigProvider
{
    private readonly HashSet<string> _loggedWarnings = [];

    /// <summary>
    /// The track of the player's language, switched on or not. A language whose own one is missing or broken keeps its built-in one.
    /// </summary>
    public static MonthlyChallengeTrackConfig ResolveTrack(MonthlyChallengeConfigModel config)
    {
        string language = LanguageHandler.CurrentLanguage is { Length: > 0 } current ? current : Prefs.Language;
        string? mapped = MappedIn(config);
        return FindTrack(config, mapped)
            ?? (mapped is null ? null : FindTrack(config, MappedIn(MonthlyChallengeConfigDefaults.Create())))
            ?? FindTrack(config, config.DefaultTrackId) ?? config.Tracks.Find(track => track.IsEnabled) ?? config.Tracks[0];

        string? MappedIn(MonthlyChallengeConfigModel rules) => rules.LanguageTrackMappings
            .Find(mapping => mapping.Language.Equals(language, StringComparison.OrdinalIgnoreCase))?.TrackId;
    }

    public static MonthlyChallengeTrackConfig? FindTrack(MonthlyChallengeConfigModel config, string? trackId) =>
        config.Tracks.Find(track => track.TrackId == trackId);

    /// <summary>The result has at least one track. It may be the remote configuration's own object: do not change it.</summary>
    public MonthlyChallengeConfigModel GetValidatedConfig()
    {
        MonthlyChallengeConfigModel remote = RemoteConfigController.Instance.MonthlyChallengeConfig;
        if (IsValid(remote))
            return remote;

        MonthlyChallengeConfigModel fallback = MonthlyChallengeConfigDefaults.Create();
        MonthlyChallengeConfigModel repaired = remote with
        {
            Tracks =
            [
                .. remote.Tracks.Select(SoundOrBuiltIn).OfType<MonthlyChallengeTrackConfig>(),
                .. fallback.Tracks.Where(track => FindTrack(remote, track.TrackId) is null),
            ],
        };
        return IsValid(repaired) ? repaired : fallback;

        MonthlyChallengeTrackConfig? SoundOrBuiltIn(MonthlyChallengeTrackConfig track) =>
            MonthlyChallengeConfigValidator.TryValidate(new() { Tracks = [track] }, out _) ? track : FindTrack(fallback, track.TrackId);
    }

    private bool IsValid(MonthlyChallengeConfigModel config)
    {
        bool isValid = MonthlyChallengeConfigValidator.TryValidate(config, out List<string> warnings);
        foreach (string warning in warnings.Where(_loggedWarnings.Add))
            MyDebug.LogWarning($"[MonthlyChallenge] {warning}");
        return isValid;
    }
}
