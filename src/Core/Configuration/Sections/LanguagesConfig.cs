/*
 * Keeps the language entries and gives out the names of the enabled ones.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The languages on offer.</summary>
public sealed record LanguagesConfig
{
    public List<LanguageModelConfig> LanguageList { get; set; } = [];
    public bool IsButtonEnable { get; set; }

    /// <summary>
    /// Names come in list order. A null entry would throw here; IsHomeConfigValid refuses lists
    /// that hold one.
    /// </summary>
    public List<string> GetAvailableLanguageNames() => [.. LanguageList.Where(entry => entry.IsEnable).Select(entry => entry.Name)];
}
