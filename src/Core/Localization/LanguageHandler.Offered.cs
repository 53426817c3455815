namespace Quorvanta.Core.Localization;

// The configuration's list of languages. The offered ones are those of its entries that are enabled.
public static partial class LanguageHandler
{
    private static LanguagesConfig Configured => RemoteConfigController.Instance.HomeConfig?.Languages ?? new LanguagesConfig();

    /// <summary>Switches to the language at an index of the offered ones, and has the configuration fetched anew for it.</summary>
    public static async Task SetLanguage(int newLanguageIndex)
    {
        LanguageModelConfig? offered = GetLanguageModels().Where(entry => entry.IsEnable).ElementAtOrDefault(newLanguageIndex);
        await SetLanguage(offered?.Language ?? SupportedLanguages[newLanguageIndex]);
        Prefs.CustomRemoteConfigVersion = 0;
    }

    /// <summary>The whole list, offered or not. Empty until a configuration has been applied.</summary>
    public static List<LanguageModelConfig> GetLanguageModels() => Configured.LanguageList;

    /// <summary>What the player reads for each offered language.</summary>
    public static List<string> GetAvailableLanguageNames() => Configured.GetAvailableLanguageNames();

    public static LanguageModelConfig? GetLanguageModelByLanguage(string language) =>
        GetLanguageModels().Find(entry => entry.Language == language);

    /// <summary>The place in the whole list, or -1.</summary>
    public static int GetIndexByLanguage(string language) => GetLanguageModels().FindIndex(entry => entry.Language == language);

    /// <summary>The place in the whole list, or 0.</summary>
    public static int GetIndexByCurrentLanguage() => Math.Max(0, GetIndexByLanguage(CurrentLanguage));

    public static string GetLanguageByIndex(int index) => GetLanguageModels()[index].Language;

    /// <summary>The place among the offered languages, or -1.</summary>
    public static int GetIndexOfAvailableNamesByLanguage(string language) =>
        GetLanguageModelByLanguage(language) is { } entry ? GetAvailableLanguageNames().IndexOf(entry.Name) : -1;

    /// <summary>The languages that a player may have data in, also those no longer offered.</summary>
    public static List<string> GetLanguages()
    {
        List<string> configured = [.. GetLanguageModels().Select(entry => entry.Language).Distinct()];
        return configured.Count > 0 && configured.All(SupportedLanguages.Contains) ? configured : [.. SupportedLanguages];
    }
}
