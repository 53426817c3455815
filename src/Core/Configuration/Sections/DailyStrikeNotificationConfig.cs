/*
 * Adds a time and its format, both unparsed text, to the shared notification fields.
 */
namespace Quorvanta.Core.Configuration;

public sealed record DailyStrikeNotificationConfig : BaseNotificationConfig
{
    public string Time { get; set; } = "";
    public string TimeFormat { get; set; } = "";
}
