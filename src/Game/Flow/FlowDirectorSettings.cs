namespace Quorvanta.Game.Flow;

/// <summary>How many optional prompts a player has to bear. A new instance limits nothing.</summary>
public sealed record FlowDirectorSettings
{
    /// <summary>What holds when the settings file cannot be read.</summary>
    public static FlowDirectorSettings Fallback => new()
    {
        HasLimitationOptionalFlowPerRunApp = true,
        MaxOptionalFlowShowPerRunApp = 2,
        HasLimitationOptionalFlowInHome = true,
        MaxOptionalFlowShowInHome = 1,
        HasLimitationSellFlowPerRunApp = true,
        MaxSellFlowShowPerRunApp = 1,
    };

    public bool HasLimitationOptionalFlowPerRunApp { get; init; }
    public int MaxOptionalFlowShowPerRunApp { get; init; }
    public bool HasLimitationOptionalFlowInHome { get; init; }
    public int MaxOptionalFlowShowInHome { get; init; }
    public bool HasLimitationSellFlowPerRunApp { get; init; }
    public int MaxSellFlowShowPerRunApp { get; init; }
    public bool HasLimitationAskFlowPerRunApp { get; init; }
    public int MaxAskFlowShowPerRunApp { get; init; }
}
