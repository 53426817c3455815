/*
 * Loads the flow list and its settings from the asset loader and answers queries by gate.
 * LoadConfig must have finished first, since until then the list is empty and queries find
 * nothing. Settings that fail to load are replaced by the fallback, whereas a failed flow list
 * throws.
 */
namespace Quorvanta.Game.Flow;

/// <summary>The flows in force, by gate and in the order in which they are considered.</summary>
public sealed class FlowConfig
{
    private FlowItemConfig[] _flows = [];

    public IReadOnlyList<FlowItemConfig> AllFlows => _flows;

    public static async Task<FlowDirectorSettings> LoadSettingsAsync()
    {
        try
        {
            using AssetHandle<FlowDirectorSettings> settings =
                await App.Current.Assets.LoadAsync<FlowDirectorSettings>(FlowAssets.SettingsAddress);
            return settings.Value ?? FlowDirectorSettings.Fallback;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            return FlowDirectorSettings.Fallback;
        }
    }

    public async Task LoadConfig()
    {
        using AssetHandle<FlowItemConfig[]> flows = await App.Current.Assets.LoadAsync<FlowItemConfig[]>(FlowAssets.FlowsAddress);
        // OrderBy is stable, so flows equal in rank and priority keep their order from the file.
        _flows = [.. flows.Value.OrderBy(flow => flow.Rank).ThenByDescending(flow => flow.PriorityOrder)];
    }

    public IReadOnlyList<FlowItemConfig> GetFlowsByGate(GateState gate) => [.. _flows.Where(flow => flow.GateState == gate)];

    public FlowItemConfig? GetFlowById(GateState gate, string flowId) =>
        Array.Find(_flows, flow => flow.GateState == gate && flow.Id == flowId);
}
