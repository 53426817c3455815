using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The garden once more, under a light veil: the ground of a panel that fills the window and hides the screen below it.</summary>
public sealed class GardenWall : Graphic
{
    private const float VeilOpacity = 0.3f;

    private Scenery? _scenery;
    private GardenPicture? _shown;

    protected override void Build()
    {
        Object.CoversWindow = Object.BlocksPointer = true;
        Object.AddChild("Veil").Stretch().Add(new Fill { Color = ThemeHandler.Season.Scrim.WithOpacity(VeilOpacity) });
    }

    protected override void OnEnabled() => _scenery = Scenery.Current;

    protected override void LateUpdate() => Set(ref _shown, _scenery?.Picture);

    protected override void Draw(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        if (_scenery?.Picture is { } garden)
            _scenery.Draw(canvas, garden, DrawAlpha);
        else
            canvas.DrawColor(Faded(App.Current.Stage.Background), SKBlendMode.SrcOver);
    }
}
