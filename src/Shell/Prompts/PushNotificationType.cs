/*
 * Tells which extras TryCreate fills: PrizeValue for Prize, Link for OpenUrl.
 */
namespace Quorvanta.Shell;

public enum PushNotificationType
{
    Prize,
    OpenUrl,
    Invite,
}
