namespace Quorvanta.Game.Flow;

public enum RequirementType
{
    Required,

    /// <summary>Counts against the limits of <see cref="FlowDirectorSettings"/>.</summary>
    Optional,
}
