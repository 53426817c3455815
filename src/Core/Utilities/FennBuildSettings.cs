using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Utilities;

/// <summary>
/// Which build this is, from a file that is edited by hand. The game reads its number and its type, which is the store that it is made for.
/// The defaults stand when the file is missing.
/// </summary>
public sealed partial class FennBuildSettings
{
    private const string ContentPath = "configuration/Build_Settings.json";

    public string LastBuildTime { get; set; } = "";

    public string ScriptingBackend { get; set; } = "";

    public string RepositoryVersion { get; set; } = "";

    public string BuildNumber { get; set; } = "-1";

    public string BuildType { get; set; } = "Unknown";

    public static FennBuildSettings Load(AssetLoader assets) => assets.FileExists(ContentPath)
        ? JsonSerializer.Deserialize(assets.ReadText(ContentPath), BuildSettingsJson.Default.FennBuildSettings) ?? new()
        : new();

    [JsonSerializable(typeof(FennBuildSettings))]
    private sealed partial class BuildSettingsJson : JsonSerializerContext;
}
