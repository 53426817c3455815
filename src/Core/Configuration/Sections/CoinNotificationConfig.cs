/*
 * Adds a coin amount and a delay to the shared notification fields.
 */
namespace Quorvanta.Core.Configuration;

public sealed record CoinNotificationConfig : BaseNotificationConfig
{
    public int Coin { get; set; }

    /// <summary>In hours.</summary>
    public double Delay { get; set; }
}
