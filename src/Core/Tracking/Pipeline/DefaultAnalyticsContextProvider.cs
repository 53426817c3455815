namespace Quorvanta.Core.Tracking;

public interface IAnalyticsContextProvider
{
    /// <summary>The facts that every event carries.</summary>
    IReadOnlyDictionary<string, object>? GetContext();
}

/// <summary>The build, the device and its connection. Nothing here names the user or the machine.</summary>
public sealed class DefaultAnalyticsContextProvider : IAnalyticsContextProvider
{
    public const string EngineVersionKey = "dotnet_version";

    private const string NetworkKey = "network_type";

    private readonly App _app = App.Current;
    private readonly OrderedDictionary<string, object> _facts;
    private long _networkFrame = -1;

    public DefaultAnalyticsContextProvider() => _facts = new()
    {
        ["app_version"] = Fact(_app.Version),
        ["build_guid"] = Fact(_app.Device.BuildId),
        ["platform"] = DeviceFacts.Platform.ToLowerInvariant(),
        ["store"] = ResolveStore(Utils.GetBuildType()),
        ["system_language"] = Fact(_app.Device.Language).ToLowerInvariant(),
        [EngineVersionKey] = Environment.Version.ToString(),
        [NetworkKey] = AnalyticsText.Unknown,
        ["os_version"] = Fact(_app.Device.OperatingSystem),
        ["device_model"] = Fact(_app.Device.Model),
        ["device_type"] = Fact(_app.Device.DeviceClass).ToLowerInvariant(),
        ["analytics_sdk_version"] = "3",
    };

    public static string ResolveStore(string? buildType) => buildType?.Trim().ToLowerInvariant() switch
    {
        "appstore" => "app_store",
        "googleplay" => "google_play",
        "myket" => "myket",
        "cafebazaar" => "cafe_bazaar",
        _ => AnalyticsText.Unknown,
    };

    /// <summary>The same map every time: copy what is to be kept.</summary>
    public IReadOnlyDictionary<string, object> GetContext()
    {
        // Asking the system can take longer than all the rest of an event's way.
        if (_networkFrame != _app.Time.Frame)
            (_networkFrame, _facts[NetworkKey]) = (_app.Time.Frame, _app.IsNetworkReachable ? "wifi" : "offline");
        return _facts;
    }

    // One fact that fails validation would take every event with it.
    private static string Fact(string? text) => string.IsNullOrWhiteSpace(text)
        ? AnalyticsText.Unknown
        : AnalyticsText.Cut(text.Trim(), AnalyticsValidator.MaxStringValueLength);
}
