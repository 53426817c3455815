using SkiaSharp;

namespace Quorvanta.Game.Developer;

/// <summary>The log as a list that follows its end. A few stack traces make thousands of rows, so only those in sight are set.</summary>
public sealed class LogLines : Component
{
    private const float RowHeight = 40;
    private const float SignSize = 28;
    private const int RowLength = 64;

    private readonly List<(Text Words, Image Sign)> _slots = [];
    private List<Row> _rows = [];
    private ScrollView _scroll = null!;

    public void Show(IEnumerable<ConsoleLine> lines)
    {
        bool followsEnd = _scroll.Offset >= _scroll.MaxOffset - RowHeight;
        _rows = [.. lines.SelectMany(line => Break(line.Text).Select((words, index) => new Row(words, line.Level, IsFirst: index == 0)))];
        _scroll.Content.Height = _rows.Count * RowHeight;
        if (followsEnd || _scroll.Offset > _scroll.MaxOffset)
            _scroll.NormalizedPosition = 1;
        Place();
    }

    protected override void Build()
    {
        Object.KeepsDirection = true;
        _scroll = Object.Add<ScrollView>();
        _scroll.Content.Height = 0;
        _scroll.Scrolled += _ => Place();
    }

    /// <summary>Breaks a text into rows: after a space if the second half of the row has one, else at the row's end.</summary>
    private static IEnumerable<string> Break(string text)
    {
        foreach (string line in text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            int start = 0;
            while (line.Length - start > RowLength)
            {
                int space = line.LastIndexOf(' ', start + RowLength - 1, RowLength / 2);
                int end = space < 0 ? start + RowLength : space + 1;
                yield return line[start..end];
                start = end;
            }

            yield return line[start..];
        }
    }

    private void Place()
    {
        while (_slots.Count < Object.Height / RowHeight + 1)
            AddSlot();

        // A row keeps its slot while it is in sight, so that scrolling shapes only those that come in.
        int first = Math.Max(0, (int)(_scroll.Offset / RowHeight));
        for (int index = first; index < first + _slots.Count; index++)
        {
            (Text words, Image sign) = _slots[index % _slots.Count];
            words.Object.SetActive(index < _rows.Count);
            if (index >= _rows.Count)
                continue;

            Row row = _rows[index];
            (Icon icon, SKColor colour) = row.Level switch
            {
                ConsoleLevel.Error => (Icons.Close, Tokens.Color.Wrong),
                ConsoleLevel.Warning => (Icons.Warning, Tokens.Color.GoldText),
                _ => (Icons.Info, Tokens.Color.InkSoft),
            };
            (words.Value, words.Color) = (row.Words, colour);
            words.At(Anchor.TopStart, SignSize + Tokens.Space.S, index * RowHeight);
            sign.Show(row.IsFirst ? icon : null, colour);
        }
    }

    private void AddSlot()
    {
        Text words = _scroll.Content.AddLabel("Row", null, Tokens.Type.Small with { Font = Tokens.Font.Medium }, null, TextAlignment.Start)
            .Sized(Object.Width - SignSize - Tokens.Space.S, RowHeight).Pivoted(Anchor.TopStart);
        (words.IsForeign, words.Direction, words.MinScale) = (true, TextDirection.LeftToRight, 0.5f);
        _slots.Add((words, words.Object.AddIcon(Icons.Info, SignSize).At(Anchor.Start, -SignSize / 2 - Tokens.Space.S)));
    }

    private readonly record struct Row(string Words, ConsoleLevel Level, bool IsFirst);
}
