namespace Quorvanta.Game.Account;

/// <summary>Keeps the place of the system's sign-in in the start-up order. No way of signing in is offered yet.</summary>
public sealed class AuthenticateController : Component;
