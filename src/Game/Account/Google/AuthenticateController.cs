using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Game.Account;

/// <summary>Gets a Google ID token from the player, through the system's browser. It keeps no token, and logs none.</summary>
public sealed class AuthenticateController : Component
{
    private IUiManager _uiManager = null!;
    private Request? _pending;

    public static AuthenticateController Instance => App.Service<AuthenticateController>();

    /// <summary>From the request until the token or the failure is here.</summary>
    public bool IsSigningIn => _pending is not null;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>One of the callbacks runs, once, unless the game ends first.</summary>
    /// <param name="interactive">Without the player there is no token to be had on a desktop.</param>
    public void AuthenticateWithGoogleIdToken(bool interactive, Action<string> onSuccess, Action<GoogleSignInError> onError)
    {
        MyDebug.Info($"[GoogleOIDC] Credential request started. interactive={interactive}.");
        if (_pending is not null)
        {
            MyDebug.LogWarning("[GoogleOIDC] An unfinished credential request was superseded by a newer request.");
            Fail(_pending, new GoogleSignInError("superseded", "A newer Google sign-in request replaced this request."));
        }

        Request request = _pending = new Request(onSuccess, onError, new CancellationTokenSource());
        if (interactive)
            SignInAsync(request).Forget();
        else
            Fail(request, new GoogleSignInError("interaction_required", "Signing in needs the browser."));
    }

    /// <summary>Stops waiting for the browser: the sign-in ends as "canceled". Nothing happens when none is waiting.</summary>
    public void CancelSignIn()
    {
        if (_pending is not null)
            Fail(_pending, new GoogleSignInError(GoogleSignInError.Canceled, "The sign-in was given up."));
    }

    /// <summary>No Google account is remembered between sign-ins, so this only cancels a sign-in that is still waiting.</summary>
    public void ClearGoogleCredentialState()
    {
        MyDebug.Info("[GoogleOIDC] Clearing the platform Google account state.");
        CancelSignIn();
    }

    protected override void OnDestroyed() => TryEnd(_pending);

    private static string Fingerprint(string? subject) => string.IsNullOrWhiteSpace(subject)
        ? "unavailable"
        : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(subject)), 0, 6);

    private async Task SignInAsync(Request request)
    {
        try
        {
            BrowserSignIn.Outcome outcome = await BrowserSignIn.RunAsync(_uiManager, request.Wait.Token);
            if (outcome.Error is { } error)
            {
                Fail(request, error);
            }
            else if (TryEnd(request))
            {
                MyDebug.Info($"[GoogleOIDC] Google ID token received successfully. identityFingerprint={Fingerprint(outcome.Subject)}.");
                request.OnSuccess(outcome.IdToken);
            }
        }
        catch (Exception e) when (request == _pending)
        {
            // Ports, settings and the library can each fail in ways of their own, and the caller is waiting.
            MyDebug.LogError($"[GoogleOIDC] The browser sign-in failed: {e.GetType().Name} - {e.Message}");
            Fail(request, new GoogleSignInError("bridge_error", e.Message));
        }
    }

    private void Fail(Request request, GoogleSignInError error)
    {
        if (!TryEnd(request))
            return;
        MyDebug.LogWarning($"[GoogleOIDC] Credential request failed. code={error.Code}, message={error.Message}");
        request.OnError(error);
    }

    /// <summary>Ends the pending request. False when this request has ended already.</summary>
    private bool TryEnd(Request? request)
    {
        if (request is null || request != _pending)
            return false;
        _pending = null;
        request.Wait.Cancel();
        request.Wait.Dispose();
        return true;
    }

    private sealed record Request(Action<string> OnSuccess, Action<GoogleSignInError> OnError, CancellationTokenSource Wait);
}
