using SkiaSharp;

namespace Quorvanta.Game.Ads.Showing;

/// <summary>A creative, decoded and painted off the main thread once for each size of the window, and then only copied.</summary>
/// <param name="paint">Paints the picture into the rectangle. It runs off the main thread.</param>
internal sealed class CreativeGraphic(Creative creative, Action<SKCanvas, SKImage, SKRect> paint) : Graphic
{
    private BakedBitmap? _baked;
    private (SKRect Box, float Scale) _bakedFor;
    private bool _isBaking;

    public static SKSamplingOptions Smooth { get; } = new(SKFilterMode.Linear);

    public bool IsReady => _baked is not null;

    public Exception? Failure { get; private set; }

    protected override void OnResized() => RunWhileAlive(CatchUpAsync);

    protected override void Draw(SKCanvas canvas)
    {
        // While the window is being resized, the picture made for the size before stands in.
        if (_baked is not null && _bakedFor.Box != Object.Rect)
            canvas.Scale(MathF.Max(Object.Width / _bakedFor.Box.Width, Object.Height / _bakedFor.Box.Height));
        _baked?.Draw(canvas, DrawAlpha);
    }

    protected override void OnDestroyed() => _baked?.Dispose();

    private async Task CatchUpAsync(CancellationToken destroyed)
    {
        while (!_isBaking && Failure is null && !destroyed.IsCancellationRequested && _bakedFor != (Object.Rect, PixelScale))
        {
            (SKRect box, float scale) = (Object.Rect, PixelScale);
            _isBaking = true;
            try
            {
                BakedBitmap next = await App.Current.RunInBackground(() => Bake(box, scale));
                (destroyed.IsCancellationRequested ? next : _baked)?.Dispose();
                (_baked, _bakedFor) = (next, (box, scale));
                Invalidate();
            }
            catch (Exception e)
            {
                Failure = e;
            }

            _isBaking = false;
        }
    }

    private BakedBitmap Bake(SKRect box, float scale)
    {
        using SKImage picture = ForeignPicture.Decode(creative.Picture, box.Height * scale)
            ?? throw new InvalidDataException("The ad's picture cannot be read");
        return new BakedBitmap(box, scale, canvas => paint(canvas, picture, box));
    }
}
