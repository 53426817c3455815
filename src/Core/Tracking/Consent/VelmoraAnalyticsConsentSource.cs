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
        consent = manager.IsAuthorizationDecided() ? TakeDecision() : RememberedDecision();
        return consent is not null;
    }

    public void Dispose() => manager.OnAuthorizationDecided -= OnDecided;

    /// <summary>What was granted in a region where nobody is asked does not answer a form that is due now.</summary>
    private AnalyticsConsent? RememberedDecision() => ConsentPreferences.LastConsentGranted switch
    {
        true when manager.IsGDPRConsentGranted() => AnalyticsConsent.Granted,
        false => AnalyticsConsent.Denied,
        _ => null,
    };

    private void OnDecided()
    {
        AnalyticsConsent consent = TakeDecision();
        ConsentChanged?.Invoke(consent);
    }

    private AnalyticsConsent TakeDecision()
    {
        bool granted = manager.IsGDPRConsentGranted();
        ConsentPreferences.Remember(granted);
        return granted ? AnalyticsConsent.Granted : AnalyticsConsent.Denied;
    }
}
