namespace Quorvanta.Core.Tracking;

public interface IFirebaseAnalytics
{
    /// <param name="parameters">Each a string, a long or a double.</param>
    void LogEvent(string name, IReadOnlyDictionary<string, object> parameters);

    void SetUserId(string? userId);

    void SetUserProperty(string name, string value);

    void SetConsent(AnalyticsConsent consent);

    void SetAnalyticsCollectionEnabled(bool enabled);
}
