/*
 * Builds the particle styles for gains, combos and fireworks from two shared unit paths. Twinkle
 * and Combo are created once, while Firework builds a new style on each call because its last
 * colour comes from the season. Combo copies Twinkle, so colours, radius, speed and spin changed
 * there change in both.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The particles of play.</summary>
public static class Sparks
{
    /// <summary>
    /// Has to stay above Twinkle: static initialisers run in textual order, and Twinkle would
    /// otherwise capture null.
    /// </summary>
    private static readonly SKPath Star = TileShapes.Star8(0, 0, 1);
    private static readonly SKPath Petal = TileShapes.Petal(-1, 0, 0, 2, 0, 0.6f);

    /// <summary>A few gold stars around something that has just been gained.</summary>
    public static ParticleStyle Twinkle { get; } = new()
    {
        Shapes = [Star],
        Colors = [Tokens.Color.GoldRing, Tokens.Color.White, Tokens.Color.Saffron],
        Burst = 14,
        LifeSeconds = new Spread(0.45f, 0.8f),
        Radius = new Spread(8, 17),
        Speed = new Spread(260, 560),
        SpinPerSecond = new Spread(-180, 180),
        Drag = 4,
    };

    /// <summary>Stars rising from a whole row.</summary>
    public static ParticleStyle Combo { get; } = Twinkle with
    {
        Burst = 34,
        Direction = new Spread(-40, 40),
        LifeSeconds = new Spread(0.7f, 1.2f),
        Gravity = 240,
        Drag = 2.5f,
    };

    /// <summary>One rocket's bloom of petals and stars.</summary>
    public static ParticleStyle Firework(SeasonTokens season) => new()
    {
        Shapes = [Petal, Petal, Star],
        Colors = [Tokens.Color.Saffron, Tokens.Color.GoldRing, Tokens.Color.White, Tokens.Color.Pomegranate, season.Second],
        Burst = 36,
        LifeSeconds = new Spread(0.9f, 1.4f),
        Radius = new Spread(12, 24),
        Speed = new Spread(300, 900),
        SpinPerSecond = new Spread(-320, 320),
        Gravity = 520,
        Drag = 3,
    };
}
