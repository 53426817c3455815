using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>
/// A graphic that is painted once into a bitmap at the window's resolution and then only copied: the place for gradients,
/// shadows and paths. It is painted anew when its look, its size, the window's scale or the direction changes.
/// </summary>
public abstract class BakedGraphic : Graphic
{
    private BitmapCache.Entry? _bitmap;
    private int _stageVersion;
    private bool _isBakingAhead;

    /// <summary>Above 1 for something that rests enlarged; below 1 for something soft and large.</summary>
    public float Resolution
    {
        get;
        set => SetLook(ref field, value);
    } = 1;

    /// <summary>
    /// For something large that enters later or fades in: a new look is painted off the main thread as soon as the graphic is active,
    /// and nothing shows until it is ready. After a resize of the window the bitmap from before stands in.
    /// </summary>
    public bool BakesAhead { get; set; }

    /// <summary>
    /// A value (a tuple, a record) of all that <see cref="Paint"/> depends on besides size and direction. Graphics of one class
    /// with equal looks share one bitmap, and a look that comes back is not painted again. Null shares nothing.
    /// </summary>
    protected virtual object? Look => null;

    private bool HasStageChanged => _stageVersion != Object.App.Stage.Version;
    private bool HasNothingToBake => _bitmap is not null || !IsActiveAndEnabled || Bounds.IsEmpty;
    private BitmapCache.Key CurrentKey => new(GetType(), Look, Bounds, PixelScale * Resolution, Object.IsMirrored);

    /// <summary>
    /// Paints all of an active branch off the main thread, for a branch too rich for one frame. Keep it transparent meanwhile.
    /// </summary>
    public static async Task BakeBranchAsync(SceneObject branch, CancellationToken cancel)
    {
        BakedGraphic[] all = [.. branch.FindInChildren<BakedGraphic>()];
        BakedGraphic[] usuallyAtOnce = Array.FindAll(all, graphic => !graphic.BakesAhead);
        Array.ForEach(usuallyAtOnce, graphic => graphic.BakesAhead = true);
        try
        {
            await Wait.Until(() => Array.TrueForAll(all, graphic => graphic.HasNothingToBake), cancel);
        }
        finally
        {
            Array.ForEach(usuallyAtOnce, graphic => graphic.BakesAhead = false);
        }
    }

    /// <summary>The canvas is in local space. Called rarely, so it may allocate.</summary>
    protected abstract void Paint(SKCanvas canvas);

    /// <summary>Sets a property's field, and repaints if that changed it.</summary>
    protected void SetLook<T>(ref T field, T value)
    {
        if (Set(ref field, value))
            Release();
    }

    protected override void LateUpdate()
    {
        if (BakesAhead && (_bitmap is null || HasStageChanged) && !_isBakingAhead && !Bounds.IsEmpty)
            BakeAheadAsync().Forget();
    }

    protected override void Draw(SKCanvas canvas)
    {
        if (!BakesAhead || _bitmap is not null)
            Shown(CurrentBitmap().Bitmap).Draw(canvas, DrawAlpha);
    }

    private protected virtual BakedBitmap Shown(BakedBitmap baked) => baked;

    private protected override void ReleaseOnDisable() => Release();

    private BitmapCache.Entry CurrentBitmap()
    {
        if (_bitmap is not null && _bitmap.Key.Bounds == Bounds && (BakesAhead || !HasStageChanged))
            return _bitmap;

        return Acquire(BakeNow);
    }

    private BakedBitmap BakeNow() => new(Bounds, PixelScale * Resolution, Paint);

    private BitmapCache.Entry Acquire(Func<BakedBitmap> bake)
    {
        Release();
        _stageVersion = Object.App.Stage.Version;
        return _bitmap = Object.App.Bitmaps.Acquire(CurrentKey, bake);
    }

    private async Task BakeAheadAsync()
    {
        BitmapCache.Key key = CurrentKey;
        if (Object.App.Bitmaps.Has(key))
        {
            Acquire(BakeNow);
            Invalidate();
            return;
        }

        // Recording is quick, and the record keeps its pictures alive: the job touches nothing that the game may change.
        _isBakingAhead = true;
        using var recorder = new SKPictureRecorder();
        Paint(recorder.BeginRecording(key.Bounds));
        using SKPicture record = recorder.EndRecording();
        BakedBitmap baked =
            await Object.App.RunInBackground(() => new BakedBitmap(key.Bounds, key.Scale, canvas => canvas.DrawPicture(record)));
        _isBakingAhead = false;
        Invalidate();
        if (!IsActiveAndEnabled || key != CurrentKey || Acquire(() => baked).Bitmap != baked)
            baked.Dispose();
    }

    private void Release()
    {
        if (_bitmap is not null)
            Object.App.Bitmaps.Release(_bitmap);
        _bitmap = null;
    }
}
