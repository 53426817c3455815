namespace Quorvanta.Game.Notifications;

public enum NotificationPermission
{
    NotRequested,
    Allowed,
    Denied,
    NotificationsBlockedForApp,
}

/// <summary>The game's one door to the system's notifications. Without the player's yes, what is sent is kept and never shown.</summary>
public sealed class LocalNotificationService(IUiManager uiManager, HomeQuestions questions)
{
    /// <summary>Set to true or false, it stands in place of the player's answer.</summary>
    public const string AnswerSetting = "Notifications.Allowed";

    private const string AnswerKey = "localNotification.allowed";

    public static NotificationPermission Permission => !Centre.CanShow ? NotificationPermission.NotificationsBlockedForApp : Answer switch
    {
        true => NotificationPermission.Allowed,
        false => NotificationPermission.Denied,
        null => NotificationPermission.NotRequested,
    };

    private static INotificationCentre Centre => App.Current.Platform.Notifications;

    private static bool? Answer => bool.TryParse(App.Current.Settings.Get(AnswerSetting), out bool set) ? set
        : NotificationRecords.Plain.HasKey(AnswerKey) ? NotificationRecords.Plain.GetBool(AnswerKey) : null;

    public static void SendNotification(ScheduledNotification notification)
    {
        Centre.Schedule(
            notification with { Title = FormatNotificationText(notification.Title), Body = FormatNotificationText(notification.Body) });

        // A failure to start the delivery is only logged: the notification is scheduled, so the caller must still record its reward.
        if (Permission == NotificationPermission.Allowed)
            Guard.Run(Centre.Deliver, failure => MyDebug.LogError($"The delivery of notifications did not start: {failure}"));
    }

    public static void CancelAllNotifications() => Centre.CancelAll();

    /// <summary>The payload of the notification that the arguments name, or null.</summary>
    public static string? AppWasOpenFromNotification(IReadOnlyList<string> arguments) => Centre.FindOpenedPayload(arguments);

    /// <summary>Gives a text the digits and the direction of the game's language, of which the desktop knows nothing.</summary>
    public static string FormatNotificationText(string text)
    {
        if (text == "")
            return text;
        if (!LanguageHandler.IsCurrentLanguageRtl)
            return $"\u2066{text}\u2069";

        char zero = App.Current.Stage.Digits == Digits.Arabic ? '٠' : '۰';
        return $"\u2067{string.Concat(text.Select(c => char.IsAsciiDigit(c) ? (char)(zero + c - '0') : c))}\u2069";
    }

    /// <summary>Once per run. Asks a player who has not answered yet, as soon as a level has been won.</summary>
    public async Task RequestPermissionAsync(CancellationToken cancellation)
    {
        if (Permission == NotificationPermission.NotificationsBlockedForApp)
            MyDebug.Info("Notifications are blocked: this system has no session bus to show them through.");
        if (Permission != NotificationPermission.NotRequested)
            return;

        // The stored level is looked at once a visit, not in every frame.
        while (true)
        {
            await Wait.Until(() => uiManager.CurrentMain == ViewNames.Home, cancellation);
            if (Prefs.MaxUnlockedLevel > 0)
                break;
            await Wait.Until(() => uiManager.CurrentMain != ViewNames.Home, cancellation);
        }

        questions.Ask(ViewNames.NotificationPermission, isAllowed =>
        {
            NotificationRecords.Plain.SetBool(AnswerKey, isAllowed);
            MyDebug.Info($"The player has answered about notifications: {Permission}.");
        });
    }
}
