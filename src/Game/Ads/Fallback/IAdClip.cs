using SkiaSharp;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>A short film of the game's own, drawn as it plays.</summary>
public interface IAdClip
{
    SKSize Size { get; }

    double Seconds { get; }

    /// <summary>The name of the sound that goes with it.</summary>
    string Soundtrack { get; }

    /// <param name="pixelScale">Pixels per unit of <see cref="Size"/> on the screen.</param>
    Task PrepareAsync(float pixelScale, CancellationToken cancel);

    /// <summary>
    /// Draws the frame at that time, from the origin to <see cref="Size"/>. Called only between a finished
    /// preparation and <see cref="Release"/>.
    /// </summary>
    void Draw(SKCanvas canvas, double seconds);

    /// <summary>Lets go of all that has been prepared.</summary>
    void Release();
}
