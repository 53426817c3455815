namespace Quorvanta.Core.Tracking;

/// <summary>Knows whether the player has to be asked about their privacy, and asks. Completions may come on any thread.</summary>
public interface IConsentService
{
    bool IsFormRequired { get; }

    bool RegulationApplies { get; }

    bool CanShowAds { get; }

    void EnableDebugLogging();

    void SetDebugMode(string testDeviceId, bool isOn);

    void Initialize(Action onInitialized);

    void ShowForm(Action onAnswered);

    void SetChildDirected(bool isChildDirected);
}
