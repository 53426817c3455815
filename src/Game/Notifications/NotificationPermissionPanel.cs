namespace Quorvanta.Game.Notifications;

/// <summary>The view "NotificationPermission": may the game send notifications while it is closed?</summary>
public sealed class NotificationPermissionPanel : QuestionPanel
{
    protected override void Build() => BuildQuestion(
        Icons.Notification, "NOTIF/PERMISSION/TITLE", "NOTIF/PERMISSION/QUESTION", "NOTIF/PERMISSION/YES", "NOTIF/PERMISSION/NO",
        escapeMeansNo: true);
}
