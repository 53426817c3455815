namespace Quorvanta.Game.Flow;

/// <summary>What a prompt is for. Lower ranks go first.</summary>
public enum FlowRank
{
    Fix = 1,
    Tech,
    Give,
    Ask,
    Sell,
}
