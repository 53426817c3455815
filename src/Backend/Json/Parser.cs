/*
 * Turns JSON text into plain values by recursive descent over a single shared position. Parse
 * reads one value and then insists that only whitespace is left. ParseValue picks a reader by the
 * first character, and the object and array readers call it again for their members with a greater
 * depth. Each reader starts on its own first character and leaves the position just after its
 * last. The position is never rewound, so an instance serves for one Parse call.
 */
using System.Globalization;
using System.Text;

namespace Quorvanta.Backend.Json;

/// <summary>Reads one text. Every error names the position reached, so when the position moves is part of the contract.</summary>
internal sealed class Parser(string source)
{
    /// <summary>
    /// Index of the next unread character; it equals the length once the text is used up.
    /// </summary>
    private int _index;

    private bool IsAtEnd => _index == source.Length;

    // Digits of every script: they count as part of the number, which is then refused as a whole.
    private bool IsAtDigit => !IsAtEnd && char.IsDigit(source[_index]);

    public object? Parse()
    {
        object? value = ParseValue(depth: 0);
        SkipWhitespace();
        return IsAtEnd ? value : throw Error("Unexpected trailing JSON content");
    }

    /// <summary>
    /// The root has depth 0 and each enclosing array or object adds one, so a value inside 64 of
    /// them is read and one inside 65 is refused. The check comes before any descent, which bounds
    /// the recursion on hostile nesting.
    /// </summary>
    private object? ParseValue(int depth)
    {
        if (depth > NorvekJson.MaximumDepth)
            throw Error(NorvekJson.TooDeep);

        SkipWhitespace();
        if (IsAtEnd)
            throw Error("Unexpected end of JSON");

        // Whatever starts no other form goes to ParseNumber, so a stray letter is reported as a
        // missing digit.
        return source[_index] switch
        {
            '"' => ParseString(),
            '[' => ParseArray(depth + 1),
            '{' => ParseObject(depth + 1),
            't' => ExpectLiteral("true", true),
            'f' => ExpectLiteral("false", false),
            'n' => ExpectLiteral("null", null),
            _ => ParseNumber(),
        };
    }

    /// <summary>
    /// The position moves only on a match, so the error names the start of the literal. In "truex"
    /// the literal is read, and the "x" is left for the caller to refuse.
    /// </summary>
    private object? ExpectLiteral(string literal, object? value)
    {
        if (!source.AsSpan(_index).StartsWith(literal))
            throw Error("Invalid JSON literal");
        _index += literal.Length;
        return value;
    }

    private JsonMap ParseObject(int memberDepth)
    {
        JsonMap map = [];
        Expect('{');
        SkipWhitespace();
        if (TryConsume('}'))
            return map;

        while (true)
        {
            SkipWhitespace();
            if (IsAtEnd || source[_index] != '"')
                throw Error("JSON object key must be a string");
            string key = ParseString();
            if (map.ContainsKey(key))
                throw Error("JSON object contains a duplicate key");

            SkipWhitespace();
            Expect(':');
            map.Add(key, ParseValue(memberDepth));
            SkipWhitespace();
            if (TryConsume('}'))
                return map;
            // After a comma the loop demands another key, which is why {"a":1,} fails.
            Expect(',');
        }
    }

    private List<object?> ParseArray(int memberDepth)
    {
        List<object?> list = [];
        Expect('[');
        SkipWhitespace();
        if (TryConsume(']'))
            return list;

        while (true)
        {
            // A value must follow each comma: in [1,] the bracket reaches ParseNumber and is
            // refused there.
            list.Add(ParseValue(memberDepth));
            SkipWhitespace();
            if (TryConsume(']'))
                return list;
            Expect(',');
        }
    }

    private string ParseString()
    {
        Expect('"');
        var text = new StringBuilder();
        while (!IsAtEnd)
        {
            // The position moves before the character is judged, so an error about a control
            // character names the place just after it.
            char unit = source[_index++];
            if (unit == '"')
                return text.ToString();
            if (unit < ' ')
                throw Error("Unescaped control character in JSON string");
            text.Append(unit == '\\' ? ParseEscape() : unit);
        }

        throw Error("Unterminated JSON string");
    }

    private char ParseEscape()
    {
        if (IsAtEnd)
            throw Error("Incomplete JSON escape");

        char letter = source[_index++];
        return letter switch
        {
            '"' or '\\' or '/' => letter,
            'b' => '\b',
            'f' => '\f',
            'n' => '\n',
            'r' => '\r',
            't' => '\t',
            'u' => ParseUnicodeEscape(),
            _ => throw Error("Invalid JSON escape"),
        };
    }

    /// <summary>
    /// Yields one UTF-16 unit. A character outside the basic plane takes two escapes in a row,
    /// whose halves meet in the caller's text; pairing is not checked.
    /// </summary>
    private char ParseUnicodeEscape()
    {
        const int Digits = 4;
        // Checked before reading, so the loop cannot run past the end and a short escape is
        // reported right after its "u".
        if (source.Length - _index < Digits)
            throw Error("Incomplete Unicode escape");

        for (int i = 0; i < Digits; i++)
        {
            if (!char.IsAsciiHexDigit(source[_index++]))
                throw Error("Invalid Unicode escape");
        }

        // Goes back over the four digits just read: "0041" gives 0x41, the letter A.
        return (char)ushort.Parse(source.AsSpan(_index - Digits, Digits), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
    }

    private object ParseNumber()
    {
        int start = _index;
        TryConsume('-');
        // A zero must stand alone before the fraction or exponent: "0.5" passes, "05" does not.
        if (!TryConsume('0'))
            ConsumeDigits();
        else if (IsAtDigit)
            throw Error("JSON number has a leading zero");

        if (TryConsume('.'))
            ConsumeDigits();
        if (TryConsume('e') || TryConsume('E'))
        {
            _ = TryConsume('+') || TryConsume('-');
            ConsumeDigits();
        }

        ReadOnlySpan<char> text = source.AsSpan(start.._index);
        // Tried first to keep whole numbers exact. "1.0" and "1e2" are refused here and become
        // doubles, as does 9223372036854775808, one more than a long holds.
        if (long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long integer))
            return integer;
        // An exponent too large, as in 1e400, parses to infinity, hence the finiteness check.
        if (double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out double real) && double.IsFinite(real))
            return real;
        throw Error("Invalid JSON number");
    }

    private void ConsumeDigits()
    {
        if (!IsAtDigit)
            throw Error("JSON number requires a digit");
        while (IsAtDigit)
            _index++;
    }

    private void SkipWhitespace()
    {
        while (!IsAtEnd && source[_index] is ' ' or '\t' or '\n' or '\r')
            _index++;
    }

    private void Expect(char unit)
    {
        if (!TryConsume(unit))
            throw Error($"Expected '{unit}'");
    }

    /// <summary>
    /// The end of the text counts as a mismatch, and a mismatch leaves the position alone, so
    /// callers can probe for optional characters.
    /// </summary>
    private bool TryConsume(char unit)
    {
        if (IsAtEnd || source[_index] != unit)
            return false;
        _index++;
        return true;
    }

    /// <summary>
    /// Only builds the exception; callers throw it, which lets it stand inside expressions.
    /// </summary>
    private FormatException Error(string message) => new(Invariant($"{message} at character {_index}"));
}
