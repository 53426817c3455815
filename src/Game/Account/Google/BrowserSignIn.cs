using System.Buffers.Text;
using System.Security.Cryptography;
using Duende.IdentityModel.Client;
using Duende.IdentityModel.OidcClient;
using Quorvanta.Engine.Net;

namespace Quorvanta.Game.Account;

/// <summary>
/// OpenID Connect's code flow for a desktop: the browser shows the provider's page, and is sent back to a loopback port.
/// The token's signature is checked by the account service, for which it is meant.
/// </summary>
internal static class BrowserSignIn
{
    private static readonly TimeSpan LongestExchange = TimeSpan.FromSeconds(30);

    public static async Task<Outcome> RunAsync(IUiManager uiManager, CancellationToken cancellation)
    {
        App app = App.Current;
        string nonce = Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));
        using var port = new RedirectPort(LocalizationUtils.GetLocalizedString("ACCOUNT/BROWSER/RETURN"));

        // Loading the library takes longer than a frame. With the addresses given, preparing asks no server.
        (OidcClient client, AuthorizeState login, BrowserPage page) = await app.RunInBackground(() =>
        {
            var made = new OidcClient(Options(app, port.Address));
            var extras = new Parameters { { "nonce", nonce }, { "prompt", "select_account" } };
            AuthorizeState state = made.PrepareLoginAsync(extras, CancellationToken.None).GetAwaiter().GetResult();
            return (made, state, app.ReachFromBrowser(new Uri(state.StartUrl)));
        });

        string redirect;
        await using (page.Server)
        {
            cancellation.ThrowIfCancellationRequested();
            Task<string> comingBack = port.WaitAsync(login.State);

            // Where no browser opens, the player has the address, and can still come back from one.
            await uiManager.OpenLink(page.Address.AbsoluteUri);
            redirect = await comingBack.WaitAsync(cancellation);
        }

        LoginResult result = await Task.Run(() => client.ProcessResponseAsync(redirect, login, null, cancellation), cancellation)
            .WaitAsync(LongestExchange, app.Clock, cancellation);
        if (result.IsError)
            return Failed(result.Error == "access_denied" ? GoogleSignInError.Canceled : "sign_in_failed", result.Error);
        if (string.IsNullOrWhiteSpace(result.IdentityToken))
            return Failed("empty_token", "Google returned an empty ID token.");
        return result.User.FindFirst("nonce")?.Value == nonce
            ? new Outcome { IdToken = result.IdentityToken, Subject = result.User.FindFirst("sub")?.Value }
            : Failed("invalid_nonce", "The ID token answers another request.");
    }

    private static Outcome Failed(string code, string message) => new() { Error = new GoogleSignInError(code, message) };

    private static OidcClientOptions Options(App app, string redirectAddress) => new()
    {
        ClientId = app.Settings.Get("Google.ClientId"),
        ClientSecret = app.Settings.Get("Google.ClientSecret"),
        TokenClientCredentialStyle = ClientCredentialStyle.PostBody,
        Scope = "openid",
        RedirectUri = redirectAddress,
        LoadProfile = false,
        FilterClaims = false,
        HttpClientFactory = _ => app.Http.CreateClient(),
        Policy = { RequireIdentityTokenSignature = false, Discovery = { RequireKeySet = false } },
        ProviderInformation = new ProviderInformation
        {
            IssuerName = "Google",
            AuthorizeEndpoint = Address(app, "Google.AuthorizeUrl", "authorize"),
            TokenEndpoint = Address(app, "Google.TokenUrl", "token"),
        },
    };

    /// <summary>The address in the setting; where that is empty, a page of the account service's test sign-in.</summary>
    private static string Address(App app, string setting, string page) =>
        app.Settings.Get(setting) is { Length: > 0 } address ? address : $"{AccountClient.Address}/signin/{page}";

    public sealed class Outcome
    {
        public string IdToken { get; init; } = "";
        public string? Subject { get; init; }
        public GoogleSignInError? Error { get; init; }
    }
}
