namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>One star, earned or still missing, with the ring that bursts from behind it.</summary>
public sealed class ChallengeStar : Component
{
    private const string Earned = "star-full";
    private const string Missing = "star-empty";

    private Image _picture = null!;
    private SceneObject? _ring;

    public bool IsOn { get; private set; }

    /// <summary>What turns and swells when the star lands. The object itself keeps its place.</summary>
    public SceneObject Body => _picture.Object;

    public void Show(bool isOn)
    {
        IsOn = isOn;
        _picture.Show(isOn ? Earned : Missing);
        DailyChallengeMotion.Rest(Body).Alpha = 1;
    }

    public void Ring(float endScale)
    {
        _ring ??= Object.AddPicture(Earned, Object.Width).Object;
        (_ring.Name, _ring.SiblingIndex) = ("Ring", 0);
        DailyChallengeMotion.Ripple(_ring, fromScale: 1, endScale, alpha: 0.7f, seconds: 0.45f);
    }

    protected override void Build() => _picture = Object.AddPicture(Missing, Object.Width);
}
