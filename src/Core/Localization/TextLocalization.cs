namespace Quorvanta.Core.Localization;

/// <summary>Binds a text to the language. A later call replaces the earlier one.</summary>
public static class TextLocalization
{
    extension(Text text)
    {
        /// <param name="reference">"TABLE/KEY".</param>
        public Text Localize(string reference, params object?[] arguments) => text.Localize(LocalizeKey.Parse(reference), arguments);

        public Text Localize(LocalizeKey key, params object?[] arguments) => text.Localize(() => arguments.Length == 0
            ? LocalizationUtils.GetLocalizedString(key)
            : LocalizationUtils.GetLocalizedStringWithParameters(key, arguments));

        /// <summary>For a text that the configuration chooses: it may be newer than this game, and name one that is not here.</summary>
        /// <param name="general">Shown in place of a missing text.</param>
        public Text LocalizeConfigured(string? reference, LocalizeKey general) => text.Localize(() =>
            LocalizationUtils.FindLocalizedString(reference ?? "") ?? LocalizationUtils.GetLocalizedString(general));

        /// <summary>For a text whose parts depend on the language too, such as a grouped number.</summary>
        public Text Localize(Func<string> compose)
        {
            (text.Object.Find<LocalizedText>() ?? text.Object.Add(new LocalizedText(text))).Bind(compose);
            return text;
        }
    }
}
