namespace Quorvanta.Game.Account;

/// <summary>Keeps the place of the friends service in the start-up order. Friends need an account, so there are none yet.</summary>
public sealed class FriendController : Component;
