using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Notifications;

/// <summary>Local notifications. None are scheduled yet, so none ever opens the game.</summary>
[SuppressMessage("Performance", "CA1822", Justification = "Callers hold the service; it gains state with the first notification.")]
public sealed class NotificationController : Component
{
    public static NotificationController Instance => App.Service<NotificationController>();

    /// <summary>A letter notification opened the game and unlocked its level.</summary>
    public bool HasUnlockedLetter => false;

    /// <summary>Honours the notification that opened the game, when there is one.</summary>
    public void HandleNotifications()
    {
    }
}
