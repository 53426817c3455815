/*
 * Shows a coin prize as a picture, an amount and a glow. SetupReward fills in the first two before
 * the prize is seen, while the glow waits for ShowParticle, so that it can start after the entry
 * animation. Disabling stops the glow, and enabling only refreshes the outline colour.
 */
namespace Quorvanta.Game.Rewards;

/// <summary>A heap of coins with its amount below it.</summary>
public sealed class ElementReward : Component
{
    private const float HeapSize = 560;

    private LargePicture _rewardIcon = null!;
    private Text _rewardCount = null!;
    private Particles _glowParticle = null!;

    /// <summary>The heap grows with the amount.</summary>
    public void SetupReward(int rewardCount)
    {
        _rewardCount.Value = LocalizationUtils.FormatGain(rewardCount);
        // The upper bounds are exclusive: 99 gives coins-2, 100 and 299 give coins-3, and 300
        // gives coins-4. Zero also lands in the smallest heap.
        _rewardIcon.Picture = rewardCount switch
        {
            < 100 => "coins-2",
            < 300 => "coins-3",
            _ => "coins-4",
        };
    }

    public void ShowParticle() => _glowParticle.Play();

    protected override void Build()
    {
        _rewardIcon = Object.AddLargePicture("coins-2", HeapSize).At(Anchor.Centre, 0, -70);
        _rewardCount = Object.AddLabel("Amount", null, Tokens.Type.Logo, Tokens.Color.White).At(Anchor.Centre, 0, 270);
        _rewardCount.OutlineWidth = 10;
        ParticleStyle glow = Sparks.Twinkle with
        {
            Burst = 6,
            PerSecond = 9,
            Speed = new Spread(10, 50),
            Radius = new Spread(9, 20),
            LifeSeconds = new Spread(0.7f, 1.2f),
            Drag = 0,
        };
        _glowParticle = Object.AddChild("Glow").Sized(HeapSize, HeapSize * 0.7f).At(Anchor.Centre, 0, -60).Add(new Particles(glow));
    }

    // White alone would drown in the light behind the prize.
    protected override void OnEnabled() => _rewardCount.OutlineColor = ThemeHandler.Season.Accent.Lip;

    protected override void OnDisabled() => _glowParticle.Stop();
}
