using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>
/// The season's garden behind everything, filling the window. The sky is there at once; the picture is decoded and scaled
/// off the main thread, fades in, and is then only copied.
/// </summary>
public sealed class Scenery : Graphic
{
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    private readonly SKPaint _paint = new();
    private Drift _drift = null!;
    private string _wanted = "";
    private GardenPicture? _shown;
    private GardenPicture? _fadingOut;
    private float _fade = 1;
    private bool _isLoading;

    /// <summary>The name of the picture on screen; null while there is only sky.</summary>
    public string? ShownPicture => _shown?.Name;

    /// <summary>Cross-fades to a garden in the current season. The first call sets the scenery up.</summary>
    public static void Show(Garden garden)
    {
        Stage stage = App.Current.Stage;
        Scenery scenery = stage.Window.Children[0].Find<Scenery>() ?? Create(stage);
        ThemeData theme = ThemeHandler.CurrentTheme;
        SeasonTokens season = Tokens.Of(theme.ThemeType);

        stage.Background = season.SkyTop;
        scenery._drift.Season = theme.ThemeType;
        scenery._wanted = garden == Garden.Home ? theme.HomeBackground : season.PlayPicture;
        scenery.RunWhileAlive(scenery.CatchUpAsync);
    }

    protected override void Build() => _drift = Object.AddChild("Drift").Stretch().Add<Drift>();

    protected override void OnResized() => RunWhileAlive(CatchUpAsync);

    protected override void Draw(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        Draw(canvas, _fadingOut, 1);
        Draw(canvas, _shown, _fade);
    }

    protected override void OnDestroyed()
    {
        _shown?.Dispose();
        _fadingOut?.Dispose();
        _paint.Dispose();
    }

    private static Scenery Create(Stage stage)
    {
        SceneObject backdrop = stage.Window.AddChild("Scenery");
        backdrop.CoversWindow = backdrop.KeepsDirection = backdrop.IgnoresPointer = true;
        backdrop.SiblingIndex = 0;
        return backdrop.Add<Scenery>();
    }

    private void Draw(SKCanvas canvas, GardenPicture? garden, float alpha)
    {
        if (garden is null)
            return;

        // While the window is being resized, the picture made for the size before stands in.
        _paint.ColorF = new SKColorF(1, 1, 1, alpha);
        SKSizeI window = App.Current.Stage.PixelSize;
        if (garden.Size == window)
            canvas.DrawImage(garden.Image, 0, 0, SKSamplingOptions.Default, _paint);
        else
            canvas.DrawImage(garden.Image, SKRect.Create(window.Width, window.Height).AspectFill(garden.Size), Smooth, _paint);
    }

    // One picture at a time: dragging the window's edge asks for a new size in every frame.
    private async Task CatchUpAsync(CancellationToken destroyed)
    {
        if (_isLoading)
            return;

        _isLoading = true;
        try
        {
            App app = App.Current;
            while (_shown?.Name != _wanted || _shown.Size != app.Stage.PixelSize)
            {
                (string name, SKColor sky, SKSizeI size) = (_wanted, app.Stage.Background, app.Stage.PixelSize);

                // Not the stage's scale: the garden runs on behind the banner's strip, and stays as it is when that comes or goes.
                float scale = MathF.Min(size.Width / Stage.DesignWidth, size.Height / Stage.DesignHeight);
                GardenPicture next = await app.RunInBackground(() => GardenPicture.Render(app.Assets, name, sky, size, scale));
                if (destroyed.IsCancellationRequested)
                {
                    next.Dispose();
                    return;
                }
                await ChangeToAsync(next);
            }
        }
        finally
        {
            _isLoading = false;
        }
    }

    private async Task ChangeToAsync(GardenPicture next)
    {
        (_fadingOut, _shown) = (_shown, next);
        if (_fadingOut?.Name != next.Name)
        {
            _fade = 0;
            Timing timing = Tokens.Motion.SceneFade;
            await Tween.Float(0, 1, timing.Seconds, fade => Set(ref _fade, fade), timing.Ease).Unscaled().WithTarget(this);
        }
        _fadingOut?.Dispose();
        _fadingOut = null;
        Invalidate();
    }
}
