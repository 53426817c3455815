namespace Quorvanta.Engine;

/// <param name="Time">On the wall clock: ten in the morning stays ten, wherever the machine is carried.</param>
/// <param name="Icon">The name of a PNG in content/pictures; empty for none.</param>
/// <param name="IsOnlyForItsDay">Dropped if its day passes before it could be shown.</param>
public sealed record ScheduledNotification(
    string Id, string Title, string Body, string Payload, DateTime Time, string Icon = "", bool IsOnlyForItsDay = false);

/// <summary>Shows notifications after the game has ended. A click on one starts the program with an argument that names it.</summary>
public interface INotificationCentre
{
    /// <summary>False on a system where none could ever appear.</summary>
    bool CanShow { get; }

    /// <summary>Only keeps it: nothing runs and nothing appears before <see cref="Deliver"/>.</summary>
    void Schedule(ScheduledNotification notification);

    /// <summary>Has the schedule shown from now on, also what is added to it later, until it is cancelled.</summary>
    void Deliver();

    /// <summary>Also takes back those that are showing.</summary>
    void CancelAll();

    /// <summary>The payload of the scheduled notification that the program's arguments name, or null.</summary>
    string? FindOpenedPayload(IReadOnlyList<string> arguments);
}
