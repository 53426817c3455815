/*
 * Shows a small clickable ad at the bottom of the window. Show adds the strip to the window; Build
 * places it, transparent, and makes it a button for the creative's link; OnStart fades it in once
 * CreativeGraphic has baked the picture.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Showing;

/// <summary>A network's banner, in the strip that the stage leaves free below it. Destroy its object to hide it.</summary>
internal sealed class BannerStrip(Creative creative, Action? onClicked) : Component
{
    public const float Height = 160;

    private const float BannerHeight = 135;
    /// <summary>
    /// Keeps the shape of a 320 by 50 banner: 135 * 320 / 50 = 864.
    /// </summary>
    private const float BannerWidth = BannerHeight * 320 / 50;

    private IUiManager _uiManager = null!;
    private CreativeGraphic _picture = null!;

    public static BannerStrip Show(Creative creative, Action? onClicked = null) =>
        App.Current.Stage.Window.AddChild("AdBanner").Add(new BannerStrip(creative, onClicked));

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        // Centred in the strip, 80 from the bottom edge, which leaves 12.5 free above and below.
        Object.At(Anchor.Bottom, 0, -Height / 2).Sized(BannerWidth, BannerHeight);
        (Object.Sorting, Object.Alpha) = (new Sorting(SortingLayers.Banner), 0);
        _picture = Object.Add(new CreativeGraphic(creative, Paint));
        Object.Add(new Button { TakesFocus = false }).Clicked += () =>
        {
            _uiManager.OpenLink(creative.Link).Forget();
            // Posted, so the listener runs after the click has been dealt with.
            if (onClicked is not null)
                App.Current.Post(onClicked);
        };
    }

    protected override void OnStart() => RunWhileAlive(async destroyed =>
    {
        await Wait.Until(() => _picture.IsReady, destroyed);
        await Object.FadeTo(1, Tokens.Motion.Scrim.Seconds).Unscaled().BoundTo(destroyed);
    });

    private static void Paint(SKCanvas canvas, SKImage picture, SKRect box)
    {
        using SKPath shape = Outline.Rounded(Tokens.Radius.Field).In(box, 2);
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        canvas.DrawImage(picture, box, CreativeGraphic.Smooth);
        // The clip has to go before the border is drawn, or it would cut off the outer half of the
        // stroke.
        canvas.Restore();
        canvas.Stroke(shape, Tokens.Color.Paper, 4);
    }
}
