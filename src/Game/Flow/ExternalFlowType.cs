namespace Quorvanta.Game.Flow;

/// <summary>Marks a flow that has no view of its own and stands for an item handed to <see cref="IFlowSetter"/>.</summary>
public enum ExternalFlowType
{
    None,
    Gift,
    Bundle,
}
