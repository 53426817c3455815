namespace Quorvanta.Shell;

/// <summary>Decides at each gate whether the player sees a prompt, and which one: never more than one per pass.</summary>
public interface IFlowDirector
{
    /// <summary>Neither a panel nor an ad is up, no prompt is on its way, and no level is beginning or ending.</summary>
    bool IsQuiet { get; }

    void SetGate(GateState gate);

    /// <summary>The level, counted from 1, from which the flow may show; 1 if there is no such flow.</summary>
    int FirstLevelOf(string flowId);

    /// <summary>On the home screen, shows a waiting notification prize or push prompt now.</summary>
    void TryShowPendingNotification();

    /// <summary>On the home screen, shows a waiting progress recovery or forced gift now; a switch of accounts anywhere.</summary>
    void TryShowPendingRequiredFlow();

    /// <summary>During a level, shows the flow if it is due; true when its view is on its way.</summary>
    bool ReportFlow(string flowId);

    /// <summary>Like <see cref="ReportFlow(string)"/>, then lifts the element that the flow points at above its view.</summary>
    Task ReportFlow(string flowId, IFlowLayer flowLayer);
}
