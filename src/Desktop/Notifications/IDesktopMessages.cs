namespace Quorvanta.Desktop.Notifications;

/// <param name="Service">Who shows it: a service that has been restarted gives the same numbers out again, to other programs.</param>
internal readonly record struct ShownMessage(string Service, uint Number);

/// <summary>The session's notification service.</summary>
internal interface IDesktopMessages
{
    /// <summary>A message of any program was clicked (true) or closed (false). Comes from any thread.</summary>
    event Action<ShownMessage, bool>? Answered;

    /// <returns>Null when nobody would show it.</returns>
    Task<ShownMessage?> TryShowAsync(ScheduledNotification notification);

    Task TakeBackAsync(ShownMessage message);
}
