using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvanta.Engine.Ui;

/// <summary>Each particle has its own value from between the two.</summary>
public readonly record struct Spread(float Min, float Max)
{
    public static implicit operator Spread(float value) => new(value, value);

    public float Draw(Random chance) => float.Lerp(Min, Max, chance.NextSingle());
}

/// <summary>How particles look and fly. Lengths are canvas units, angles degrees clockwise from straight up.</summary>
public sealed record ParticleStyle
{
    /// <summary>Outlines of radius 1 around the origin; each particle takes one. None means dots.</summary>
    public IReadOnlyList<SKPath> Shapes { get; init; } = [];

    public required IReadOnlyList<SKColor> Colors { get; init; }

    /// <summary>Emitted at once by <see cref="Particles.Play"/>.</summary>
    public int Burst { get; init; }

    /// <summary>Emitted from <see cref="Particles.Play"/> until <see cref="Particles.Stop"/>.</summary>
    public float PerSecond { get; init; }

    public Spread LifeSeconds { get; init; } = 1;
    public Spread Radius { get; init; } = 12;
    public Spread Speed { get; init; }
    public Spread Direction { get; init; } = new(0, 360);
    public Spread SpinPerSecond { get; init; }
    public float Gravity { get; init; }

    /// <summary>How quickly speed is lost: 1 leaves about a third after a second.</summary>
    public float Drag { get; init; }

    /// <summary>The share of its life over which a particle shrinks and fades at the end.</summary>
    public float FadeShare { get; init; } = 0.4f;
}

/// <summary>Sparks, petals and confetti, born anywhere in the object's rectangle.</summary>
public sealed class Particles(ParticleStyle style) : Graphic
{
    private const float GrowSeconds = 0.08f;

    private readonly List<Particle> _alive = [];
    private readonly SKPaint _paint = new() { IsAntialias = true };
    private SKRect _box;
    private float _owed;

    public ParticleStyle Style { get; set; } = style;
    public bool IsEmitting { get; private set; }
    public int Count => _alive.Count;

    public override SKRect Bounds => _box;

    public void Play()
    {
        IsEmitting = Style.PerSecond > 0;
        Emit(Style.Burst);
    }

    /// <summary>Those in the air live on.</summary>
    public void Stop() => IsEmitting = false;

    public void Clear()
    {
        _alive.Clear();
        _box = SKRect.Empty;
    }

    /// <param name="from">A point of local space, in place of the rectangle.</param>
    public void Emit(int count, Vector2? from = null)
    {
        Random chance = Object.App.Chance;
        for (int i = 0; i < count; i++)
        {
            (float sin, float cos) = float.SinCos(float.DegreesToRadians(Style.Direction.Draw(chance)));
            _alive.Add(new Particle
            {
                Position = from ?? (new Vector2(chance.NextSingle(), chance.NextSingle()) - Anchor.Centre) * Object.Size,
                Velocity = new Vector2(sin, -cos) * Style.Speed.Draw(chance),
                Angle = chance.Next(360),
                Spin = Style.SpinPerSecond.Draw(chance),
                Life = Style.LifeSeconds.Draw(chance),
                Radius = Style.Radius.Draw(chance),
                Color = Style.Colors[chance.Next(Style.Colors.Count)],
                Shape = Style.Shapes.Count > 0 ? Style.Shapes[chance.Next(Style.Shapes.Count)] : null,
            });
        }
    }

    protected override void Update()
    {
        float seconds = Object.App.Time.Delta;
        if (IsEmitting)
        {
            _owed += Style.PerSecond * seconds;
            Emit((int)_owed);
            _owed %= 1;
        }

        if (_alive.Count == 0)
            return;

        _box = SKRect.Empty;
        float speedKept = MathF.Exp(-Style.Drag * seconds);
        foreach (ref Particle particle in CollectionsMarshal.AsSpan(_alive))
        {
            particle.Age += seconds;
            particle.Velocity = particle.Velocity * speedKept + new Vector2(0, Style.Gravity * seconds);
            particle.Position += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
            var box = SKRect.Inflate(SKRect.Create(particle.Position, SKSize.Empty), particle.Radius, particle.Radius);
            _box = _box.IsEmpty ? box : SKRect.Union(_box, box);
        }

        _alive.RemoveAll(static particle => particle.Age >= particle.Life);
        if (_alive.Count == 0)
            Clear();
        Invalidate();

        // A steady trickle is scenery; only a burst needs every frame.
        if (!IsEmitting)
            Object.App.KeepAwake();
    }

    protected override void Draw(SKCanvas canvas)
    {
        foreach (ref readonly Particle particle in CollectionsMarshal.AsSpan(_alive))
        {
            float presence = Math.Clamp(MathF.Min(particle.Age / GrowSeconds, (1 - particle.Age / particle.Life) / Style.FadeShare), 0, 1);
            float radius = particle.Radius * (0.5f + presence / 2);
            _paint.Color = Faded(particle.Color.WithAlpha((byte)(particle.Color.Alpha * presence)));
            if (particle.Shape is null)
            {
                canvas.DrawCircle(particle.Position, radius, _paint);
                continue;
            }

            canvas.Save();
            canvas.Translate(particle.Position);
            canvas.RotateDegrees(particle.Angle);
            canvas.Scale(radius);
            canvas.DrawPath(particle.Shape, _paint);
            canvas.Restore();
        }
    }

    protected override void OnDisabled() => Clear();

    protected override void OnDestroyed() => _paint.Dispose();

    private struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Angle;
        public float Spin;
        public float Age;
        public float Life;
        public float Radius;
        public SKColor Color;
        public SKPath? Shape;
    }
}
