/*
 * Holds one switch for push notifications, off unless set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record PlayFabConfig
{
    public bool PushNotification { get; set; }
}
