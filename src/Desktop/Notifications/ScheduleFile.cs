/*
 * Keeps two JSON files in the data folder, one with the schedule and one with the time at which
 * each id was shown. Both are read through one method that turns a missing, oversized or damaged
 * file into null, which the callers turn into an empty collection. Writing replaces a file as a
 * whole, so Add reads the schedule, appends to it and writes all of it back; adds must therefore
 * come one after another.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Desktop.Notifications;

/// <summary>
/// The schedule, which the game writes, and beside it the times of showing, which the delivery writes. Neither waits for the other.
/// </summary>
internal sealed partial class ScheduleFile(string dataFolder)
{
    public const string FileName = "notifications.json";

    /// <summary>
    /// 1,048,576 bytes: a file of just that length is still read, one byte more counts as empty.
    /// </summary>
    private const int MostBytes = 1 << 20;

    private readonly string _schedule = Path.Combine(dataFolder, FileName);
    private readonly string _shown = Path.Combine(dataFolder, "notifications-shown.json");

    /// <summary>
    /// OfType drops null elements, which a damaged array may hold.
    /// </summary>
    public List<ScheduledNotification> Read() => Read(_schedule, json => JsonSerializer.Deserialize(json, Json.Default.Entries))
        is { } entries ? [.. entries.OfType<ScheduledNotification>()] : [];

    public void Add(ScheduledNotification notification) =>
        AtomicFile.Write(_schedule, JsonSerializer.SerializeToUtf8Bytes([.. Read(), notification], Json.Default.Entries));

    public Dictionary<string, DateTime> ReadShown() => Read(_shown, json => JsonSerializer.Deserialize(json, Json.Default.Times)) ?? [];

    public void WriteShown(Dictionary<string, DateTime> shown) =>
        AtomicFile.Write(_shown, JsonSerializer.SerializeToUtf8Bytes(shown, Json.Default.Times));

    /// <summary>
    /// Both go together: a time of showing left behind would make a later entry with the same id
    /// count as shown.
    /// </summary>
    public void Delete()
    {
        foreach (string path in new[] { _schedule, _shown }.Where(File.Exists))
            File.Delete(path);
    }

    /// <summary>A file that is missing or damaged holds nothing.</summary>
    private static T? Read<T>(string path, Func<byte[], T?> parse) where T : class
    {
        try
        {
            return new FileInfo(path) is { Exists: true, Length: <= MostBytes } ? parse(File.ReadAllBytes(path)) : null;
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    [JsonSourceGenerationOptions(WriteIndented = true, RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
    [JsonSerializable(typeof(ScheduledNotification[]), TypeInfoPropertyName = "Entries")]
    [JsonSerializable(typeof(Dictionary<string, DateTime>), TypeInfoPropertyName = "Times")]
    private sealed partial class Json : JsonSerializerContext;
}
