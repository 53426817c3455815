/*
 * Adds a delay in hours to the shared notification fields.
 */
namespace Quorvanta.Core.Configuration;

public sealed record LetterNotificationConfig : BaseNotificationConfig
{
    /// <summary>In hours.</summary>
    public double Delay { get; set; }
}
