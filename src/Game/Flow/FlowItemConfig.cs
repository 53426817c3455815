namespace Quorvanta.Game.Flow;

/// <summary>One prompt, as written in <c>content/flows/flows.json</c>.</summary>
public sealed record FlowItemConfig
{
    /// <summary>Also the preference key of the day it was last shown, so it must never change.</summary>
    public string Id { get; set; } = "";

    public string ViewName { get; set; } = "";

    public OsType TargetOS { get; set; } = OsType.Both;

    /// <summary>The step handed to the view's <see cref="IFlowPhase"/>; empty for a view without steps.</summary>
    public string Phase { get; set; } = "";

    public bool HasPhase => Phase.Length > 0;

    public FlowRank Rank { get; set; }

    public GateState GateState { get; set; }

    /// <summary>At <see cref="GateState.HomeStart"/>: only when the player comes straight from a completed level.</summary>
    public bool WhenCompletedLevel { get; set; }

    public FlowShowRule ShowRule { get; set; }

    public RequirementType Requirement { get; set; }

    /// <summary>Counted from 1, against the player's best language.</summary>
    public int MinLevelToShow { get; set; }

    public int? MaxLevelToShow { get; set; }

    /// <summary>Within a rank, higher goes first.</summary>
    public int PriorityOrder { get; set; }

    public ConfigPrecondition Precondition { get; set; }

    public ExternalFlowType ExternalFlowType { get; set; }
}
