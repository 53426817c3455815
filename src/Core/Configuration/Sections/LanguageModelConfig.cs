/*
 * Describes one language entry, off until IsEnable is set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record LanguageModelConfig
{
    /// <summary>What the player reads.</summary>
    public string Name { get; set; } = "";

    /// <summary>
    /// Must be in LanguageHandler.SupportedLanguages and unique in its list, or IsHomeConfigValid
    /// refuses the section.
    /// </summary>
    public string Language { get; set; } = "";
    public bool IsEnable { get; set; }
}
