namespace Quorvanta.Desktop.Notifications;

/// <summary>The game's side of what a phone would do by itself: it keeps the schedule, and sets a <see cref="Delivery"/> going.</summary>
internal sealed class DesktopNotificationCentre(string dataFolder) : INotificationCentre
{
    private readonly ScheduleFile _schedule = new(dataFolder);
    private bool _isDelivering;

    public bool CanShow => SessionBus.Address is not null;

    // A time of the kind "local" would be written with its offset, and shifted when read in another zone.
    public void Schedule(ScheduledNotification notification)
    {
        // Elsewhere nothing would ever read it.
        if (OperatingSystem.IsLinux())
            _schedule.Add(notification with { Time = DateTime.SpecifyKind(notification.Time, DateTimeKind.Unspecified) });
    }

    public void Deliver()
    {
        if (_isDelivering)
            return;
        AutostartEntry.OfThisUser(dataFolder).Write();
        OwnProgram.StartDelivery(dataFolder);
        _isDelivering = true;
    }

    /// <summary>A running delivery sees the schedule go, and ends.</summary>
    public void CancelAll()
    {
        _isDelivering = false;
        _schedule.Delete();
        AutostartEntry.OfThisUser(dataFolder).Delete();
    }

    public string? FindOpenedPayload(IReadOnlyList<string> arguments) =>
        OwnProgram.OpenedNotificationId(arguments) is { } id ? _schedule.Read().Find(entry => entry.Id == id)?.Payload : null;
}
