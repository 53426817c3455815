using System.Globalization;

namespace Quorvanta.Engine.Typography;

/// <summary>A text under edit. The selection lies between anchor and caret; neither ever stands inside a letter.</summary>
internal readonly record struct TextEdit(string Value, int Caret, int Anchor)
{
    public int Start => Math.Min(Caret, Anchor);

    public int End => Math.Max(Caret, Anchor);

    public bool HasSelection => Caret != Anchor;

    /// <summary>Every place where the caret may stand.</summary>
    public int[] Stops => [.. StringInfo.ParseCombiningCharacters(Value), Value.Length];

    public TextEdit MoveTo(int index, bool selecting) => this with { Caret = index, Anchor = selecting ? Anchor : index };

    public int Next(bool forward, bool byWord)
    {
        (string value, int caret) = (Value, Caret);
        IEnumerable<int> stops = byWord ? Stops.Where(stop => stop == 0 || stop == value.Length || StartsWord(value, stop)) : Stops;
        return forward ? stops.FirstOrDefault(stop => stop > caret, caret) : stops.LastOrDefault(stop => stop < caret, caret);
    }

    public TextEdit SelectWord()
    {
        int end = Value.AsSpan(Caret).IndexOfAny(' ', '\n');
        return new(Value, end < 0 ? Value.Length : Caret + end, Value.AsSpan(0, Caret).LastIndexOfAny(' ', '\n') + 1);
    }

    /// <summary>Replaces the selection with as many whole letters as the limit leaves room for.</summary>
    public TextEdit Insert(string text, int maxLength)
    {
        int room = maxLength - (Value.Length - (End - Start));
        if (text.Length > room)
            text = text[..StringInfo.ParseCombiningCharacters(text).LastOrDefault(stop => stop <= room)];
        return new(Value[..Start] + text + Value[End..], Start + text.Length, Start + text.Length);
    }

    private static bool StartsWord(string value, int index) => char.IsWhiteSpace(value[index - 1]) && !char.IsWhiteSpace(value[index]);
}
