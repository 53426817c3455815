using System.Globalization;

namespace Quorvanta.Core.Localization;

public static partial class LocalizationUtils
{
    private static NumberFormatInfo Numbers => LanguageHandler.TextLocale.Numbers;

    /// <summary>Groups thousands, as the language does.</summary>
    public static string AddDividerToNumber(long number) => Group(number, Numbers);

    public static string AddDividerToNumber(double number) => Group(number, Numbers);

    /// <summary>What is not a number counts as 0.</summary>
    public static string AddDividerToNumber(string number) =>
        Group(decimal.TryParse(number, CultureInfo.InvariantCulture, out decimal value) ? value : 0, Numbers);

    /// <summary>"+1,250".</summary>
    public static string FormatGain(long number) => "+" + AddDividerToNumber(number);

    /// <summary>What players call the level at an index. It is a name and no amount, so it has no separators in any language.</summary>
    public static string LevelName(int index) => (index + 1L).ToString(CultureInfo.InvariantCulture);

    /// <summary>Shortens a whole number with K, M or B; any other text stays as it is.</summary>
    public static string AddNumberUnit(string input, bool truncate, string kFormat, string mFormat, string bFormat)
    {
        if (!long.TryParse(input, CultureInfo.InvariantCulture, out long value))
            return input;

        string compact = value switch
        {
            >= 1_000_000_000 => In(1_000_000_000, bFormat) + "B",
            >= 1_000_000 => In(1_000_000, mFormat) + "M",
            >= 1_000 => In(1_000, kFormat) + "K",
            _ => value.ToString(CultureInfo.InvariantCulture),
        };
        return LanguageHandler.IsCurrentLanguageRtl ? ToPersianDigits(compact) : compact;

        string In(long unit, string format) => truncate
            ? (value / unit).ToString(CultureInfo.InvariantCulture)
            : ((double)value / unit).ToString(format, Numbers);
    }

    /// <summary>Empty for a currency that the game cannot name.</summary>
    public static string FormatPriceWithCurrency(double price, string? currencyCode) => currencyCode switch
    {
        "USD" => "$" + price.ToString("#,##0.00", Numbers),
        "EUR" => "€" + price.ToString("#,##0.00", Numbers),
        _ => GetCurrency(currencyCode, AddDividerToNumber(price)),
    };

    public static string GetCurrency(string? currencyCode, string price) => currencyCode switch
    {
        "IRT" => GetLocalizedStringWithParameters(LocalizeStringKey.Common.TomanDisplay, price),
        "USD" => GetLocalizedStringWithParameters(LocalizeStringKey.Common.DollarDisplay, price),
        "EUR" => GetLocalizedStringWithParameters(LocalizeStringKey.Common.EuroDisplay, price),
        _ => "",
    };

    /// <summary>Shows a price. Tomans run as the language does; other currencies run left to right in every language.</summary>
    public static void SetPriceText(Text text, string value, string? currencyCode, bool isPaid)
    {
        text.Direction = isPaid && currencyCode != "IRT" ? TextDirection.LeftToRight : TextDirection.Auto;
        text.Value = isPaid && currencyCode == "USD" && value.StartsWith('$') ? value[1..] + " $" : value;
    }

    private static string Group(IFormattable number, NumberFormatInfo separators) => number.ToString("#,##0.##", separators);

    private static string ToPersianDigits(string text) =>
        string.Concat(text.Select(character => char.IsAsciiDigit(character) ? (char)('۰' + character - '0') : character));
}
