using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A few petals, leaves or snowflakes in the air. Each dirties a patch of some hundred pixels, which is all they cost.</summary>
public sealed class Drift : Component
{
    private const int OnStage = 9;
    private const int Most = 18;
    private const float Margin = 40;

    private readonly List<Flake> _flakes = [];

    /// <summary>Goes on while game time stands still.</summary>
    public bool InRealTime { get; init; }

    public ThemeType? Season
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Scatter();
        }
    }

    protected override void Update()
    {
        double now = InRealTime ? App.Current.Time.RealNow : App.Current.Time.Now;
        int count = Math.Min(Most, (int)(OnStage * Object.Width / Stage.DesignWidth + 0.5f));
        for (int i = 0; i < _flakes.Count; i++)
        {
            Flake flake = _flakes[i];
            flake.Object.SetActive(i < count);

            // Every fall begins at another place, so that the eye finds no pattern.
            double falls = now / (Tokens.Motion.Drift.Seconds * flake.Slowness) + flake.Phase;
            float down = (float)(falls % 1);
            float across = (float)((flake.Lane + Math.Floor(falls) * 0.37) % 1);
            float sway = MathF.Sin(down * 16 + flake.Phase * 40);
            flake.Object.Position =
                new Vector2(across * Object.Width + sway * 36 + (down - 0.5f) * 160, down * (Object.Height + 2 * Margin) - Margin);
            flake.Object.Rotation = flake.Phase * 360 + down * 420 + sway * 35;
        }
    }

    private void Scatter()
    {
        Object.DestroyChildren();
        _flakes.Clear();
        IReadOnlyList<SKColor> colours = Tokens.Of(Season!.Value).Drift;
        for (int i = 0; i < Most; i++)
        {
            SKColor colour = colours[i % colours.Count].WithOpacity(0.85f);
            float size = 1 + i % 3 * 0.25f;
            Painted flake = Season switch
            {
                ThemeType.Winter => Object.AddPainted("Snow", Face.Flat(colour, Outline.Pill)).Sized(9 * size),
                ThemeType.Summer => Object.AddPainted("Seed", new Petal(colour)).Sized(14 * size, 7 * size),
                _ => Object.AddPainted("Petal", new Petal(colour)).Sized(22 * size, 12 * size),
            };

            // Steps of irrational length spread any number of flakes evenly.
            _flakes.Add(new Flake(flake.Object.At(Anchor.TopStart), Lane: i * 0.618f % 1, Phase: i * 0.414f % 1, Slowness: 1.6f / size));
        }
    }

    private readonly record struct Flake(SceneObject Object, float Lane, float Phase, float Slowness);
}
