/*
 * Works out which way each UTF-16 character of a paragraph runs, and how a line's items then stand
 * from left to right. Levels classifies the text once and passes that one array through
 * ResolveNumbers, ResolveBrackets and ResolveNeutrals, which change it in place. Each builds on
 * the kinds the step before has settled, so their order is fixed. VisualOrder needs nothing but
 * levels, and no state is kept between calls.
 */
using System.Globalization;
using System.Text;

namespace Quorvanta.Engine.Typography;

/// <summary>
/// Unicode's bidirectional algorithm (UAX #9, whose rule numbers the comments use) for Latin, Arabic and Hebrew script.
/// Explicit embeddings and isolates have no effect, so a player's name cannot turn its surroundings around.
/// </summary>
public static class Bidi
{
    private const string Opening = "([{";
    private const string Closing = ")]}";

    /// <summary>
    /// Comparisons rely on this order: up to AL stand the kinds that set a direction, up to R those
    /// that remain once AL has become R.
    /// </summary>
    private enum Kind { L, R, AL, EN, AN, ES, ET, CS, Mark, Neutral }

    /// <summary>True or false by the first letter, null for a text without letters.</summary>
    public static bool? StartsRightToLeft(string text) =>
        Classify(text).Where(kind => kind <= Kind.AL).Select(kind => (bool?)(kind != Kind.L)).FirstOrDefault();

    public static bool HasRightToLeftLetters(string text) => Array.Exists(Classify(text), kind => kind is Kind.R or Kind.AL);

    /// <summary>The level of each character of one paragraph: odd ones run right to left.</summary>
    /// <param name="numbers">Stretches that stay together as one number, whatever they hold.</param>
    public static byte[] Levels(string text, bool rightToLeft, IEnumerable<Range> numbers)
    {
        Kind paragraph = rightToLeft ? Kind.R : Kind.L;
        Kind[] kinds = Classify(text);
        // Filled in before any rule runs, so that a colon or sign inside cannot split the stretch.
        // Each range must lie within the text.
        foreach (Range number in numbers)
            kinds.AsSpan(number).Fill(Kind.AN);

        ResolveNumbers(kinds, paragraph);
        ResolveBrackets(text, kinds, paragraph);
        ResolveNeutrals(kinds, paragraph);
        // Only L, R, EN and AN are left here. A Hebrew letter, a space and "abc" give 1, 1, 2, 2,
        // 2 in a right-to-left paragraph.
        return Array.ConvertAll(kinds, kind => (byte)(kind switch { Kind.R => 1, Kind.L when !rightToLeft => 0, _ => 2 }));
    }

    /// <summary>The indices of one line's items, from left to right (L2).</summary>
    public static int[] VisualOrder(ReadOnlySpan<byte> levels)
    {
        int[] order = [.. Enumerable.Range(0, levels.Length)];
        // Level 2 goes first, so that the wider reversal turns its stretches back again: levels 1,
        // 2, 2, 1 give the order 0, 2, 1, 3 and then 3, 1, 2, 0.
        for (int level = 2; level > 0; level--)
        {
            for (int start = 0, end; start < order.Length; start = end + 1)
            {
                for (end = start; end < order.Length && levels[order[end]] >= level;)
                    end++;
                order.AsSpan(start..end).Reverse();
            }
        }
        return order;
    }

    private static void ResolveNumbers(Kind[] kinds, Kind paragraph)
    {
        Kind letter = paragraph;
        for (int i = 0; i < kinds.Length; i++) // W1, W2
        {
            // Comes before the letter test, so a mark takes the kind its predecessor has just been
            // given, and several marks in a row all get the same.
            if (kinds[i] == Kind.Mark)
                kinds[i] = i > 0 ? kinds[i - 1] : paragraph;
            if (kinds[i] <= Kind.AL)
                letter = kinds[i];
            else if (kinds[i] == Kind.EN && letter == Kind.AL)
                kinds[i] = Kind.AN;
        }
        for (int i = 1; i < kinds.Length - 1; i++) // W4
        {
            // "1.5" becomes one number, but "1..5" stays two. ES joins only EN, so "1-2" after an
            // Arabic letter, where the digits are already AN, is not joined.
            if ((kinds[i - 1], kinds[i], kinds[i + 1]) is (Kind.EN, Kind.ES or Kind.CS, Kind.EN) or (Kind.AN, Kind.CS, Kind.AN))
                kinds[i] = kinds[i - 1];
        }
        // Has to see EN before the next loop turns some of it into L. The sign in "50%" joins the
        // number, but after an Arabic letter the digits are AN and it becomes neutral.
        ReplaceRuns(kinds, Kind.ET, paragraph, (before, after) => before == Kind.EN || after == Kind.EN ? Kind.EN : Kind.Neutral); // W5

        letter = paragraph;
        for (int i = 0; i < kinds.Length; i++) // W3, W6, W7
        {
            // AL may merge into R only now, because the first loop needs the difference to turn EN
            // into AN.
            kinds[i] = kinds[i] switch
            {
                Kind.AL => Kind.R,
                Kind.ES or Kind.CS => Kind.Neutral,
                Kind.EN when letter == Kind.L => Kind.L,
                Kind other => other,
            };
            if (kinds[i] <= Kind.R)
                letter = kinds[i];
        }
    }

    private static void ResolveBrackets(string text, Kind[] kinds, Kind paragraph) // N0
    {
        List<int> open = [];
        // Sorted by the opening index, so an outer pair is settled first and its new kind counts
        // as context for the pairs inside it.
        SortedList<int, int> pairs = [];
        for (int i = 0; i < text.Length; i++)
        {
            if (Opening.Contains(text[i]))
                open.Add(i);
            else if (Closing.IndexOf(text[i]) is >= 0 and int shape
                && open.FindLastIndex(at => text[at] == Opening[shape]) is >= 0 and int depth)
            {
                // Openings after the matching one are dropped unpaired: in "(a[b)" the square
                // bracket stays neutral.
                pairs.Add(open[depth], i);
                open.RemoveRange(depth, open.Count - depth);
            }
        }
        foreach ((int first, int last) in pairs)
        {
            Kind[] inside = [.. Sides(kinds[first..last])];
            // A pair around neither letters nor numbers is left to ResolveNeutrals. In "abc (def)"
            // set right to left, only L is inside and L comes before, so both brackets become L.
            if (inside.Length > 0)
                kinds[first] = kinds[last] = inside.Contains(paragraph) ? paragraph : Sides(kinds[..first]).LastOrDefault(paragraph);
        }

        static IEnumerable<Kind> Sides(Kind[] stretch) => stretch.Where(kind => kind != Kind.Neutral).Select(Side);
    }

    private static void ResolveNeutrals(Kind[] kinds, Kind paragraph) => // N1, N2
        ReplaceRuns(kinds, Kind.Neutral, paragraph, (before, after) => Side(before) == Side(after) ? Side(before) : paragraph);

    /// <summary>
    /// Numbers count as R when brackets and neutrals look for a direction.
    /// </summary>
    private static Kind Side(Kind kind) => kind == Kind.L ? Kind.L : Kind.R;

    /// <summary>
    /// The item at end is of another kind, so the next search may start after it. The function is
    /// also called for empty runs, where its answer fills nothing.
    /// </summary>
    private static void ReplaceRuns(Kind[] kinds, Kind kind, Kind edge, Func<Kind, Kind, Kind> byNeighbours)
    {
        for (int start = 0, end; start < kinds.Length; start = end + 1)
        {
            for (end = start; end < kinds.Length && kinds[end] == kind;)
                end++;
            kinds.AsSpan(start..end).Fill(byNeighbours(start > 0 ? kinds[start - 1] : edge, end < kinds.Length ? kinds[end] : edge));
        }
    }

    private static Kind[] Classify(string text)
    {
        var kinds = new Kind[text.Length];
        int at = 0;
        // Both halves of a surrogate pair get one kind. A lone half is read as a replacement rune
        // of length 1, so the indices stay in step with the text.
        foreach (Rune rune in text.EnumerateRunes())
        {
            kinds.AsSpan(at, rune.Utf16SequenceLength).Fill(KindOf(rune));
            at += rune.Utf16SequenceLength;
        }
        return kinds;
    }

    /// <summary>
    /// The first match wins: digits, signs and marks of the Arabic block must be caught before its
    /// range makes them AL, and the direction marks before their Format category makes them Mark.
    /// </summary>
    private static Kind KindOf(Rune rune) => (rune.Value, Rune.GetUnicodeCategory(rune)) switch
    {
        (0x200E, _) => Kind.L,
        (0x200F, _) => Kind.R,
        (0x061C, _) => Kind.AL,
        ((>= '0' and <= '9') or (>= '۰' and <= '۹'), _) => Kind.EN,
        ((>= '٠' and <= '٩') or '٫' or '٬', _) => Kind.AN,
        ('+' or '-' or '−', _) => Kind.ES,
        ('#' or '%' or '٪' or '°' or '‰' or '±', _) or (not '﷼', UnicodeCategory.CurrencySymbol) => Kind.ET,
        (',' or '.' or '/' or ':' or '،' or '\u00A0' or '\u202F', _) => Kind.CS,
        // Joiners take the side of the letter before them, like marks.
        (_, UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format) => Kind.Mark,
        ((>= 0x0590 and <= 0x05FF) or (>= 0xFB1D and <= 0xFB4F), _) => Kind.R,
        _ when IsArabicScript(rune.Value) => Kind.AL,
        _ => Rune.IsLetterOrDigit(rune) ? Kind.L : Kind.Neutral,
    };

    /// <summary>
    /// Covers digits and punctuation of these blocks too, so whoever wants letters must test for
    /// them as well.
    /// </summary>
    public static bool IsArabicScript(int codePoint) =>
        codePoint is (>= 0x0600 and <= 0x08FF) or (>= 0xFB50 and <= 0xFDFF) or (>= 0xFE70 and <= 0xFEFE);
}
