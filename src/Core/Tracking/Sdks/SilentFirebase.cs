/*
 * Answers for Firebase with one object, which TrackingSdks hands out as app, analytics and push
 * service alike. Each method writes its own name and its arguments to the call log under the
 * Firebase provider name; without a log, that step is skipped. No state is kept, so no call
 * depends on an earlier one.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>Passes its check, sends nothing, and has neither a push message nor a token to give.</summary>
internal sealed class SilentFirebase(CallLog? log) : IFirebaseApp, IFirebaseAnalytics, IPushMessaging
{
    private const string Service = AnalyticsRoutingPolicy.FirebaseProvider;

    /// <summary>
    /// The empty accessors keep no handler, so subscribing is allowed but the handler is never run.
    /// </summary>
    public event Action<IReadOnlyDictionary<string, string>>? MessageReceived { add { } remove { } }

    public event Action<string>? TokenReceived { add { } remove { } }

    public Task<DependencyStatus> CheckAndFixDependenciesAsync()
    {
        log?.Write(Service, nameof(CheckAndFixDependenciesAsync));
        return Task.FromResult(DependencyStatus.Available);
    }

    public void CreateDefaultApp() => log?.Write(Service, nameof(CreateDefaultApp));

    /// <summary>
    /// The failure travels in the returned task, so the call itself returns normally and the
    /// exception appears when the task is awaited.
    /// </summary>
    public Task<string> GetTokenAsync()
    {
        log?.Write(Service, nameof(GetTokenAsync));
        return Task.FromException<string>(new NotSupportedException("No push channel has given a token."));
    }

    public void LogEvent(string name, IReadOnlyDictionary<string, object> parameters) =>
        log?.Write(Service, nameof(LogEvent), ("name", name), ("parameters", parameters));

    public void SetUserId(string? userId) => log?.Write(Service, nameof(SetUserId), ("userId", userId));

    public void SetUserProperty(string name, string value) =>
        log?.Write(Service, nameof(SetUserProperty), ("name", name), ("value", value));

    public void SetConsent(AnalyticsConsent consent) => log?.Write(
        Service, nameof(SetConsent), ("analyticsStorage", consent.AnalyticsStorage), ("adStorage", consent.AdStorage),
        ("adUserData", consent.AdUserData), ("adPersonalization", consent.AdPersonalization));

    public void SetAnalyticsCollectionEnabled(bool enabled) =>
        log?.Write(Service, nameof(SetAnalyticsCollectionEnabled), ("enabled", enabled));
}
