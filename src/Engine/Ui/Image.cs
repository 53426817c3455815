/*
 * Paints a picture fitted, sliced, tinted or greyed into its object's rectangle, and can show only
 * a part of it. Paint makes the picture itself, from the properties gathered in Look. Draw comes
 * on top of that and only clips to the fill, so FillAmount and FillKind stay out of Look. The path
 * for a radial fill is kept until the amount or the size changes.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Ui;

public enum ImageFit { Contain, Cover, Stretch }

public enum FillKind { Horizontal, Radial }

/// <summary>A picture, scaled once to its size on the screen. Take the picture away before disposing it.</summary>
public sealed class Image : BakedGraphic
{
    /// <summary>
    /// Each colour row weighs red, green and blue alike, which gives equal channels; the last row
    /// keeps alpha.
    /// </summary>
    private static readonly float[] GreyMatrix =
        [0.3f, 0.59f, 0.11f, 0, 0, 0.3f, 0.59f, 0.11f, 0, 0, 0.3f, 0.59f, 0.11f, 0, 0, 0, 0, 0, 1, 0];

    private SKPath? _wedge;

    public SKImage? Picture
    {
        get;
        set => SetLook(ref field, value);
    }

    public ImageFit Fit
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>Paints the picture's shape in one colour: for icons.</summary>
    public SKColor? Tint
    {
        get;
        set => SetLook(ref field, value);
    }

    public bool IsGrey
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>For pictures that point somewhere: flipped in a right-to-left language.</summary>
    public bool FlipsWithDirection
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>The stretching middle of a nine-slice picture, in its pixels, which count as canvas units.</summary>
    public SKRectI? SliceCentre
    {
        get;
        set => SetLook(ref field, value);
    }

    /// <summary>How much shows: from the start side, or clockwise from the top.</summary>
    public float FillAmount
    {
        get;
        set
        {
            // The wedge is built for one amount. A change of FillKind can keep it, since its shape
            // depends only on amount and rectangle.
            if (Set(ref field, Math.Clamp(value, 0, 1)))
                DropWedge();
        }
    } = 1;

    public FillKind FillKind
    {
        get;
        set => Set(ref field, value);
    }

    public override SKRect Bounds => Picture is null ? SKRect.Empty : base.Bounds;

    protected override object? Look => (Picture?.UniqueId, Fit, Tint, IsGrey, FlipsWithDirection, SliceCentre);

    protected override void Draw(SKCanvas canvas)
    {
        if (FillAmount < 1)
            ClipToFill(canvas, Object.Rect);
        base.Draw(canvas);
    }

    protected override void Paint(SKCanvas canvas)
    {
        // A tint takes precedence over grey. SrcIn keeps the picture's alpha and replaces its
        // colours.
        SKImage picture = Picture!;
        using SKColorFilter? filter = Tint is { } tint ? SKColorFilter.CreateBlendMode(tint, SKBlendMode.SrcIn)
            : IsGrey ? SKColorFilter.CreateColorMatrix(GreyMatrix) : null;
        using var paint = new SKPaint { ColorFilter = filter };
        if (FlipsWithDirection && Object.IsMirrored)
            canvas.Scale(-1, 1);
        // A sliced picture fills the whole rectangle, so Fit has no effect on it.
        if (SliceCentre is { } centre)
        {
            canvas.DrawImageNinePatch(picture, centre, Object.Rect, SKFilterMode.Linear, paint);
            return;
        }

        var size = new SKSize(picture.Width, picture.Height);
        SKRect place = Fit switch
        {
            ImageFit.Contain => Object.Rect.AspectFit(size),
            ImageFit.Cover => Object.Rect.AspectFill(size),
            _ => Object.Rect,
        };
        // Below 70 percent of the picture's width in pixels, mipmaps average the detail that cubic
        // sampling would skip: a picture 1000 wide uses them at 600, but not at 800.
        bool shrinks = place.Width * PixelScale * Resolution < picture.Width * 0.7f;
        // Cover makes the place larger than the rectangle, and the excess must not show.
        canvas.ClipRect(Object.Rect);
        canvas.DrawImage(picture, place,
            shrinks ? new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear) : new(SKCubicResampler.CatmullRom), paint);
    }

    protected override void OnResized() => DropWedge();

    protected override void OnDestroyed() => DropWedge();

    private void ClipToFill(SKCanvas canvas, SKRect rect)
    {
        if (FillKind == FillKind.Horizontal)
        {
            float width = rect.Width * FillAmount;
            canvas.ClipRect(
                SKRect.Create(Object.IsMirrored ? rect.Right - width : rect.Left, rect.Top, width, rect.Height), antialias: true);
            return;
        }

        if (_wedge is null)
        {
            using var wedge = new SKPathBuilder();
            wedge.MoveTo(0, 0);
            // The oval is three times the rectangle's size, so that the arc passes outside the
            // corners. It starts at the top, and an amount of 0.25 sweeps 90 degrees clockwise.
            wedge.ArcTo(SKRect.Inflate(rect, rect.Width, rect.Height), -90, 360 * FillAmount, forceMoveTo: false);
            _wedge = wedge.Detach();
        }

        canvas.ClipPath(_wedge, antialias: true);
    }

    /// <summary>
    /// Releases the native path; ClipToFill builds a new one when it next needs it.
    /// </summary>
    private void DropWedge()
    {
        _wedge?.Dispose();
        _wedge = null;
    }
}
