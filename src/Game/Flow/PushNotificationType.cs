/*
 * Sorts push messages: a newly set one replaces those waiting, except Prize.
 */
namespace Quorvanta.Game.Flow;

public enum PushNotificationType
{
    Prize,
    OpenUrl,
    Invite,
}
