/*
 * Holds the push notification switch, off unless the section turns it on.
 */
namespace Quorvanta.Game.Configuration;

public sealed record PlayFabConfig
{
    public bool PushNotification { get; set; }
}
