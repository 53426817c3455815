/*
 * Separates a finished sign-in from a failure and from one awaiting the player's decision.
 */
namespace Quorvanta.Game.Account;

public enum GoogleCloudLinkState { Linked, RecoveryAvailable, Failed }
