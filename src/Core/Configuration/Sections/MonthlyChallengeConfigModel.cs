/*
 * Ties languages to challenge tracks through track ids, with DefaultTrackId naming one track
 * besides. Mappings and tracks start empty; MonthlyChallengeConfigDefaults.Create fills both.
 */
namespace Quorvanta.Core.Configuration;

public sealed record MonthlyChallengeConfigModel
{
    public bool IsEnabled { get; set; } = true;
    public string Version { get; set; } = "1";
    public string DefaultTrackId { get; set; } = "monthly_challenge_fa";
    public List<MonthlyChallengeLanguageTrackMappingConfig> LanguageTrackMappings { get; set; } = [];
    public List<MonthlyChallengeTrackConfig> Tracks { get; set; } = [];
    public List<string> FeatureFlags { get; set; } = [];
}
