using Quorvanta.Engine.Storage;

namespace Quorvanta.Game.Notifications;

/// <summary>What the game remembers of its notifications from one run to the next.</summary>
internal static class NotificationRecords
{
    private const string ActiveBatchIdKey = "localNotification.activeBatchId";
    private const string LastProcessedNotificationIdKey = "localNotification.lastProcessedId";
    private const string WaitingPrizesKey = "localNotification.waitingPrizes";
    private const string ScheduledRewardKeyPrefix = "localNotification.reward.";

    /// <summary>Only notifications of the last exit are honoured.</summary>
    public static string ActiveBatchId
    {
        get => Plain.GetString(ActiveBatchIdKey);
        set => Plain.SetString(ActiveBatchIdKey, value);
    }

    public static string LastProcessedId
    {
        get => Plain.GetString(LastProcessedNotificationIdKey);
        set => Plain.SetString(LastProcessedNotificationIdKey, value);
    }

    /// <summary>Opened and not yet paid, each with the coins and the words that it was opened with.</summary>
    public static IEnumerable<LocalNotificationPayload> WaitingPrizes
    {
        get => App.Current.Store.Encrypted.GetString(WaitingPrizesKey).Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(LocalNotificationPayload.Parse).OfType<LocalNotificationPayload>();
        set => App.Current.Store.Encrypted.SetString(WaitingPrizesKey, string.Join('\n', value.Select(prize => prize.ToJson())));
    }

    public static Preferences Plain => App.Current.Store.Plain;

    public static string GetScheduledRewardKey(string type, int configIndex) => $"{ScheduledRewardKeyPrefix}{type}.{configIndex}";
}
