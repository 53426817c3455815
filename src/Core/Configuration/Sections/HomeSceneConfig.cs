/*
 * Wraps the languages; the default empty list fails RemoteConfigRules.IsHomeConfigValid, which
 * wants one enabled.
 */
namespace Quorvanta.Core.Configuration;

public sealed record HomeSceneConfig
{
    public LanguagesConfig Languages { get; set; } = new();
}
