namespace Quorvanta.Shell.Look;

/// <summary>Blooms of petals, one after another: for a finished level, for a gift.</summary>
public sealed class Fireworks : Component
{
    private const float SecondsApart = 0.14f;

    /// <summary>As shares of the stage.</summary>
    private static readonly Vector2[] Places = [new(0.5f, 0.27f), new(0.22f, 0.18f), new(0.8f, 0.22f), new(0.3f, 0.42f), new(0.72f, 0.4f)];

    private readonly List<Particles> _blooms = [];

    /// <summary>The last of the blooms has opened.</summary>
    public bool IsInFullBloom => _blooms[^1].Count > 0;

    public void Play()
    {
        ParticleStyle style = Sparks.Firework(ThemeHandler.Season);
        foreach ((int index, Particles bloom) in _blooms.Index())
        {
            bloom.Clear();
            bloom.Style = style;
            Timer.Schedule(this, index * SecondsApart, bloom.Play);
        }

        Sound.Instance.Play(Sound.Others.Firework);
    }

    protected override void Build() =>
        _blooms.AddRange(Places.Select(place => Object.AddChild("Bloom").At(place).Add(new Particles(Sparks.Twinkle))));
}
