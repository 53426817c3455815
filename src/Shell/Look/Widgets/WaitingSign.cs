/*
 * Spins a ring of petals at a steady pace while enabled. The petals grow more opaque around the
 * ring, so the turning can be seen; the tween changes only the object's rotation, in unscaled
 * time.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A flower that turns for as long as it is shown: something is under way.</summary>
public sealed class WaitingSign(SKColor colour) : Component
{
    private const float TurnSeconds = 1.1f;

    private SceneObject _flower = null!;

    protected override void Build()
    {
        // It turns clockwise in every language.
        Object.KeepsDirection = true;
        _flower = Object.AddPainted("Flower", new FadingFlower(colour)).Stretch().Object;
    }

    /// <summary>
    /// 0 and 360 degrees look alike, so the loop restarts without a jump.
    /// </summary>
    protected override void OnEnabled() =>
        Tween.Float(0, 360, TurnSeconds, degrees => _flower.Rotation = degrees, Ease.Linear).Looped().Unscaled().BoundTo(WhileEnabled);

    private sealed record FadingFlower(SKColor Colour) : Painting
    {
        private const int Petals = 8;

        public override void Paint(SKCanvas canvas, SKRect box)
        {
            float radius = MathF.Min(box.Width, box.Height) / 2;
            for (int i = 0; i < Petals; i++)
            {
                using SKPath petal = TileShapes.Petal(box.MidX, box.MidY, radius * 0.26f, radius, MathF.Tau * i / Petals, radius * 0.24f);
                // Dividing by Petals - 1 makes the last petal fully opaque: 0.2 for i = 0, about
                // 0.54 for 3, 1 for 7.
                canvas.Fill(petal, Colour.WithOpacity(float.Lerp(0.2f, 1, i / (Petals - 1f))));
            }
        }
    }
}
