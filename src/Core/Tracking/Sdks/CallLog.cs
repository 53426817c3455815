using System.Text;

namespace Quorvanta.Core.Tracking;

/// <summary>Shows what the outside services would be told: a line of JSON for each call, in the file that a setting names.</summary>
public sealed class CallLog
{
    /// <summary>A relative path lies in the data folder.</summary>
    public const string Setting = "Analytics.CallLogFile";

    private readonly Lock _gate = new();
    private readonly string _path;
    private readonly GameConsole _console;
    private bool _hasFailed;

    private CallLog(string path, GameConsole console) => (_path, _console) = (path, console);

    internal static CallLog? Open(App app) =>
        app.Settings.Get(Setting).Trim() is { Length: > 0 } file ? new CallLog(Path.Combine(app.DataFolder, file), app.Console) : null;

    internal void Write(string service, string call, params (string Name, object? Value)[] arguments)
    {
        (string Name, object? Value)[] members = [("service", service), ("call", call), .. arguments];
        string line = AnalyticsJson.Serialize(members.Select(member => KeyValuePair.Create(member.Name, member.Value!)));
        lock (_gate)
        {
            try
            {
                File.AppendAllBytes(_path, Encoding.UTF8.GetBytes(line + "\n"));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                if (!_hasFailed)
                    _console.Warning($"[Velmora.Analytics] The call log cannot be written: {e.Message}");
                _hasFailed = true;
            }
        }
    }
}
