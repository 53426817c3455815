/*
 * Plays a twelve-second clip from pictures that are scaled once, before the first frame.
 * PrepareAsync bakes the subclass's stills plus two of its own and has to finish before Draw,
 * which reads the bitmaps, the shared paint and the petal path. Draw works from the given time
 * alone and keeps nothing between frames: first the subclass's DrawScene, then the end card, then
 * the black of the opening. Release disposes what was prepared and leaves the clip empty, so that
 * it can be prepared again.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>A clip made of the game's pictures, each scaled once beforehand. It opens from black and closes on the game's mark.</summary>
internal abstract class PictureClip : IAdClip
{
    protected const float Width = Stage.DesignWidth;
    protected const float Height = Stage.DesignHeight;

    /// <summary>The second at which the game's logo begins to fade in over the scene.</summary>
    protected const float EndCardAt = 9.8f;

    private const int Petals = 16;

    /// <summary>
    /// Shared by Line, DrawPetals and Veil, so each sets the colour before it draws. The stroke
    /// settings Line leaves behind do no harm: the style stays fill, and DrawLine strokes whatever
    /// the style.
    /// </summary>
    private SKPaint? _paint;
    private SKPath? _petal;
    private BakedBitmap[] _stills = [];

    public SKSize Size => new(Width, Height);

    public double Seconds => 12;

    public abstract string Soundtrack { get; }

    protected static Vector2 Middle => new(Width / 2, Height / 2);

    /// <summary>What <see cref="Put"/> draws, by its place in this list.</summary>
    protected abstract IEnumerable<Still> Stills { get; }

    public async Task PrepareAsync(float pixelScale, CancellationToken cancel)
    {
        AssetLoader assets = App.Current.Assets;
        // The halo and the logo go last, so a subclass counts its own stills from 0 and Draw finds
        // these two from the end of the array.
        Still[] stills = [.. Stills, new(null, 1000, 1000) { Under = new Halo(Tokens.Color.Halo) }, new("logo-mark", 480, 480)];
        BakedBitmap[] baked = await App.Current.RunInBackground(() => Array.ConvertAll(stills, still => still.Bake(assets, pixelScale)));
        // Cancelling does not interrupt the baking; its finished bitmaps are disposed here and the
        // fields stay as they were.
        if (cancel.IsCancellationRequested)
            Array.ForEach(baked, still => still.Dispose());
        else
            (_stills, _paint, _petal) = (baked, new SKPaint { IsAntialias = true }, TileShapes.Petal(-18, 0, 0, 36, 0, 12));
    }

    public void Draw(SKCanvas canvas, double seconds)
    {
        // Runs from 0 at 9.8 s to 1 at 10.4 s. At 10.1 s it is 0.5, which makes the ink veil 0.275
        // opaque.
        float time = (float)seconds, ending = Share(time, EndCardAt, 0.6f);
        DrawScene(canvas, time);
        Veil(canvas, Tokens.Color.Ink, 0.55f * ending);
        Put(canvas, _stills.Length - 2, Middle, ending);
        Put(canvas, _stills.Length - 1, Middle, ending, scale: Ease.OutBack.At(Share(time, EndCardAt + 0.1f, 0.6f)));
        // Comes last to cover everything: opaque at 0 s, half at 0.2 s, and not drawn from 0.4 s
        // on.
        Veil(canvas, SKColors.Black, 1 - Share(time, 0, 0.4f));
    }

    public void Release()
    {
        // The null checks and the reset below let this run before any preparation, or twice,
        // without disposing anything again.
        foreach (IDisposable? held in (IDisposable?[])[.. _stills, _paint, _petal])
            held?.Dispose();
        (_stills, _paint, _petal) = ([], null, null);
    }

    /// <summary>0 before something starts, 1 once it is over.</summary>
    protected static float Share(float time, float start, float seconds) => Math.Clamp((time - start) / seconds, 0, 1);

    protected abstract void DrawScene(SKCanvas canvas, float time);

    /// <summary>
    /// Baked stills have their origin at their middle, so after the move to the centre both the
    /// turn and the scaling happen about that point.
    /// </summary>
    protected void Put(SKCanvas canvas, int still, Vector2 centre, float alpha = 1, float scale = 1, float degrees = 0)
    {
        if (alpha <= 0 || scale <= 0)
            return;
        canvas.Save();
        canvas.Translate(centre);
        canvas.RotateDegrees(degrees);
        canvas.Scale(scale);
        _stills[still].Draw(canvas, alpha);
        canvas.Restore();
    }

    protected void Line(SKCanvas canvas, Vector2 from, Vector2 to, SKColor colour, float width)
    {
        (_paint!.Color, _paint.StrokeWidth, _paint.StrokeCap) = (colour, width, SKStrokeCap.Round);
        canvas.DrawLine(from, to, _paint);
    }

    protected void DrawPetals(SKCanvas canvas, float time, ThemeType season)
    {
        IReadOnlyList<SKColor> colours = Tokens.Of(season).Drift;
        // The fall wraps from 1 to 0, at 0.09, 0.115 or 0.14 of the way per second. Petal 4 at 2
        // s: 1.656 + 0.23 = 1.886, so it is 0.886 of the way down.
        for (int i = 0; i < Petals; i++)
        {
            // Steps of irrational length spread the petals evenly.
            float down = (i * 0.414f + time * (0.09f + i % 3 * 0.025f)) % 1, sway = MathF.Sin(down * 14 + i);
            _paint!.Color = colours[i % colours.Count];
            canvas.Save();
            // The height runs from 40 above the frame to 40 below it, which keeps the jump back to
            // the top out of sight.
            canvas.Translate(i * 0.618f % 1 * Width + sway * 44, down * (Height + 80) - 40);
            canvas.RotateDegrees(i * 47 + down * 420 + sway * 35);
            if (season == ThemeType.Winter)
                canvas.DrawCircle(0, 0, 7 + i % 3 * 2, _paint);
            else
                canvas.DrawPath(_petal, _paint);
            canvas.Restore();
        }
    }

    private void Veil(SKCanvas canvas, SKColor colour, float opacity)
    {
        _paint!.Color = colour.WithOpacity(opacity);
        if (opacity > 0)
            canvas.DrawPaint(_paint);
    }

    /// <summary>A picture of content/pictures, cut to fill this size.</summary>
    protected sealed record Still(string? Picture, float Width, float Height)
    {
        public float CornerRadius { get; init; }

        /// <summary>Painted first, and wider than the picture by <see cref="Border"/>.</summary>
        public Painting? Under { get; init; }

        public float Border { get; init; }

        public BakedBitmap Bake(AssetLoader assets, float scale)
        {
            var box = SKRect.Create(-Width / 2, -Height / 2, Width, Height);
            // The bitmap must also hold the border and whatever Under paints beyond it, or a halo
            // would be cut off at the picture's edge.
            float reach = Border + (Under?.Bleed ?? 0);
            using SKImage? picture = Picture is null
                ? null
                : ForeignPicture.Decode(assets.ReadBytes($"pictures/{Picture}.webp"), Height * scale)
                    ?? throw new InvalidDataException($"\"{Picture}\" is not a picture.");
            return new BakedBitmap(SKRect.Inflate(box, reach, reach), scale, canvas =>
            {
                Under?.Paint(canvas, SKRect.Inflate(box, Border, Border));
                using SKPath shape = Outline.Rounded(CornerRadius).In(box);
                // Set after Under is painted, so it trims only the picture, whose overflow from
                // filling the box is cut here too.
                canvas.ClipPath(shape, antialias: CornerRadius > 0);
                if (picture is not null)
                    canvas.DrawImage(picture, box.AspectFill(picture.Info.Size), new SKSamplingOptions(SKFilterMode.Linear));
            });
        }
    }
}
