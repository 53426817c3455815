/*
 * Adds only a delay to the base notification settings.
 */
namespace Quorvanta.Game.Configuration;

public sealed record LetterNotificationConfig : BaseNotificationConfig
{
    /// <summary>In hours.</summary>
    public double Delay { get; set; }
}
