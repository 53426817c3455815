using Quorvanta.Engine.Storage;
using SkiaSharp;

namespace Quorvanta.Desktop;

/// <summary>Where the window stood last. A file of its own, because the window opens before the store does.</summary>
/// <param name="Bounds">Of the window when it is neither maximised nor full screen.</param>
internal sealed record WindowPlacement(SKRectI Bounds, bool IsMaximised = false, bool IsFullScreen = false)
{
    public static readonly SKSizeI MinimumSize = new(240, 320);

    /// <summary>Room for the title bar, which the window's own height leaves out; in points, half of it above the window.</summary>
    private const int FrameHeight = 64;

    /// <param name="screens">Their usable areas, the main one first.</param>
    /// <param name="scale">Window units per point on the main screen.</param>
    public static WindowPlacement Choose(WindowPlacement? remembered, IReadOnlyList<SKRectI> screens, float scale)
    {
        if (remembered is not null && screens.Any(screen => remembered.CanBeReachedOn(screen)))
            return remembered;

        SKRectI main = screens[0];
        int height = Math.Max(MinimumSize.Height, Math.Min((int)(960 * scale), main.Height - (int)(FrameHeight * scale)));
        int width = Math.Max(MinimumSize.Width, height * 9 / 16);
        return new(SKRectI.Create(main.MidX - width / 2, main.MidY - height / 2, width, height));
    }

    public static WindowPlacement? Read(string dataFolder)
    {
        try
        {
            string path = PathIn(dataFolder);
            int[] numbers = File.Exists(path) ? Array.ConvertAll(File.ReadAllText(path).Split(' '), int.Parse) : [];
            return numbers is [int x, int y, int width, int height, int maximised, int fullScreen]
                ? new(SKRectI.Create(x, y, width, height), maximised == 1, fullScreen == 1)
                : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or OverflowException)
        {
            return null;
        }
    }

    public void Write(string dataFolder) => AtomicFile.Write(PathIn(dataFolder), System.Text.Encoding.ASCII.GetBytes(
        $"{Bounds.Left} {Bounds.Top} {Bounds.Width} {Bounds.Height} {(IsMaximised ? 1 : 0)} {(IsFullScreen ? 1 : 0)}"));

    private static string PathIn(string dataFolder) => Path.Combine(dataFolder, "window.txt");

    /// <summary>The screen it was left on may be gone, or smaller now.</summary>
    private bool CanBeReachedOn(SKRectI screen) => screen.Contains(Bounds.MidX, Bounds.Top)
        && Bounds.Width >= MinimumSize.Width && Bounds.Width <= screen.Width && Bounds.Height >= MinimumSize.Height
            && Bounds.Height <= screen.Height;
}
