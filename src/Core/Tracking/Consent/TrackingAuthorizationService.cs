namespace Quorvanta.Core.Tracking;

/// <summary>The system's own question about tracking, which comes before the consent form. A desktop has none: it ends at once.</summary>
public sealed class TrackingAuthorizationService : Component
{
    public const int NotDetermined = 0;

    public event Action<int>? OnAuthorizationDecided;

    public int LastATTStatus { get; private set; }

    public bool IsAuthorizationResolved { get; private set; }

    public void HandleAskingForATTAuthorization()
    {
        if (!IsAuthorizationResolved)
            CompleteAuthorization(NotDetermined);
    }

    private void CompleteAuthorization(int status)
    {
        (LastATTStatus, IsAuthorizationResolved) = (status, true);
        OnAuthorizationDecided?.Invoke(status);
    }
}
