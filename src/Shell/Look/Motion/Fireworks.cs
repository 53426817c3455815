namespace Quorvanta.Game.Play;

/// <summary>Blooms of petals over the grid, one after another, for a finished level.</summary>
public sealed class Fireworks : Component
{
    private const float SecondsApart = 0.14f;

    /// <summary>As shares of the stage.</summary>
    private static readonly Vector2[] Places = [new(0.5f, 0.27f), new(0.22f, 0.18f), new(0.8f, 0.22f), new(0.3f, 0.42f), new(0.72f, 0.4f)];

    private readonly List<Particles> _blooms = [];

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

    protected override void Build()
    {
        Object.Sorting = new Sorting(SortingLayers.Content, 1);
        _blooms.AddRange(Places.Select(place => Object.AddChild("Bloom").At(place).Add(new Particles(Sparks.Twinkle))));
    }
}
