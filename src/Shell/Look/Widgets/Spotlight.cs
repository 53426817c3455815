namespace Quorvanta.Shell.Look;

/// <summary>
/// Draws the eye to its object: light behind it, a gold ring around it, and a hand that keeps pointing from the stage's middle.
/// </summary>
public sealed class Spotlight(Outline outline) : Component
{
    private const float PointingAngle = 62;
    private const float Beckon = 26;

    private SceneObject _arm = null!;
    private SceneObject _hand = null!;

    protected override void Build()
    {
        Object.AddRing(outline).Object.SiblingIndex = 0;
        Object.AddHalo(190).Object.SiblingIndex = 0;
        _arm = Object.AddChild("Arm");
        _arm.KeepsDirection = true;
        _hand = _arm.AddHand();
        _hand.Rotation = -PointingAngle;
    }

    protected override void OnEnabled() =>
        Tween.Float(0, Beckon, 0.6f, x => _hand.Position = new Vector2(x, 0), Ease.InOutSine).Looped(kind: LoopKind.Yoyo)
            .BoundTo(WhileEnabled);

    protected override void OnResized()
    {
        float inwards = Object.WorldCentre.X < Stage.DesignWidth / 2 ? 1 : -1;
        _arm.LocalPosition = new Vector2(inwards * (Object.Width / 2 + Tokens.Space.S), 0);
        _arm.Scale = new Vector2(inwards, 1);
    }
}
