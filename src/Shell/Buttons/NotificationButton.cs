namespace Quorvanta.Shell;

/// <summary>A button that can wear a badge. It brings its own unless it is given one.</summary>
public abstract class NotificationButton : MyButton
{
    public Badge Notification { get; set; } = null!;

    /// <summary>The screen that holds the button: "Home" or "Gameplay", say.</summary>
    public string ParentView { get; init; } = "";

    public bool IsNotificationVisible => Notification.Object.ActiveSelf;

    public string CurrentNotificationText => Notification.Label.Value;

    public void ShowNotification(string notificationText)
    {
        Notification.Label.Value = notificationText;
        Notification.Object.SetActive(true);
    }

    public void HideNotification() => Notification.Object.SetActive(false);

    protected override void Build()
    {
        base.Build();
        Notification ??= (Object.Find<TapArea>()?.Body ?? Object).AddBadge();
        HideNotification();
    }

    protected void SetAttention(bool hasNews)
    {
        if (hasNews)
            ShowNotification("!");
        else
            HideNotification();
    }
}
