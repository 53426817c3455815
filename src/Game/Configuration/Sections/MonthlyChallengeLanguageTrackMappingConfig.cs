/*
 * Pairs a language with a track id, both empty when absent.
 */
namespace Quorvanta.Game.Configuration;

public sealed record MonthlyChallengeLanguageTrackMappingConfig
{
    public string Language { get; set; } = "";
    public string TrackId { get; set; } = "";
}
