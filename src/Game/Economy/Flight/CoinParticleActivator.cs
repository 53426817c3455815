namespace Quorvanta.Game.Economy.Flight;

/// <summary>Makes a counter's coin jump and throw sparks whenever a flying coin lands.</summary>
public sealed class CoinParticleActivator : Component
{
    private const float JumpScale = 1.22f;
    private const int SparksPerCoin = 5;

    private static readonly ParticleStyle Sparks = new()
    {
        Shapes = [TileShapes.Star8(0, 0, 1)],
        Colors = [Tokens.Color.Saffron, Tokens.Color.Halo, Tokens.Color.White],
        LifeSeconds = new(0.35f, 0.55f),
        Radius = new(6, 11),
        Speed = new(380, 560),
        SpinPerSecond = new(-240, 240),
        Drag = 4,
    };

    private ICoinRewardFeedback _coinRewardFeedback = null!;
    private Particles _sparks = null!;

    public void Construct(ICoinRewardFeedback coinRewardFeedback) => _coinRewardFeedback = coinRewardFeedback;

    protected override void Build()
    {
        // The sparks lie behind the coin and the number, which must stay readable while it counts up.
        _sparks = Object.Parent!.AddChild("Sparks").Add(new Particles(Sparks));
        _sparks.Object.SiblingIndex = 0;
    }

    protected override void OnEnabled() => _coinRewardFeedback.CoinReceived += Play;

    protected override void OnDisabled()
    {
        _coinRewardFeedback.CoinReceived -= Play;
        Object.KillTweens(complete: true);
        _sparks.Clear();
    }

    private void Play()
    {
        _sparks.Emit(SparksPerCoin, from: _sparks.Object.ToLocal(Object.WorldCentre));
        Object.KillTweens();
        Object.Scale = new Vector2(JumpScale);
        Object.ScaleTo(1, Tokens.Motion.Release.Seconds, Ease.OutQuad);
    }
}
