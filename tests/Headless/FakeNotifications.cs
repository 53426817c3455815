namespace Quorvanta.Headless;

/// <summary>A schedule that outlives the game and shows nothing.</summary>
public sealed class FakeNotifications : INotificationCentre
{
    private const string Option = "--notification=";

    /// <summary>Off, as on a machine without a session bus: the game then does not ask for permission.</summary>
    public bool CanShow { get; set; }

    public List<ScheduledNotification> Scheduled { get; } = [];

    public bool IsDelivering { get; private set; }

    /// <summary>What the program is started with when the notification is clicked.</summary>
    public static string[] ClickOn(ScheduledNotification notification) => [Option + notification.Id];

    public void Schedule(ScheduledNotification notification) => Scheduled.Add(notification);

    public void Deliver() => IsDelivering = true;

    public void CancelAll()
    {
        Scheduled.Clear();
        IsDelivering = false;
    }

    public string? FindOpenedPayload(IReadOnlyList<string> arguments) =>
        Scheduled.Find(notification => arguments.Contains(Option + notification.Id))?.Payload;
}
