/*
 * Switches the language and answers which one is in force. SetLanguage stores the name in Prefs,
 * ChangeLocale then looks up its Locale and sets the stage, and only after that are the
 * OnChangeLanguage handlers run and analytics told, so handlers already see the new texts and
 * direction. The chosen Locale, the handlers and the guard flag live in one State obtained through
 * App, while CurrentLanguage reads the stored name.
 */
namespace Quorvanta.Core.Localization;

/// <summary>Owns the game's language: its name, the texts' locale and the direction of the stage.</summary>
public static partial class LanguageHandler
{
    /// <summary>The names are stored: per-language keys, files and the configuration all use them.</summary>
    public enum LanguageType
    {
        /// <summary>
        /// Through nameof the member's name becomes Locale.Language, which Locale.Of matches by
        /// exact case. Persian comes first in Locale.All and so is Locale.Default.
        /// </summary>
        Persian,
        English,
        Arabic,
        Turkish,
    }

    public static event Action? OnChangeLanguage
    {
        add => Shared.Changed += value;
        remove => Shared.Changed -= value;
    }

    public static IReadOnlyList<string> SupportedLanguages { get; } = [.. Locale.All.Select(locale => locale.Language)];

    /// <summary>Empty until the splash has set a language.</summary>
    public static string CurrentLanguage => Prefs.CurrentLanguage;

    public static bool IsCurrentLanguageRtl => Shared.Selected is { IsRightToLeft: true };

    /// <summary>
    /// Before the first switch this yields Persian, whereas IsCurrentLanguageRtl is still false.
    /// </summary>
    internal static Locale TextLocale => Shared.Selected ?? Locale.Default;

    private static State Shared => App.Shared<State>();

    /// <summary>Switches at once, so that no frame shows two languages. A switch asked for during a switch is dropped.</summary>
    public static async Task SetLanguage(string newLanguage)
    {
        // One reference is held so that finally clears the flag on the object that was marked.
        State state = Shared;
        if (state.IsChanging)
            return;

        state.IsChanging = true;
        try
        {
            if (Prefs.VerboseLog)
                MyDebug.Info($">>>>>>>>  Change Language to {newLanguage}");
            Prefs.CurrentLanguage = newLanguage;
            Prefs.Language = newLanguage;
            ChangeLocale(newLanguage);
            // Handlers run inside the switch, so a SetLanguage called from one returns without
            // effect.
            state.Changed?.Invoke();
            SetPlayerLanguageOnAnalytic(trackSelection: true);
        }
        finally
        {
            state.IsChanging = false;
        }
    }

    public static bool IsRightToLeft(string language) => Locale.Of(language) is { IsRightToLeft: true };

    public static Digits DigitsOf(string language) => (Locale.Of(language) ?? Locale.Default).Digits;

    public static string GetPrefixForSaving() => "_";

    /// <summary>The suffix of every key and file that is kept per language.</summary>
    public static string GetCurrentLanguageNameForSaving() => GetPrefixForSaving() + CurrentLanguage;

    public static string GetAnalyticsLanguageCode()
    {
        // The stored Language serves while CurrentLanguage is blank. Either form matches in any
        // case: " EN " and "English" give "en", and no match gives "unknown".
        string name = (string.IsNullOrWhiteSpace(CurrentLanguage) ? Prefs.Language : CurrentLanguage).Trim();
        return Locale.All.FirstOrDefault(locale => Names(locale.Language) || Names(locale.Code))?.Code ?? "unknown";

        bool Names(string candidate) => name.Equals(candidate, StringComparison.OrdinalIgnoreCase);
    }

    public static ProgressionLevel GetAnalyticsMainLevel(int levelNumber) => ProgressionLevel.Main(GetAnalyticsLanguageCode(), levelNumber);

    public static string FormatAnalyticsLevelId(int levelNumber) => GetAnalyticsMainLevel(levelNumber).LevelId;

    public static void SetPlayerLanguageOnAnalytic(bool trackSelection)
    {
        ProductAnalytics.SetAppLanguage(GetAnalyticsLanguageCode());
        if (trackSelection)
            ProductAnalytics.TrackLanguageSelected(CurrentLanguage);
    }

    private static void ChangeLocale(string languageName)
    {
        // An unknown name leaves the previous locale, direction and digits in place.
        if (Locale.Of(languageName) is not { } locale)
        {
            MyDebug.LogWarning($"Language '{languageName}' not found!");
            return;
        }

        Shared.Selected = locale;
        App.Current.Stage.IsRightToLeft = locale.IsRightToLeft;
        App.Current.Stage.Digits = locale.Digits;
        MyDebug.Info($"Language changed to: {locale.Language}");
    }

    private sealed class State
    {
        public Action? Changed { get; set; }
        public Locale? Selected { get; set; }
        public bool IsChanging { get; set; }
    }
}
