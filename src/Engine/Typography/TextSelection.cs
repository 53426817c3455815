using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>The caret of a text input, or the tint behind its selected letters.</summary>
internal sealed class TextSelection(TextInput input) : Graphic
{
    public const float CaretWidth = 4;

    private const byte TintAlpha = 72;

    private readonly SKPaint _paint = App.Shared<Typesetter>().Fill;

    public override SKRect Bounds => !input.IsFocused ? SKRect.Empty : SKRect.Union(Object.Rect, input.ContentBounds);

    protected override void Draw(SKCanvas canvas)
    {
        TextEdit edit = input.Edit;
        _paint.Color = Faded(edit.HasSelection ? input.CaretColor.WithAlpha(TintAlpha) : input.CaretColor);
        if (!edit.HasSelection && !input.IsReadOnly)
            canvas.DrawRoundRect(input.CaretBounds, CaretWidth / 2, CaretWidth / 2, _paint);

        // With smoothed edges, seams would show between the letters.
        _paint.IsAntialias = false;
        for (int i = edit.Start; i < edit.End; i++)
            canvas.DrawRect(input.Text.CharacterBounds(i), _paint);
        _paint.IsAntialias = true;
    }
}
