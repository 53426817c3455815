using System.Globalization;

namespace Quorvanta.Core.Localization;

/// <summary>One of the game's languages, with all that the code has to know of it.</summary>
internal sealed record Locale
{
    /// <summary>In the order of <see cref="LanguageHandler.LanguageType"/>.</summary>
    public static IReadOnlyList<Locale> All { get; } =
    [
        new()
        {
            Language = nameof(LanguageHandler.LanguageType.Persian),
            Code = "fa",
            IsRightToLeft = true,
            Separators = "،.",
            HasPersianCalendar = true,
            RetryMessage = new("کوروانتا", "بازی آماده نشد. دوباره تلاش کنید.", "تلاش مجدد"),
        },
        new()
        {
            Language = nameof(LanguageHandler.LanguageType.English),
            Code = "en",
            IsRightToLeft = false,
            Separators = ",.",
            HasPersianCalendar = false,
            RetryMessage = new("Quorvanta", "The game could not start. Please try again.", "Try again"),
        },
        new()
        {
            Language = nameof(LanguageHandler.LanguageType.Arabic),
            Code = "ar",
            IsRightToLeft = true,
            Separators = "،٫",
            Digits = Digits.Arabic,
            HasPersianCalendar = false,
            RetryMessage = new("Quorvanta", "تعذّر بدء اللعبة. حاول مرة أخرى.", "إعادة المحاولة"),
        },
        new()
        {
            Language = nameof(LanguageHandler.LanguageType.Turkish),
            Code = "tr",
            IsRightToLeft = false,
            Separators = ".,",
            HasPersianCalendar = false,
            RetryMessage = new("Quorvanta", "Oyun başlatılamadı. Lütfen tekrar deneyin.", "Tekrar dene"),
        },
    ];

    public static Locale Default => All[0];

    /// <summary>Stands in for what another language lacks.</summary>
    public static Locale English => All[1];

    public required string Language { get; init; }

    /// <summary>The text tables and analytics know the language by it.</summary>
    public required string Code { get; init; }

    public required bool IsRightToLeft { get; init; }

    /// <summary>Between thousands, and before decimals.</summary>
    public required string Separators { get; init; }

    /// <summary>Only seen in a right-to-left language.</summary>
    public Digits Digits { get; init; }

    /// <summary>For the daily challenge, which has the Gregorian calendar otherwise.</summary>
    public required bool HasPersianCalendar { get; init; }

    /// <summary>For a start that failed. It is written out here, because the text tables may be what failed to load.</summary>
    public required MessageModel RetryMessage { get; init; }

    public NumberFormatInfo Numbers => field ??= new()
    {
        NumberGroupSeparator = Separators[..1],
        NumberDecimalSeparator = Separators[1..],
    };

    public static Locale? Of(string language) => All.FirstOrDefault(locale => locale.Language == language);
}
