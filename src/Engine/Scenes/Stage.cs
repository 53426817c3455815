using SkiaSharp;

namespace Quorvanta.Engine.Scenes;

/// <summary>Fits the design canvas into the window: centred in a wide one, grown upwards in a tall one.</summary>
public sealed class Stage
{
    public const float DesignWidth = 1080;
    public const float DesignHeight = 1920;

    private Vector2 _origin;

    internal Stage()
    {
        Root = Window.AddChild("Stage");
        Fit();
    }

    /// <summary>The window's size, the bottom inset or the direction has changed. Rectangles are up to date already.</summary>
    public event Action? Changed;

    /// <summary>The root of the scene; its rectangle is the whole window.</summary>
    public SceneObject Window { get; } = SceneObject.CreateRoot("Window");

    /// <summary>Where the game's objects go: always 1080 wide and at least 1920 high.</summary>
    public SceneObject Root { get; }

    public SKSizeI PixelSize { get; private set; } = new(540, 960);

    /// <summary>Pixels per canvas unit.</summary>
    public float PixelScale { get; private set; }

    /// <summary>What shows where nothing is drawn.</summary>
    public SKColor Background { get; set; } = SKColors.Black;

    /// <summary>Canvas units at the window's foot that the stage leaves free.</summary>
    public float BottomInset
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Fit();
        }
    }

    public bool IsRightToLeft
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Fit();
        }
    }

    /// <summary>The digits of right-to-left texts.</summary>
    public Digits Digits
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Fit();
        }
    }

    /// <summary>Grows with every <see cref="Changed"/>.</summary>
    public int Version { get; private set; }

    internal Matrix3x2 WorldToPixels => new(PixelScale, 0, 0, PixelScale, _origin.X, _origin.Y);

    public void Resize(int pixelWidth, int pixelHeight)
    {
        var size = new SKSizeI(Math.Max(1, pixelWidth), Math.Max(1, pixelHeight));
        if (size == PixelSize)
            return;
        PixelSize = size;
        Fit();
    }

    public Vector2 ToPixels(Vector2 world) => world * PixelScale + _origin;

    public Vector2 ToWorld(Vector2 pixels) => (pixels - _origin) / PixelScale;

    private void Fit()
    {
        PixelScale = MathF.Min(PixelSize.Width / DesignWidth, PixelSize.Height / (DesignHeight + BottomInset));
        Vector2 window = new Vector2(PixelSize.Width, PixelSize.Height) / PixelScale;
        _origin = new Vector2((PixelSize.Width - DesignWidth * PixelScale) / 2, 0);
        Window.Position = new Vector2(DesignWidth / 2, window.Y / 2);
        Window.Size = window;
        Root.Pivoted(Anchor.Top).At(Anchor.Top).Sized(DesignWidth, window.Y - BottomInset);
        Window.UpdateSize(wholeBranch: true);
        Version++;
        Guard.RunEach(Changed);
    }
}
