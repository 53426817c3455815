using System.Text.Json.Nodes;

namespace Quorvanta.Headless;

/// <summary>One line of the call log: what an outside analytics service was told.</summary>
public sealed record SdkCall(string Service, string Call, JsonNode Line)
{
    /// <summary>The name of the event that the call carries, as far as the service has one; null for every other call.</summary>
    public string? Event => Call switch
    {
        "LogEvent" or "ReportEvent" => this["name"],
        "NewDesignEvent" => this["eventId"],
        "NewProgressionEvent" => $"progression:{this["status"]}",
        "NewResourceEvent" => $"resource:{this["flow"]}",
        "NewAdEvent" => $"ad:{this["action"]}",
        _ => null,
    };

    /// <summary>The event's properties, in the service's own shape.</summary>
    public JsonObject Properties => (Line["parameters"] ?? Line["fields"] ?? JsonNode.Parse(this["json"] ?? "{}"))!.AsObject();

    public string? this[string argument] => Line[argument]?.ToString();

    /// <summary>The call and its plain arguments: "SetUserProperty app_language fa".</summary>
    public override string ToString() => string.Join(' ', Line.AsObject().Skip(1).Select(member => member.Value).OfType<JsonValue>());
}

public static class SdkCalls
{
    public const string FileName = "sdk-calls.jsonl";

    extension(TestMachine machine)
    {
        /// <summary>From the next start on.</summary>
        public TestMachine RecordSdkCalls()
        {
            machine.Settings.With(CallLog.Setting, FileName);
            return machine;
        }

        /// <summary>Of all the recorded runs, oldest first.</summary>
        public IReadOnlyList<SdkCall> CallsTo(string? service = null) =>
            [.. Read(machine.DataFolder).Where(call => service is null || call.Service == service)];
    }

    /// <summary>A game that is running may be in the middle of a line, which is left out.</summary>
    public static IEnumerable<SdkCall> Read(string dataFolder)
    {
        string path = Path.Combine(dataFolder, FileName);
        if (!File.Exists(path))
            return [];

        using var file = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        return file.ReadToEnd().Split('\n').SkipLast(1).Select(line => JsonNode.Parse(line)!)
            .Select(line => new SdkCall((string)line["service"]!, (string)line["call"]!, line));
    }
}
