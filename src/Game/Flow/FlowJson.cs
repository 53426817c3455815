using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Game.Flow;

[JsonSourceGenerationOptions(
    UseStringEnumConverter = true,
    ReadCommentHandling = JsonCommentHandling.Skip,
    UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow)]
[JsonSerializable(typeof(FlowItemConfig[]))]
[JsonSerializable(typeof(FlowDirectorSettings))]
internal sealed partial class FlowJson : JsonSerializerContext;
