/*
 * Wraps the main game's scoring, null until a document sets it.
 */
namespace Quorvanta.Core.Configuration;

public sealed record MainGameConfigModel
{
    public ScoreModel? ScoreConfig { get; set; }
}
