/*
 * Says why a Google request failed; None means that it did not.
 */
namespace Quorvanta.Game.Account;

public enum GoogleCloudLinkFailureReason { None, Canceled, Network, Google, PlayFab, AlreadyRegistered, Busy }
