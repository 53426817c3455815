using System.Text.RegularExpressions;

namespace Quorvanta.Engine.Typography;

/// <summary>A text made ready for shaping: markup taken out, digits and numbers as they will be shown, directions resolved.</summary>
internal sealed partial record Paragraph(string Text, bool IsRightToLeft, byte[] Levels, IReadOnlyList<int> Icons)
{
    /// <summary>Stands in <see cref="Text"/> for each of the <see cref="Icons"/>.</summary>
    public const char IconPlace = '\uFFFC';

    public static Paragraph Prepare(
        string text, TextDirection direction, bool stageRightToLeft, bool isForeign, bool keepLatinDigits, Digits digits = Digits.Persian)
    {
        List<int> icons = [];
        List<Range> numbers = [];
        bool rightToLeft = direction == TextDirection.RightToLeft || (direction == TextDirection.Auto && stageRightToLeft && !isForeign);
        if (!isForeign)
        {
            text = TakeIcons(text, icons);
            if (rightToLeft)
                text = NumberGroups.Restore(text, numbers);
            if ((stageRightToLeft || rightToLeft) && !keepLatinDigits)
                text = string.Concat(text.Select(c => char.IsAsciiDigit(c) ? (char)(c - '0' + '۰') : c));
        }

        // "English!" on a Persian screen keeps its own direction; a Persian sentence that begins with a Latin name does too.
        if (direction == TextDirection.Auto && !(rightToLeft && Bidi.HasRightToLeftLetters(text)))
            rightToLeft = Bidi.StartsRightToLeft(text) ?? rightToLeft;
        byte[] levels = Bidi.Levels(text, rightToLeft, numbers);

        // Only now: Unicode orders signs differently around Arabic digits, and a number must read the same in both sets.
        if (digits == Digits.Arabic && !isForeign)
            text = string.Concat(text.Select(c => c is >= '۰' and <= '۹' ? (char)(c - '۰' + '٠') : c));
        return new Paragraph(text, rightToLeft, levels, icons);
    }

    private static string TakeIcons(string text, List<int> icons) => !text.Contains('<') ? text : IconTag().Replace(text, tag =>
    {
        icons.Add(int.Parse(tag.Groups[1].ValueSpan));
        return IconPlace.ToString();
    });

    [GeneratedRegex("<sprite index=([0-9]{1,4})>")]
    private static partial Regex IconTag();
}
