namespace Quorvanta.Game.Look;

/// <summary>Turns its object for as long as it is shown.</summary>
public sealed class Spinner : Component
{
    public float SecondsPerTurn { get; init; } = 1;

    protected override void OnEnabled() => Object.RotateBy(360, SecondsPerTurn, Ease.Linear).Looped().Unscaled().BoundTo(WhileEnabled);
}
