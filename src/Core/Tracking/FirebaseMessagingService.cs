/*
 * Connects the push channel to the game. Initialize waits for Firebase and announces it once;
 * StartListening then attaches a Listener, which brings messages and tokens to the main thread. A
 * message replaces the pending one in the shared State and is reported to analytics, and
 * TryConsumePendingNotification hands it out. The State owns the Listener and detaches it when
 * disposed.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Tracking;

/// <summary>Holds the latest push message until the home screen takes it, and passes the push token on. All on the main thread.</summary>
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

    /// <summary>Raised for every registration token, for the account to register.</summary>
    public static event Action<string>? TokenReceived
    {
        add => Shared.TokenReceived += value;
        remove => Shared.TokenReceived -= value;
    }

    public static bool IsInitialized => FirebaseRuntime.IsReady;

    private static State Shared => App.Shared<State>();

    public static void Initialize()
    {
        // Removed before it is added, so that repeated calls leave one subscription. It is in
        // place before the crash reporter starts, so a completion during that call is heard.
        FirebaseRuntime.InitializationCompleted -= HandleInitializationCompleted;
        FirebaseRuntime.InitializationCompleted += HandleInitializationCompleted;
        FirebaseCrashReporter.Initialize();
    }

    /// <summary>Nothing is heard before this, and it does nothing before Firebase is ready.</summary>
    public static void StartListening()
    {
        // Before Firebase is ready the call leaves no trace, so it has to be made again later.
        // Once a listener exists, further calls keep it.
        if (IsInitialized)
            Shared.Listener ??= new Listener(App.Current, App.Shared<TrackingSdks>().Push);
    }

    /// <summary>Fails when the device has no token.</summary>
    public static Task<string> GetTokenAsync() => App.Shared<TrackingSdks>().Push.GetTokenAsync();

    /// <summary>
    /// The right side is read before anything is assigned, so the caller gets the message and the
    /// store is emptied in one step. A second call gives false until another message arrives.
    /// </summary>
    public static bool TryConsumePendingNotification([NotNullWhen(true)] out IReadOnlyDictionary<string, string>? data)
    {
        (data, Shared.Pending) = (Shared.Pending, null);
        return data is not null;
    }

    /// <summary>
    /// The match is exact and minds the case: "Invite" gives "invitefriends", while "invite" or
    /// null gives "unknown".
    /// </summary>
    public static string GetNotificationTarget(string? notificationType) => notificationType switch
    {
        "Prize" => "reward",
        "OpenURL" => "external_url",
        "Invite" => "invitefriends",
        _ => AnalyticsText.Unknown,
    };

    private static void HandleInitializationCompleted(bool success)
    {
        // A failure leaves the flag unset, so a later success is still announced.
        if (!success || Shared.IsAnnounced)
            return;

        Shared.IsAnnounced = true;
        Shared.Initialized?.Invoke();
    }

    private static void HandleMessageReceived(Dictionary<string, string> data)
    {
        // A message without data clears the one that was waiting. Stored before the event below is
        // raised, so that a handler can consume it at once.
        Shared.Pending = data.Count > 0 ? data : null;
        if (data.Count > 0)
        {
            string? status = data.GetValueOrDefault("Status");
            ProductAnalytics.TrackNotificationReceived(status, GetNotificationTarget(status), "firebase");
        }

        Shared.PendingNotificationChanged?.Invoke(data.Count > 0);
    }

    private static void HandleTokenReceived(string token)
    {
        // Listeners run before the token is stored, so during the event Prefs still holds the
        // previous one. They should use the token they are given.
        Shared.TokenReceived?.Invoke(token);
        Prefs.RemoteMessageToken = token;
        MyDebug.Info("Received Firebase notification token");
    }

    /// <summary>Holds on to its game: the channel's threads know of none.</summary>
    private sealed class Listener : IDisposable
    {
        private readonly App _app;
        private readonly IPushMessaging _channel;

        public Listener(App app, IPushMessaging channel)
        {
            (_app, _channel) = (app, channel);
            // Subscribed after both fields are set, because a message may arrive on another thread
            // at once and needs the game.
            channel.MessageReceived += OnMessage;
            channel.TokenReceived += OnToken;
        }

        public void Dispose()
        {
            _channel.MessageReceived -= OnMessage;
            _channel.TokenReceived -= OnToken;
        }

        /// <summary>
        /// Copied on the channel's thread, before any posting, so the handler does not depend on
        /// the sender's dictionary staying unchanged.
        /// </summary>
        private void OnMessage(IReadOnlyDictionary<string, string> data) => OnMainThread(HandleMessageReceived, data.ToDictionary());

        private void OnToken(string token) => OnMainThread(HandleTokenReceived, token);

        /// <summary>
        /// Runs the handler directly on the main thread and posts it from any other, because the
        /// handlers use shared state without locks.
        /// </summary>
        private void OnMainThread<T>(Action<T> handle, T received)
        {
            if (_app.IsMainThread)
                handle(received);
            else
                _app.Post(() => handle(received));
        }
    }

    private sealed class State : IDisposable
    {
        public bool IsAnnounced { get; set; }

        public Listener? Listener { get; set; }

        public IReadOnlyDictionary<string, string>? Pending { get; set; }

        public Action? Initialized { get; set; }

        public Action<bool>? PendingNotificationChanged { get; set; }

        public Action<string>? TokenReceived { get; set; }

        /// <summary>
        /// Without this the channel would go on calling into a game that has ended, and its event
        /// would keep that game in memory.
        /// </summary>
        public void Dispose() => Listener?.Dispose();
    }
}
