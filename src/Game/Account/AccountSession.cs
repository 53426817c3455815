using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>
/// Which account is active, and the calls to it. No call goes out under another account's ticket, and no answer comes back
/// once another account is active.
/// </summary>
public sealed class AccountSession
{
    private Task<bool>? _renewal;
    private int _runningWrites;

    public event Action<PlayFabErrorCode>? ErrorReported;

    public static bool IsGoogleLinked =>
        Prefs.IsGoogleOidcLinked && Prefs.HasGoogleOidcSilentLoginId && !string.IsNullOrWhiteSpace(Prefs.GoogleOidcPlayFabId);

    public AccountClient Client { get; } = new();

    public bool IsLoggedIn => Client.IsLoggedIn;

    /// <summary>The account of this run's last finished login or switch; empty before that.</summary>
    public string UniqueId { get; set; } = "";

    public string ActiveId => UniqueId.Length > 0 ? UniqueId : Prefs.FullPlayFabId;

    public bool IsOnGoogleAccount => IsGoogleLinked && IsActive(Prefs.GoogleOidcPlayFabId);

    /// <summary>The Google account cannot be reached at the moment, so the device account is used. Its name is not the player's.</summary>
    public bool IsStandIn => IsGoogleLinked && !IsOnGoogleAccount;

    /// <summary>False while logged out, and in the middle of a switch, when the ticket is another account's.</summary>
    public bool HoldsActiveAccount => IsActive(Client.PlayFabId);

    public static bool AreSame(string? id, string? otherId) =>
        !string.IsNullOrWhiteSpace(id) && string.Equals(id, otherId, StringComparison.OrdinalIgnoreCase);

    public static bool HasSilentIdFor(string id) => Prefs.HasGoogleOidcSilentLoginId && AreSame(id, Prefs.GoogleOidcPlayFabId);

    /// <summary>Logs in with the key that this installation has for the account.</summary>
    public static Task<AccountAnswer> LogInAgainAsync(AccountClient client, string id) =>
        HasSilentIdFor(id) ? client.LogInSilentlyAsync() : client.LogInAsDeviceAsync();

    public bool IsActive(string? id) => AreSame(id, ActiveId);

    public void Activate(string id) => Prefs.FullPlayFabId = UniqueId = id;

    /// <summary>When the service refuses the session ticket, this logs in again, once, and repeats the call.</summary>
    public async Task<AccountAnswer> CallAsync(string call, JsonObject? request = null)
    {
        string id = ActiveId;
        if (!HoldsActiveAccount)
            return AccountAnswer.Failed(PlayFabErrorCode.NotAuthenticated, "The active account is not logged in.");

        AccountAnswer answer = await Client.CallAsync(call, request);
        if (answer.Error?.HttpStatus == (int)HttpStatusCode.Unauthorized && Holds(id) && await RenewAsync(id) && Holds(id))
            answer = await Client.CallAsync(call, request);
        return IsActive(id) ? answer : AccountAnswer.Stale;
    }

    /// <summary>A call that a quitting game waits for. Asking the write policy is the caller's part.</summary>
    public Task<AccountAnswer> WriteAsync(string call, JsonObject request) => FinishBeforeQuitting(CallAsync(call, request));

    /// <summary>Runs a server function. The service reports a failed one inside a good answer; here it is an error.</summary>
    public async Task<AccountAnswer> ExecuteAsync(string function, JsonObject? arguments = null)
    {
        var request = new JsonObject { ["FunctionName"] = function };
        if (arguments is not null)
            request["FunctionParameter"] = arguments;
        AccountAnswer answer = await WriteAsync("ExecuteCloudScript", request);
        return answer.Data.Member("Error") is { } error
            ? AccountAnswer.Failed(PlayFabErrorCode.Unknown, $"{function} failed: {error.Text("Message")}", (int)HttpStatusCode.OK)
            : answer;
    }

    public async Task<T> FinishBeforeQuitting<T>(Task<T> write)
    {
        _runningWrites++;
        try
        {
            return await write;
        }
        finally
        {
            _runningWrites--;
        }
    }

    public Task WaitForWritesAsync(CancellationToken cancellation)
    {
        // A name or an avatar may arrive although its answer does not, so the next login reads the profile.
        Prefs.IsProfileUnsettled |= _runningWrites > 0;
        return Wait.Until(() => _runningWrites == 0, cancellation);
    }

    /// <summary>Logs and raises the error of an answer that the caller does not handle. Does nothing for a good or stale answer.</summary>
    public void Report(AccountAnswer answer)
    {
        if (answer is not { Error: { } error, IsStale: false })
            return;
        MyDebug.Info($"PlayFab error: {error.Name} - {error.Message}");
        RaiseError(error.Code);
    }

    public void RaiseError(PlayFabErrorCode code) =>
        Guard.Run(() => ErrorReported?.Invoke(code), failure => MyDebug.LogError("Exception in onError callback: " + failure.Message));

    private bool Holds(string id) => IsActive(id) && HoldsActiveAccount;

    private Task<bool> RenewAsync(string id) => _renewal is { IsCompleted: false } running ? running : _renewal = RenewAsideAsync(id);

    // The new login uses a client of its own, so that it cannot replace the login of an account switch that begins meanwhile.
    private async Task<bool> RenewAsideAsync(string id)
    {
        var fresh = new AccountClient();
        AccountAnswer login = await LogInAgainAsync(fresh, id);
        if (!Holds(id) || login.Error?.Reason == GoogleCloudLinkFailureReason.Network)
            return false;

        if (AreSame(login.PlayFabId, id))
            Client.TakeLoginOf(fresh);
        else
            Client.ForgetLogin();
        return IsLoggedIn;
    }
}
