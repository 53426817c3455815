using SkiaSharp;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>The red edge of the last seconds, around the whole window. It is painted once, and only its opacity moves.</summary>
public sealed class LowTimeVignette : Component
{
    public void Flash(float alpha)
    {
        Show(alpha);
        Object.FadeTo(alpha * 0.35f, 0.75f);
    }

    /// <summary>Flares up, and stays.</summary>
    public void PlayTimeUp()
    {
        Object.KillTweens();
        Tween.Sequence().Append(Object.FadeTo(0.5f, 0.12f)).Append(Object.FadeTo(0.22f, 0.5f)).WithTarget(Object);
    }

    public void FadeOut()
    {
        Object.KillTweens();
        Object.FadeTo(0, 0.4f);
    }

    public void Show(float alpha)
    {
        Object.KillTweens();
        Object.Alpha = alpha;
    }

    protected override void Build()
    {
        Object.CoversWindow = Object.IgnoresPointer = true;
        Object.Add(new Painted { Painting = new Edge(Tokens.Color.TimerCritical), BakesAhead = true });
    }

    protected override void OnEnabled() => Show(0);

    private sealed record Edge(SKColor Colour) : Painting
    {
        private const int Pixels = 128;

        /// <summary>The share of the way to the middle at which the colour has faded.</summary>
        private const float Reach = 0.45f;

        public override void Paint(SKCanvas canvas, SKRect box)
        {
            using var small = new SKBitmap(Pixels, Pixels);
            small.Pixels = [.. Enumerable.Range(0, Pixels * Pixels).Select(index => ColourAt(index % Pixels, index / Pixels))];
            using var picture = SKImage.FromBitmap(small);
            canvas.DrawImage(picture, box, new SKSamplingOptions(SKFilterMode.Linear));
        }

        private SKColor ColourAt(int x, int y)
        {
            const int Last = Pixels - 1;
            int fromEdge = Math.Min(Math.Min(x, Last - x), Math.Min(y, Last - y));
            float strength = MathF.Max(0, 1 - fromEdge / (Last / 2f) / Reach);
            return Colour.WithAlpha((byte)(strength * strength * 255));
        }
    }
}
