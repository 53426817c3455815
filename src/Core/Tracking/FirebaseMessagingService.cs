using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Tracking;

/// <summary>Holds the latest push message until the home screen takes it.</summary>
public static class FirebaseMessagingService
{
    /// <summary>Raised once.</summary>
    public static event Action? Initialized
    {
        add => Shared.Initialized += value;
        remove => Shared.Initialized -= value;
    }

    /// <summary>Raised for every message, with whether it carries data.</summary>
    public static event Action<bool>? PendingNotificationChanged
    {
        add => Shared.PendingNotificationChanged += value;
        remove => Shared.PendingNotificationChanged -= value;
    }

    public static bool IsInitialized => FirebaseRuntime.IsReady;

    private static State Shared => App.Shared<State>();

    public static void Initialize()
    {
        FirebaseRuntime.InitializationCompleted -= HandleInitializationCompleted;
        FirebaseRuntime.InitializationCompleted += HandleInitializationCompleted;
        FirebaseCrashReporter.Initialize();
    }

    public static void StartListening() => Shared.IsListening = IsInitialized;

    /// <summary>Where a push channel delivers, on the main thread. Nothing is heard before <see cref="StartListening"/>.</summary>
    public static void HandleMessageReceived(IReadOnlyDictionary<string, string> data)
    {
        if (!Shared.IsListening)
            return;

        Shared.Pending = data.Count > 0 ? new Dictionary<string, string>(data) : null;
        if (data.Count > 0)
        {
            string? status = data.GetValueOrDefault("Status");
            ProductAnalytics.TrackNotificationReceived(status, GetNotificationTarget(status), "firebase");
        }

        Shared.PendingNotificationChanged?.Invoke(data.Count > 0);
    }

    public static bool TryConsumePendingNotification([NotNullWhen(true)] out IReadOnlyDictionary<string, string>? data)
    {
        (data, Shared.Pending) = (Shared.Pending, null);
        return data is not null;
    }

    public static string GetNotificationTarget(string? notificationType) => notificationType switch
    {
        "Prize" => "reward",
        "OpenURL" => "external_url",
        "Invite" => "invitefriends",
        _ => AnalyticsText.Unknown,
    };

    private static void HandleInitializationCompleted(bool success)
    {
        if (!success || Shared.IsAnnounced)
            return;

        Shared.IsAnnounced = true;
        Shared.Initialized?.Invoke();
    }

    private sealed class State
    {
        public bool IsAnnounced { get; set; }

        public bool IsListening { get; set; }

        public IReadOnlyDictionary<string, string>? Pending { get; set; }

        public Action? Initialized { get; set; }

        public Action<bool>? PendingNotificationChanged { get; set; }
    }
}
