using System.Text.RegularExpressions;

namespace Quorvanta.Engine.Typography;

/// <summary>
/// The game's own right-to-left texts carry clock times with their groups reversed ("05:2").
/// This puts the groups back, and names the stretches that must then be shown left to right as one piece.
/// </summary>
internal static partial class NumberGroups
{
    /// <returns>A text of the same length.</returns>
    public static string Restore(string text, List<Range> numbers) => Number().Replace(text, match =>
    {
        Group groups = match.Groups["groups"];
        int end = match.Index + match.Length;
        bool touchesLatin = IsLatinLetter(text, match.Index - 1) || IsLatinLetter(text, end);
        if (touchesLatin && groups.Length == match.Length)
            return match.Value;

        string[] parts = groups.Value.Split(':');
        if (parts.Length > 1 || groups.Length < match.Length)
            numbers.Add(match.Index..end);
        if (touchesLatin || match.Groups["currency"].Success)
            return match.Value;

        Array.Reverse(parts);
        return text[match.Index..groups.Index] + string.Join(':', parts);
    });

    private static bool IsLatinLetter(string text, int index) =>
        index >= 0 && index < text.Length && text[index] < '\u0250' && char.IsLetter(text[index]);

    [GeneratedRegex(@"((?<![\p{L}\d])[+\-−])?(?<currency>[$€])?(?<groups>\d+([,،.:٬٫]\d+)*)(?<currency>[$€])?")]
    private static partial Regex Number();
}
