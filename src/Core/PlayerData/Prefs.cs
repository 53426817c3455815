using Quorvanta.Engine.Storage;
using R3;

namespace Quorvanta.Core.PlayerData;

/// <summary>
/// Every stored value of the player, by name. Only the accessor knows its key, its half of the store and its default.
/// What one frame writes is stored together at that frame's end.
/// </summary>
public static partial class Prefs
{
    /// <summary>Whose values the per-language accessors mean. Empty until the language handler sets it.</summary>
    public static string CurrentLanguage
    {
        get => Shared.CurrentLanguage;
        set => Shared.CurrentLanguage = value;
    }

    private static Preferences Plain => App.Current.Store.Plain;

    private static EncryptedPreferences Encrypted => App.Current.Store.Encrypted;

    private static IReadOnlyList<string> Languages => LanguageHandler.SupportedLanguages;

    private static State Shared => App.Shared<State>();

    private static string PerLanguage(string name) => $"{name}_{CurrentLanguage}";

    /// <summary>The per-language key, once the value that older versions kept for all languages has moved there.</summary>
    private static string Moved(string name)
    {
        string key = PerLanguage(name);

        // Without a language the value would land under a key that nobody reads again.
        if (CurrentLanguage.Length > 0)
            Encrypted.Move(name, key);
        return key;
    }

    private static string Moved(OwnKey key)
    {
        Moved(key.Name.TrimEnd('_'));
        return key;
    }

    private sealed class State
    {
        public string CurrentLanguage { get; set; } = "";

        public string Drawer { get => field ??= DrawerOf(ProgressOwner); set; }

        public Subject<string> AvatarChanged { get; } = new();

        public ReactiveProperty<int> WeeklyChallengeReward => field ??= new(Encrypted.GetInt(WeeklyChallengeRewardKey));
    }
}
