/*
 * Decides whether one more optional prompt may be shown, and counts those that were. BeginPass
 * opens a round, Allows only asks, and Count must be called for a prompt to use up its share.
 * Required flows pass freely and are not counted.
 */
namespace Quorvanta.Game.Flow;

/// <summary>Counts the optional prompts of this run against the settings. A window left open overnight begins a new run.</summary>
internal sealed class FlowLimits
{
    private int _optional;
    private int _optionalInHome;
    private int _sell;
    private int _ask;
    private DateTime _day;

    public FlowDirectorSettings Settings { get; set; } = FlowDirectorSettings.Fallback;

    public void BeginPass()
    {
        // The home count starts afresh with each pass; the other three wait for a later day.
        _optionalInHome = 0;
        DateTime today = TimeController.GetCurrentTime(DateTimeKind.Local).Date;
        if (today > StoredMoment.Read(_day, today, day => _day = day))
            (_day, _optional, _sell, _ask) = (today, 0, 0, 0);
    }

    public bool Allows(FlowItemConfig flow, GateState gate)
    {
        if (flow.Requirement == RequirementType.Required)
            return true;
        // With a maximum of 2, counts of 0 and 1 pass and 2 blocks.
        if (Settings.HasLimitationOptionalFlowPerRunApp && _optional >= Settings.MaxOptionalFlowShowPerRunApp)
            return false;
        if (gate == GateState.HomeStart && Settings.HasLimitationOptionalFlowInHome
            && _optionalInHome >= Settings.MaxOptionalFlowShowInHome)
            return false;

        return flow.Rank switch
        {
            FlowRank.Ask => !Settings.HasLimitationAskFlowPerRunApp || _ask < Settings.MaxAskFlowShowPerRunApp,
            FlowRank.Sell => !Settings.HasLimitationSellFlowPerRunApp || _sell < Settings.MaxSellFlowShowPerRunApp,
            _ => true,
        };
    }

    public void Count(FlowItemConfig flow, GateState gate)
    {
        if (flow.Requirement == RequirementType.Required)
            return;

        // One prompt can raise several counters: a Sell flow at HomeStart adds to _optional,
        // _optionalInHome and _sell.
        _optional++;
        if (gate == GateState.HomeStart)
            _optionalInHome++;
        if (flow.Rank == FlowRank.Sell)
            _sell++;
        if (flow.Rank == FlowRank.Ask)
            _ask++;
    }
}
