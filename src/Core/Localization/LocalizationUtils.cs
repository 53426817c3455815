using System.Globalization;
using SkiaSharp;

namespace Quorvanta.Core.Localization;

/// <summary>Texts, pictures, numbers and prices in the current language. Lasting labels use <c>Text.Localize</c>.</summary>
public static partial class LocalizationUtils
{
    /// <summary>An entry that is missing is shown as its key.</summary>
    public static string GetLocalizedString(LocalizeKey key)
    {
        if (Find(key) is { } text)
            return text;

        MyDebug.LogWarning($"[Localization] Missing key '{key.Key}' in table '{key.Table}'");
        return key.Key;
    }

    /// <summary>Null for an entry that is missing.</summary>
    public static string? FindLocalizedString(LocalizeKey key) => Find(key);

    /// <summary>Numbers among the parameters are grouped.</summary>
    public static string GetLocalizedStringWithParameters(LocalizeKey key, params object?[] parameters) =>
        Find(key) is { } template ? Fill(template, LanguageHandler.TextLocale, parameters) : GetLocalizedString(key);

    /// <summary>For the few texts that are not in the player's language. An unknown language is answered in the current one.</summary>
    public static string GetStringInLanguage(string language, LocalizeKey key, params object?[] parameters) =>
        Locale.Of(language) is { } locale && App.Shared<TextTables>().Find(key, locale) is { } template
            ? Fill(template, locale, parameters)
            : GetLocalizedStringWithParameters(key, parameters);

    /// <summary>For a start that failed: it needs neither the text tables nor the store.</summary>
    public static MessageModel GetRetryMessage(string language) => (Locale.Of(language) ?? Locale.English).RetryMessage;

    /// <summary>A picture of an asset table. It stays loaded for the rest of the run: do not dispose it.</summary>
    public static SKImage? GetLocalizedSprite(LocalizeKey key) => FindPicture(key, "Sprite");

    /// <summary>Decodes a picture off the main thread, so that <see cref="GetLocalizedSprite"/> finds it ready.</summary>
    public static Task PreloadSprite(LocalizeKey key) =>
        Find(key) is { } name && App.Current.Assets.Has(name) ? App.Current.Assets.PreloadPictureAsync(name) : Task.CompletedTask;

    /// <summary>What an asset table offers as a popup's cover: a template that builds it into the object it is given.</summary>
    public static Action<SceneObject>? GetLocalizedObject(LocalizeKey key) =>
        FindPicture(key, "Object") is { } picture ? cover => cover.Add(new Image { Picture = picture }) : null;

    private static string Fill(string template, Locale locale, object?[] parameters)
    {
        object?[] written = Array.ConvertAll(
            parameters, parameter => parameter is int or long or double ? Group((IFormattable)parameter, locale.Numbers) : parameter);
        return string.Format(CultureInfo.InvariantCulture, template, written);
    }

    private static string? Find(LocalizeKey key) => App.Shared<TextTables>().Find(key, LanguageHandler.TextLocale);

    private static SKImage? FindPicture(LocalizeKey key, string kind)
    {
        if (Find(key) is { } name && App.Current.Assets.Has(name))
            return App.Current.Assets.Picture(name);

        MyDebug.LogWarning($"[Localization] {kind} with key '{key.Key}' not found.");
        return null;
    }
}
