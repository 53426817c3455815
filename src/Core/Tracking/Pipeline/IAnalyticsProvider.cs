namespace Quorvanta.Core.Tracking;

/// <summary>Events wait for a provider in the first two states, reach it when it is ready, and are dropped in the last two.</summary>
public enum AnalyticsProviderState { NotInitialized, Initializing, Ready, Disabled, Failed }

/// <summary>Carries events to one service, on the main thread. Until it is told otherwise, it takes consent as denied.</summary>
public interface IAnalyticsProvider
{
    string Name { get; }

    AnalyticsProviderState State { get; }

    void Initialize();

    void Track(AnalyticsEvent analyticsEvent);

    void SetUserId(string? userId);

    void SetUserProperty(string name, string value);

    void SetConsent(AnalyticsConsent consent);

    void Flush();

    void Shutdown();
}
