/*
 * Wraps the score settings, which stay null when the section omits them.
 */
namespace Quorvanta.Game.Configuration;

public sealed record MainGameConfigModel
{
    public ScoreModel? ScoreConfig { get; set; }
}
