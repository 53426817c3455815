/*
 * Gathers the notification settings by kind: lists where several are allowed, single entries that
 * may be null elsewhere.
 */
namespace Quorvanta.Core.Configuration;

public sealed record NotificationsConfig
{
    public List<CoinNotificationConfig> CoinNotification { get; set; } = [];
    public List<LetterNotificationConfig> LetterNotification { get; set; } = [];
    public DailyStrikeNotificationConfig? DailyStrikeNotification { get; set; }
    public List<ReminderNotificationConfig> ReminderNotification { get; set; } = [];
    public BaseNotificationConfig? UpdateNotification { get; set; }
    public BaseNotificationConfig? OccasionalNotification { get; set; }

    /// <summary>
    /// An empty list becomes null, so callers test for null, not Count. Otherwise they get the
    /// stored list itself, not a copy.
    /// </summary>
    public List<LetterNotificationConfig>? GetLetterNotification() => LetterNotification.Count > 0 ? LetterNotification : null;
}
