/*
 * Keeps the registered coin targets and picks the one that coins fly to.
 */
namespace Quorvanta.Game.Economy.Flight;

public sealed class CoinTargetRegistry : ICoinTargetRegistry
{
    // Newest first, because MaxBy keeps the first among equals.
    private readonly List<(SceneObject Target, int Priority)> _destinations = [];

    public void Register(SceneObject target, int priority)
    {
        // Registering again moves the target to the front with its new priority, without a
        // duplicate.
        UnRegister(target);
        _destinations.Insert(0, (target, priority));
    }

    public void UnRegister(SceneObject target) => _destinations.RemoveAll(entry => entry.Target == target);

    public bool TryGetPosition(out Vector2 position)
    {
        // Destroyed targets go first, so they cannot win; with none left the result is false and
        // the position zero.
        _destinations.RemoveAll(entry => entry.Target.IsDestroyed);
        position = _destinations.Count > 0 ? _destinations.MaxBy(entry => entry.Priority).Target.WorldCentre : Vector2.Zero;
        return _destinations.Count > 0;
    }
}
