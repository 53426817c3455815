/*
 * Links one language to a track by that track's TrackId.
 */
namespace Quorvanta.Core.Configuration;

public sealed record MonthlyChallengeLanguageTrackMappingConfig
{
    public string Language { get; set; } = "";
    public string TrackId { get; set; } = "";
}
