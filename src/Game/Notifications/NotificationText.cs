namespace Quorvanta.Game.Notifications;

/// <summary>A notification's words in the player's language.</summary>
internal sealed record NotificationText(string Title, string Body)
{
    /// <param name="parameter">Goes into the body; a title takes none.</param>
    /// <returns>Null when the entry names no texts, or names one that this version of the game lacks.</returns>
    public static NotificationText? Of(BaseNotificationConfig entry, object? parameter)
    {
        if (string.IsNullOrWhiteSpace(entry.Title) || string.IsNullOrWhiteSpace(entry.Message))
        {
            MyDebug.LogError($"TryGetNotificationLocalization: Invalid keys. Title='{entry.Title}', Body='{entry.Message}'");
            return null;
        }

        LocalizeKey title = entry.Title, body = entry.Message;
        if (new[] { title.Table, title.Key, body.Table, body.Key }.Any(string.IsNullOrWhiteSpace))
            return null;

        if (new[] { title, body }.Any(key => string.IsNullOrWhiteSpace(LocalizationUtils.FindLocalizedString(key))))
        {
            MyDebug.LogWarning($"This version has no text for the notification '{title}' with '{body}'");
            return null;
        }

        try
        {
            return new NotificationText(LocalizationUtils.GetLocalizedString(title), parameter is null
                ? LocalizationUtils.GetLocalizedString(body)
                : LocalizationUtils.GetLocalizedStringWithParameters(body, parameter));
        }
        catch (FormatException e)
        {
            MyDebug.LogError($"Notification localization failed. Title='{entry.Title}', Body='{entry.Message}'. {e}");
            return null;
        }
    }
}
