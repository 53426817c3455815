namespace Quorvanta.Game.Account;

/// <summary>Keeps the place of the system's sign-in in the start-up order. No way of signing in is offered yet.</summary>
public sealed class AuthenticateController : Component
{
    private CancellationTokenSource? _wait;

    public static AuthenticateController Instance => App.Service<AuthenticateController>();

    /// <summary>Stops waiting for the browser: the sign-in ends as "canceled". Nothing happens when none is waiting.</summary>
    public void CancelSignIn()
    {
        _wait?.Cancel();
        _wait = null;
    }
}
