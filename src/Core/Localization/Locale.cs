using System.Globalization;

namespace Quorvanta.Core.Localization;

/// <summary>One of the game's languages, with the code that the text tables and analytics know it by.</summary>
/// <param name="Separators">Between thousands, and before decimals.</param>
internal sealed record Locale(string Language, string Code, bool IsRightToLeft, string Separators, Digits Digits = Digits.Persian)
{
    /// <summary>In the order of <see cref="LanguageHandler.LanguageType"/>.</summary>
    public static IReadOnlyList<Locale> All { get; } =
    [
        new(nameof(LanguageHandler.LanguageType.Persian), "fa", IsRightToLeft: true, "،."),
        new(nameof(LanguageHandler.LanguageType.English), "en", IsRightToLeft: false, ",."),
        new(nameof(LanguageHandler.LanguageType.Arabic), "ar", IsRightToLeft: true, "،٫", Digits.Arabic),
        new(nameof(LanguageHandler.LanguageType.Turkish), "tr", IsRightToLeft: false, ".,"),
    ];

    public static Locale Default => All[0];

    public NumberFormatInfo Numbers { get; } = new()
    {
        NumberGroupSeparator = Separators[..1],
        NumberDecimalSeparator = Separators[1..],
    };

    public static Locale? Of(string language) => All.FirstOrDefault(locale => locale.Language == language);
}
