using System.Text;

namespace Quorvanta.Core.Tracking;

/// <summary>Turns any text into a short, predictable value for a report.</summary>
public static class AnalyticsText
{
    public const string Unknown = "unknown";
    public const int NameLength = 80;
    public const int IdLength = 128;

    /// <summary>"Main Menu!" becomes "main_menu_".</summary>
    public static string NormalizeToken(string? value, string fallback = Unknown, int maxLength = NameLength) =>
        NormalizeIdentifier(value?.ToLowerInvariant(), fallback, maxLength);

    /// <summary>As a token, but in its own case.</summary>
    public static string NormalizeIdentifier(string? value, string fallback = Unknown, int maxLength = IdLength) =>
        Normalize(value, fallback, maxLength, static c => char.IsLetterOrDigit(c) || c is '-' or '.' or ':' or '_');

    internal static string Cut(string text, int maxLength) => text.Length > maxLength ? text[..maxLength] : text;

    /// <summary>A run of characters that are not kept becomes one underscore, except at the start.</summary>
    internal static string Normalize(string? value, string fallback, int maxLength, Func<char, bool> isKept)
    {
        var text = new StringBuilder();
        foreach (char c in value.AsSpan().Trim())
        {
            if (text.Length >= maxLength)
                break;

            if (isKept(c))
                text.Append(c);
            else if (text.Length > 0 && text[^1] != '_')
                text.Append('_');
        }

        return text.Length > 0 ? text.ToString() : fallback;
    }
}
