namespace Quorvanta.Game.Play;

/// <summary>A part of a play screen that the other parts can reach through the <see cref="GameplaySession"/> while it is enabled.</summary>
public abstract class GameplayView : Component
{
    protected GameplaySession Session { get; private set; } = null!;

    public void Construct(GameplaySession session) => Session = session;

    protected override void OnEnabled() => Session.Register(this);

    protected override void OnDisabled() => Session.Unregister(this);
}
