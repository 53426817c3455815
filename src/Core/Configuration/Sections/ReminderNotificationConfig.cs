/*
 * Extends the shared notification fields with a delay, 0 unless set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record ReminderNotificationConfig : BaseNotificationConfig
{
    /// <summary>In hours.</summary>
    public double Delay { get; set; }
}
