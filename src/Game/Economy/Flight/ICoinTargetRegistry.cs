namespace Quorvanta.Game.Economy.Flight;

/// <summary>Knows the coin counters on the screen, and which of them the coins fly to.</summary>
public interface ICoinTargetRegistry
{
    void Register(SceneObject target, int priority);

    void UnRegister(SceneObject target);

    /// <summary>The target with the highest priority; among equals, the one registered last.</summary>
    bool TryGetPosition(out Vector2 position);
}
