/*
 * Posts JSON calls to the account service and turns each HTTP result into an AccountAnswer. The
 * login methods go through LogInAsync, which sends no ticket and stores the new ticket and account
 * id together once the answer proves complete. CallAsync then sends the stored ticket, without
 * checking that there is one. Both ways lead through PostAsync to Read, which sorts the result
 * into data or an error.
 */
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quorvanta.Engine.Net;

namespace Quorvanta.Game.Account;

/// <summary>
/// Speaks the account service's REST form and holds one login. Answers come on the main thread in a later frame. A failure is not thrown:
/// it comes as an answer with an error.
/// </summary>
public sealed class AccountClient
{
    public const string GoogleConnection = "google-quorvanta-android";

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(30);

    private string? _ticket;

    /// <summary>Without a slash at its end.</summary>
    public static string Address => App.Current.Settings.Get("Account.Address").Trim().TrimEnd('/');

    public static string TitleId => App.Current.Settings.Get("Account.TitleId");

    public bool IsLoggedIn => _ticket is not null;

    /// <summary>The account of the login; empty without one.</summary>
    public string PlayFabId { get; private set; } = "";

    public Task<AccountAnswer> RegisterAsync() => LogInAsync("RegisterPlayFabUser",
        new() { ["Username"] = Prefs.Username, ["Password"] = Prefs.UserPassword, ["RequireBothUsernameAndEmail"] = false });

    public Task<AccountAnswer> LogInAsDeviceAsync() =>
        LogInAsync("LoginWithPlayFab", new() { ["Username"] = Prefs.Username, ["Password"] = Prefs.UserPassword });

    /// <summary>
    /// CreateAccount is false, so an id that the service does not know brings an error, not a new
    /// account.
    /// </summary>
    public Task<AccountAnswer> LogInSilentlyAsync() =>
        LogInAsync("LoginWithCustomID", new() { ["CustomId"] = Prefs.GoogleOidcSilentLoginId, ["CreateAccount"] = false });

    public Task<AccountAnswer> LogInWithGoogleAsync(string idToken) =>
        LogInAsync(
            "LoginWithOpenIdConnect", new() { ["ConnectionId"] = GoogleConnection, ["IdToken"] = idToken, ["CreateAccount"] = false });

    public void ForgetLogin() => (_ticket, PlayFabId) = (null, "");

    /// <summary>
    /// Ticket and id move together, so that HoldsActiveAccount in the session judges the ticket
    /// that is really sent. Taking from a client without a login logs this one out.
    /// </summary>
    public void TakeLoginOf(AccountClient other) => (_ticket, PlayFabId) = (other._ticket, other.PlayFabId);

    /// <summary>
    /// The ticket is read when the call starts. A login that changes while the request is under way
    /// does not affect it.
    /// </summary>
    public Task<AccountAnswer> CallAsync(string call, JsonObject? request = null) => PostAsync(call, request ?? [], _ticket);

    private static async Task<AccountAnswer> PostAsync(string call, JsonObject body, string? ticket)
    {
        // A malformed address does not throw here: the request goes to SendAsync without a URI.
        using var request = new HttpRequestMessage(
            HttpMethod.Post, Uri.TryCreate($"{Address}/Client/{call}", UriKind.Absolute, out Uri? address) ? address : null);
        request.Content = new StringContent(body.ToJsonString(), Encoding.UTF8, "application/json");
        if (ticket is not null)
            request.Headers.TryAddWithoutValidation("X-Authorization", ticket);
        return Read(await App.Current.Http.SendAsync(request, Timeout));
    }

    private static AccountAnswer Read(HttpResult result)
    {
        // These outcomes get status 0 and count as Network in PlayFabError.Reason. Others are
        // parsed below, since even a refused call may carry the service's own error code.
        if (result.Outcome is HttpOutcome.ConnectionError or HttpOutcome.DataProcessingError)
            return AccountAnswer.Failed(PlayFabErrorCode.ConnectionError, result.Error);

        JsonNode? envelope = Parse(result.Text);
        // Good status alone is not enough. A web page sent with status 200 parses to null, has no
        // "data" object, and ends as ServiceUnavailable.
        AccountAnswer answer = result.IsSuccess && envelope.Member("data") is JsonObject data
            ? new AccountAnswer(data, null)
            : new AccountAnswer(null, ReadError(envelope, result.StatusCode));
        return answer with { ServiceId = envelope.Text("serviceId") };
    }

    private static PlayFabError ReadError(JsonNode? envelope, int httpStatus)
    {
        // Without a numeric code the body is taken for a foreign one, such as a proxy's. The error
        // then counts as Network, so a session renewal keeps the present login.
        if (envelope.Number("errorCode") is not { } code)
            return new PlayFabError(PlayFabErrorCode.ServiceUnavailable, "The answer is not the service's.", httpStatus);

        // The cast also accepts numbers that the enum does not list. Their default name would be
        // just the digits, so the name that was sent replaces it.
        var error = new PlayFabError((PlayFabErrorCode)code, envelope.Text("errorMessage") ?? "", httpStatus);
        return envelope.Text("error") is { Length: > 0 } name ? error with { Name = name } : error;
    }

    /// <summary>Null for anything but sound JSON.</summary>
    internal static JsonNode? Parse(string json)
    {
        try
        {
            // A key that occurs twice makes the text unsound, so no reader has to depend on which
            // of the two values wins.
            JsonNode? root = JsonNode.Parse(json, documentOptions: new JsonDocumentOptions { AllowDuplicateProperties = false });

            // A broken text would otherwise throw later, when it is first read.
            _ = root?.ToJsonString();
            return root;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            return null;
        }
    }

    /// <summary>A login that fails leaves the one before it in place.</summary>
    private async Task<AccountAnswer> LogInAsync(string call, JsonObject request)
    {
        // The key is the property's own name, so renaming TitleId would change what is sent.
        request[nameof(TitleId)] = TitleId;
        AccountAnswer answer = await PostAsync(call, request, ticket: null);
        if (answer.Error is not null)
            return answer;
        // Everything is checked before the fields are set, so an incomplete answer cannot leave
        // half a login. A ticket with a control character, such as a line break, could not travel
        // in a header.
        if (string.IsNullOrWhiteSpace(answer.PlayFabId)
            || answer.Data.Text("SessionTicket") is not { Length: > 0 } ticket || ticket.Any(char.IsControl))
            return AccountAnswer.Failed(PlayFabErrorCode.Unknown, "The login returned no account.");

        (_ticket, PlayFabId) = (ticket, answer.PlayFabId);
        return answer;
    }
}
