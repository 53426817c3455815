namespace Quorvanta.Game.Economy.Flight;

/// <summary>Offers its object as the coins' target for as long as it shows.</summary>
public sealed class CoinTargetAnchor : Component
{
    private ICoinTargetRegistry _targetRegistry = null!;

    public int Priority { get; init; }

    public void Construct(ICoinTargetRegistry targetRegistry) => _targetRegistry = targetRegistry;

    protected override void OnEnabled() => _targetRegistry.Register(Object, Priority);

    protected override void OnDisabled() => _targetRegistry.UnRegister(Object);
}
