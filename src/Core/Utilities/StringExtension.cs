/*
 * Small text helpers without shared state: cutting, joining and splitting lists, and lenient or
 * culture-free reading of values.
 */
using System.Globalization;

namespace Quorvanta.Core.Utilities;

public static class StringExtension
{
    /// <summary>
    /// With a tail of 4, "abcdef" gives "cdef", while "abc" comes back whole.
    /// </summary>
    public static string GetLast(this string text, int tailLength) => text.Length > tailLength ? text[^tailLength..] : text;

    /// <summary>The dots follow what is kept. A letter with its marks is one character.</summary>
    public static string TruncateLongStringWith3Dots(this string value, int maxChars)
    {
        var characters = new StringInfo(value);
        return characters.LengthInTextElements <= maxChars ? value : $"{characters.SubstringByTextElements(0, maxChars - 3)} ...";
    }

    /// <summary>
    /// An empty item leaves two separators side by side, which BuildListFromString drops when it
    /// reads the text back.
    /// </summary>
    public static string BuildStringFromCollection<T>(this IEnumerable<T> collection, char separator) => string.Join(separator, collection);

    /// <summary>
    /// Null or empty text gives an empty list, and "1,,2" gives 1 and 2. One piece that T cannot
    /// parse throws, and no list is returned.
    /// </summary>
    public static List<T> BuildListFromString<T>(this string? text, char separator)
        where T : IParsable<T>
    {
        string[] pieces = (text ?? "").Split(separator, StringSplitOptions.RemoveEmptyEntries);
        return [.. pieces.Select(piece => T.Parse(piece, CultureInfo.InvariantCulture))];
    }

    /// <summary>
    /// Accepts "true" in any letter case; null, "1" and other text count as false.
    /// </summary>
    public static bool ParseBoolFromString(this string? text) => bool.TryParse(text, out bool value) && value;

    /// <summary>Turns Persian and Arabic digits into ASCII ones.</summary>
    public static string PersianToEnglish(this string text) =>
        string.Concat(text.Select(c => c is (>= '۰' and <= '۹') or (>= '٠' and <= '٩') ? (char)('0' + char.GetNumericValue(c)) : c));
}
