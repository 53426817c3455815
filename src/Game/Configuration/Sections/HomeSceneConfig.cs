/*
 * Wraps the language settings, which fall back to a default object, not null.
 */
namespace Quorvanta.Game.Configuration;

public sealed record HomeSceneConfig
{
    public LanguagesConfig Languages { get; set; } = new();
}
