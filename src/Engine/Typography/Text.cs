using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>
/// Words in any script, set into the object's rectangle; a side of zero length sets no limit. Shaped when the words change,
/// laid out when the rectangle does. The only markup is <c>&lt;sprite index=N&gt;</c>, see <see cref="InlineIcons"/>.
/// </summary>
public sealed class Text : Graphic, IShowsText, IPreferredSize
{
    private static readonly SKSamplingOptions IconSampling = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    private readonly Typesetter _typesetter = App.Shared<Typesetter>();
    private ShapedText? _shaped;
    private (bool IsRightToLeft, Digits Digits) _shapedFor;
    private TextLayout? _layout;
    private TextBox _laidOutIn;
    private (TextBox Box, float Height)? _preferred;

    public string Value { get; set => SetWording(ref field, value); } = "";

    public FontChain Font { get; set => SetWording(ref field, value); } = FontChain.Default;

    public float Size { get; set => SetWording(ref field, value); } = 38;

    /// <summary>Canvas units; left out in scripts whose letters join.</summary>
    public float LetterSpacing { get; set => SetWording(ref field, value); }

    public TextDirection Direction { get; set => SetWording(ref field, value); }

    /// <summary>Not written for the game, such as a player's name: shown as it is, without markup, number rules or other digits.</summary>
    public bool IsForeign { get; set => SetWording(ref field, value); }

    /// <summary>Otherwise digits become Arabic-script ones on a right-to-left stage, and in a text set to that direction.</summary>
    public bool KeepLatinDigits { get; set => SetWording(ref field, value); }

    /// <summary>In place of the stage's, for a text in another language than the screen.</summary>
    public Digits? Digits { get; set => SetWording(ref field, value); }

    /// <summary>From one line to the next, as a multiple of the size.</summary>
    public float LineHeight { get; set => Set(ref field, value); } = 1.3f;

    public TextAlignment Alignment { get; set => Set(ref field, value); } = TextAlignment.Center;

    public TextAlignment VerticalAlignment { get; set => Set(ref field, value); } = TextAlignment.Center;

    /// <summary>Running text, whose lines break at full size. A label breaks only when shrinking was not enough.</summary>
    public bool Wrap { get; set => Set(ref field, value); }

    /// <summary>Shrinks what does not fit down to <see cref="MinScale"/>, then breaks it. Nothing is ever cut.</summary>
    public bool AutoSize { get; set => Set(ref field, value); } = true;

    public float MinScale { get; set => Set(ref field, value); } = 0.8f;

    /// <summary>
    /// For single letters. Above 0 the ink is centred across, and Arabic-script letters move by this share
    /// from their baseline towards the ink's centre.
    /// </summary>
    public float InkCentring { get; set => Set(ref field, value); }

    public SKColor Color { get; set => Set(ref field, value); } = SKColors.Black;

    /// <summary>Canvas units around the letters.</summary>
    public float OutlineWidth { get; set => Set(ref field, value); }

    public SKColor OutlineColor { get; set => Set(ref field, value); }

    /// <summary>At full size and unbroken.</summary>
    public float PreferredWidth => MathF.Ceiling(Shaped.NaturalWidth * Size * CurrentFont.Scale);

    public float PreferredHeight
    {
        get
        {
            ShapedText shaped = Shaped;
            TextBox box = Box with { Room = new SKSize(Object.Width, 0) };
            if (_preferred?.Box != box)
            {
                (float size, var lines) = box.Fit(shaped);
                _preferred = (box, lines.Count * size * LineHeight);
            }
            return _preferred.Value.Height;
        }
    }

    /// <summary>The letters leave the rectangle, in spite of shrinking and breaking.</summary>
    public bool Overflows => Laid.Overflows;

    /// <summary>The size after shrinking.</summary>
    public float ShownSize => Laid.Size / CurrentFont.Scale;

    public string ShownText => Shaped.Paragraph.Text.Replace(Paragraph.IconPlace.ToString(), "", StringComparison.Ordinal).Trim();

    public override SKRect Bounds => Laid.Ink.Width == 0 ? SKRect.Empty : SKRect.Inflate(Laid.Ink, OutlineWidth, OutlineWidth);

    internal TextLayout Laid
    {
        get
        {
            ShapedText shaped = Shaped;
            TextBox box = Box;
            if (_layout is null || box != _laidOutIn)
            {
                _layout?.Dispose();
                (_layout, _laidOutIn) = (new TextLayout(shaped, box), box);
                Invalidate();
            }
            return _layout;
        }
    }

    private static bool StageIsRightToLeft => App.Current.Stage.IsRightToLeft;

    private FontChain CurrentFont => (StageIsRightToLeft ? Font.RightToLeft : null) ?? Font;

    private ShapedText Shaped
    {
        get
        {
            Digits digits = Digits ?? App.Current.Stage.Digits;
            if (_shaped is null || _shapedFor != (StageIsRightToLeft, digits))
            {
                Forget();
                _shapedFor = (StageIsRightToLeft, digits);
                var paragraph = Paragraph.Prepare(Value, Direction, StageIsRightToLeft, IsForeign, KeepLatinDigits, digits);
                _shaped = new ShapedText(
                    paragraph, _typesetter.FacesOf(CurrentFont), LetterSpacing == 0 ? 0 : LetterSpacing / Size, CurrentFont.WordSpacing);
            }
            return _shaped;
        }
    }

    private TextBox Box
    {
        get
        {
            FontChain font = CurrentFont;
            float across = (int)Alignment / 2f;
            return new TextBox(
                new SKSize(Object.Width, Object.Height),
                Size * font.Scale,
                Shaped.HasArabicLetters ? font.ArabicBaseline : font.LatinBaseline,
                LineHeight / font.Scale,
                new SKPoint(Object.IsMirrored ? 1 - across : across, (int)VerticalAlignment / 2f),
                Wrap,
                AutoSize ? MinScale : 1,
                InkCentring);
        }
    }

    /// <summary>The part of its line that a character takes, in local space. An inline icon counts as one character.</summary>
    public SKRect CharacterBounds(int index) => Laid.CharacterBounds(index);

    /// <summary>Paints the words, centred on the canvas's origin, into another graphic's bitmap. Switch the text itself off.</summary>
    public void PaintInto(SKCanvas canvas)
    {
        Placement = Placement with { Alpha = 1 };
        Draw(canvas);
    }

    protected override void Draw(SKCanvas canvas)
    {
        TextLayout layout = Laid;
        if (layout.Blob is { } letters)
        {
            if (OutlineWidth > 0)
                DrawLetters(canvas, letters, OutlineColor, OutlineWidth);
            DrawLetters(canvas, letters, Color, outline: 0);
        }

        for (int i = 0; i < layout.Icons.Count; i++)
        {
            _typesetter.Fill.Color = Faded(SKColors.White.WithAlpha(Color.Alpha));
            if (InlineIcons.Find(layout.Icons[i].Index) is { } icon)
                canvas.DrawImage(icon, layout.Icons[i].Place, IconSampling, _typesetter.Fill);
        }
    }

    protected override void OnDestroyed() => Forget();

    private void DrawLetters(SKCanvas canvas, SKTextBlob letters, SKColor color, float outline)
    {
        if (color.Alpha == 0)
            return;

        _typesetter.Stroke.StrokeWidth = outline * 2;
        SKPaint paint = outline > 0 ? _typesetter.Stroke : _typesetter.Fill;
        paint.Color = Faded(color);
        canvas.DrawText(letters, 0, 0, paint);
    }

    private void SetWording<T>(ref T field, T value)
    {
        if (Set(ref field, value))
            Forget();
    }

    private void Forget()
    {
        _layout?.Dispose();
        (_shaped, _layout, _preferred) = (null, null, null);
    }
}
