namespace Quorvanta.Shell;

/// <summary>Coins promised by a local notification. The record pays nothing: its producer does, in <paramref name="onClaim"/>.</summary>
public sealed class NotificationPrizeFlowModel(
    string notificationId, string message, int prizeValue, Action? onClaim, Action? onPresentationFailed, bool canDismiss)
{
    public string NotificationId => notificationId;

    public string Message => message;

    public int PrizeValue => prizeValue;

    public bool CanDismiss => canDismiss;

    public void Claim() => onClaim?.Invoke();

    public void ReportPresentationFailed() => onPresentationFailed?.Invoke();
}
