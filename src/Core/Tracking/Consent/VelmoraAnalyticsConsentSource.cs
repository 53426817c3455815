using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Tracking;

public interface IAnalyticsConsentSource
{
    event Action<AnalyticsConsent>? ConsentChanged;

    void Start();

    /// <summary>False while nothing is known.</summary>
    bool TryGetCurrent([NotNullWhen(true)] out AnalyticsConsent? consent);
}

/// <summary>Turns the consent manager's decision into the consent of analytics, and remembers it for the start of the next run.</summary>
public sealed class VelmoraAnalyticsConsentSource(ConsentManager manager) : IAnalyticsConsentSource, IDisposable
{
    public event Action<AnalyticsConsent>? ConsentChanged;

    public void Start()
    {
        manager.OnAuthorizationDecided -= OnDecided;
        manager.OnAuthorizationDecided += OnDecided;
    }

    public bool TryGetCurrent([NotNullWhen(true)] out AnalyticsConsent? consent)
    {
        consent = manager.IsAuthorizationDecided() ? TakeDecision()
            : ConsentPreferences.LastConsentGranted is { } granted ? ToConsent(granted)
            : null;
        return consent is not null;
    }

    public void Dispose() => manager.OnAuthorizationDecided -= OnDecided;

    private static AnalyticsConsent ToConsent(bool granted) => granted ? AnalyticsConsent.Granted : AnalyticsConsent.Denied;

    private void OnDecided()
    {
        AnalyticsConsent consent = TakeDecision();
        ConsentChanged?.Invoke(consent);
    }

    private AnalyticsConsent TakeDecision()
    {
        bool granted = manager.IsGDPRConsentGranted();
        ConsentPreferences.Remember(granted);
        return ToConsent(granted);
    }
}
