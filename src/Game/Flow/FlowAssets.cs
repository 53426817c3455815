using System.Text.Json;

namespace Quorvanta.Game.Flow;

/// <summary>Makes the files under <c>content/flows</c> known to the asset loader.</summary>
public static class FlowAssets
{
    public const string FlowsAddress = "Flows";
    public const string SettingsAddress = "FlowDirectorSettings";

    public static FlowItemConfig[] ReadFlows(AssetLoader assets) =>
        JsonSerializer.Deserialize(assets.ReadBytes("flows/flows.json"), FlowJson.Default.FlowItemConfigArray)!;

    /// <summary>Builds the files' readers, which takes longer than reading them. For any thread.</summary>
    internal static void WarmUp() => _ = (FlowJson.Default.FlowItemConfigArray, FlowJson.Default.FlowDirectorSettings);

    /// <summary>Registers the flows and their settings. Flows that were registered earlier, as by a test, are kept.</summary>
    public static void Register(AssetLoader assets)
    {
        if (!assets.Has(FlowsAddress))
            assets.Register(FlowsAddress, () => ReadFlows(assets));
        assets.Register(
            SettingsAddress,
            () => JsonSerializer.Deserialize(assets.ReadBytes("flows/FlowDirectorSettings.json"), FlowJson.Default.FlowDirectorSettings)!);
    }
}
