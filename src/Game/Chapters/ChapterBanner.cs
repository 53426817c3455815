using SkiaSharp;

namespace Quorvanta.Game.Chapters;

/// <summary>
/// A card's picture. Scaling one takes longer than a frame may, so it is baked off the main thread and fades in when ready.
/// </summary>
public sealed class ChapterBanner : Graphic
{
    private const float CornerRadius = 40;
    private const float FadeSeconds = 0.12f;

    // The pictures are taller than a card's banner. This share of the excess is cut from the top, where the sky is.
    private const float CutFromTop = 0.6f;

    // The colour matrix for a locked chapter's picture: nearly grey, with a trace of colour left.
    private static readonly float[] Faint =
    [
        0.36f, 0.35f, 0.07f, 0, 0.17f,
        0.18f, 0.53f, 0.07f, 0, 0.15f,
        0.18f, 0.35f, 0.25f, 0, 0.14f,
        0, 0, 0, 1, 0,
    ];

    private readonly SKPaint _clay = new() { IsAntialias = true };

    /// <summary>Keeps the pixels alive, whenever the loader lets go of the picture.</summary>
    private SKPicture? _source;
    private uint? _pictureId;
    private Baked? _baked;
    private float _arrival;
    private SKPicture? _beingBaked;

    /// <summary>1 for a locked chapter, 0 for full colour.</summary>
    public float EffectAmount
    {
        get;
        set
        {
            if (Set(ref field, value))
                CatchUpAsync().Forget();
        }
    }

    public bool HasPicture => _baked is not null;

    private bool IsUpToDate =>
        _source is null || (_baked is { } baked && baked.Scale == PixelScale && (EffectAmount == 0 || baked.Locked is not null));

    public void Show(SKImage? picture)
    {
        if (picture?.UniqueId == _pictureId)
            return;

        _pictureId = picture?.UniqueId;
        Drop();
        _source = picture is null ? null : Record(picture, Object.Rect);
        CatchUpAsync().Forget();
    }

    protected override void OnResized() => CatchUpAsync().Forget();

    protected override void OnDestroyed()
    {
        Drop();
        _clay.Dispose();
    }

    protected override void Draw(SKCanvas canvas)
    {
        if (_baked is null || _arrival < 1)
        {
            _clay.Color = Faded(Tokens.Color.PaperInset);
            canvas.DrawRoundRect(Object.Rect, CornerRadius, CornerRadius, _clay);
        }

        if (_baked is not { } baked)
            return;
        if (EffectAmount < 1)
            baked.Open.Draw(canvas, DrawAlpha * _arrival);
        if (EffectAmount > 0)
            baked.Locked?.Draw(canvas, DrawAlpha * _arrival * EffectAmount);
    }

    private static SKPicture Record(SKImage picture, SKRect box)
    {
        float scale = box.Width / picture.Width;
        var place = SKMatrix.CreateScaleTranslation(scale, scale, box.Left, box.Top - (picture.Height * scale - box.Height) * CutFromTop);
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear);
        using SKShader shader = picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, sampling, place);
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        using var recorder = new SKPictureRecorder();
        recorder.BeginRecording(box).DrawRoundRect(box, CornerRadius, CornerRadius, paint);
        return recorder.EndRecording();
    }

    private static Baked Bake(SKPicture source, float scale, bool isLocked)
    {
        using var filter = SKColorFilter.CreateColorMatrix(Faint);
        using var faint = new SKPaint { ColorFilter = filter };
        return new Baked(
            scale,
            new BakedBitmap(source.CullRect, scale, canvas => canvas.DrawPicture(source)),
            isLocked ? new BakedBitmap(source.CullRect, scale, canvas => canvas.DrawPicture(source, faint)) : null);
    }

    // One job at a time: dragging the window's edge asks for a new scale in every frame.
    private async Task CatchUpAsync()
    {
        while (_beingBaked is null && !IsUpToDate)
        {
            (SKPicture source, float scale, bool isLocked) = (_source!, PixelScale, EffectAmount > 0);
            _beingBaked = source;
            Baked baked = await App.Current.RunInBackground(() => Bake(source, scale, isLocked));
            _beingBaked = null;
            if (source == _source)
            {
                Take(baked);
                continue;
            }

            baked.Dispose();
            source.Dispose();
        }
    }

    private void Take(Baked baked)
    {
        if (_baked is null)
        {
            _arrival = 0;
            Tween.Float(0, 1, FadeSeconds, arrival => Set(ref _arrival, arrival)).WithTarget(this);
        }

        _baked?.Dispose();
        Set(ref _baked, baked);
    }

    private void Drop()
    {
        // A source that is being baked is disposed when its job ends.
        if (_source != _beingBaked)
            _source?.Dispose();
        _source = null;
        _baked?.Dispose();
        Set(ref _baked, null);
    }

    private sealed record Baked(float Scale, BakedBitmap Open, BakedBitmap? Locked) : IDisposable
    {
        public void Dispose()
        {
            Open.Dispose();
            Locked?.Dispose();
        }
    }
}
