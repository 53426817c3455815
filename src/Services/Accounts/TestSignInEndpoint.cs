/*
 * Plays the identity provider in a browser sign-in, from choosing an identity to handing out its
 * token. Authorize first answers with a page whose links repeat the same query plus a choice;
 * following one comes back to Authorize, which redirects to the caller's loopback address with a
 * code or an error. The client then posts that code to Exchange, which checks it against the Grant
 * that IssueCode stored and returns an ID token. The pending codes in _codes are the state that
 * the two steps share, so a restart between them loses the sign-in.
 */
using System.Buffers.Text;
using System.Collections.Specialized;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using System.Web;

namespace Quorvanta.Services.Accounts;

/// <summary>
/// Stands where Google would: OpenID Connect's code flow with PKCE, for a few test identities that anybody may choose.
/// It sends the browser back to the loopback address only.
/// </summary>
public sealed class TestSignInEndpoint(ServiceContext context) : IEndpoint
{
    public const string PagePath = "/signin/authorize";

    private const string TokenPath = "/signin/token";
    private const int MostCodes = 100;

    private static readonly TimeSpan CodeLifetime = TimeSpan.FromMinutes(5);

    /// <summary>
    /// The subject travels as the choice in the link and ends up as the identity in the token; the
    /// name is only shown on the page.
    /// </summary>
    private static readonly (string Subject, string Name)[] Identities =
        [("test-rose", "Rose"), ("test-nightingale", "Nightingale"), ("test-tulip", "Tulip")];

    /// <summary>The oldest first. Any page that is open in a browser can ask for some, so they are few and never on the disk.</summary>
    private readonly OrderedDictionary<string, Grant> _codes = [];

    public Route Route { get; } = new("accounts.*", "/signin/*");

    public ServiceResponse Answer(ServiceRequest request) => request.Address.AbsolutePath switch
    {
        PagePath when request.Method == HttpMethod.Get => Authorize(request),
        TokenPath when request.Method == HttpMethod.Post => Exchange(request),
        _ => ServiceResponse.Empty(HttpStatusCode.NotFound),
    };

    private static ServiceResponse Page(string query)
    {
        // The query starts with its question mark, so the link stays on the same path: "?state=a"
        // becomes "?state=a&choice=test-rose". It is HTML-encoded because it comes from the
        // request and stands inside an attribute.
        string Link(string choice, string text, string look) =>
            $"""<a class="{look}" href="{WebUtility.HtmlEncode($"{query}&choice={choice}")}">{text}</a>""";

        // With two dollar signs only doubled braces insert values, which lets the single braces of
        // the CSS stand as they are.
        string html = $$"""
            <!doctype html>
            <html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Test sign-in</title>
            <style>
              body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #24575a; font: 18px/1.5 sans-serif; }
              main { max-width: 22em; padding: 1.5em 2.5em; border-radius: 1.5em; background: #fff8ea; color: #3a2140; text-align: center; }
              a { display: block; margin: .8em 0; padding: .7em; border-radius: 1em; color: inherit; text-decoration: none; }
              .identity { background: #ffc043; font-weight: bold; }
            </style>
            <main>
              <h1>Test sign-in</h1>
              <p>This is not Google. Anybody who reaches this page can choose one of these identities.</p>
              <p lang="fa" dir="rtl">این صفحه گوگل نیست. هر کس به آن برسد می‌تواند یکی از این حساب‌های آزمایشی را انتخاب کند.</p>
              {{string.Concat(Identities.Select(identity => Link(identity.Subject, identity.Name, "identity")))}}
              {{Link("cancel", "Cancel", "")}}
            </main></html>
            """;
        return new ServiceResponse(HttpStatusCode.OK, Encoding.UTF8.GetBytes(html), "text/html");
    }

    private static ServiceResponse Error(string error) =>
        ServiceResponse.Json(new JsonObject { ["error"] = error }.ToJsonString(), HttpStatusCode.BadRequest);

    private ServiceResponse Authorize(ServiceRequest request)
    {
        // Runs on both visits, since the link with the choice is a new request. The return address
        // must have no query because the outcome is appended after a question mark below. A
        // failure is answered here and not by a redirect, as the address to return to may be what
        // is wrong.
        if (request.Query("client_id") != context.Setting("Google.ClientId")
            || request.Query("code_challenge_method") != "S256"
            || !Uri.TryCreate(request.Query("redirect_uri"), UriKind.Absolute, out Uri? back)
            || back is not { Scheme: "http", IsLoopback: true, Query: "" })
            return Error("invalid_request");
        if (request.Query("choice") is not { } choice)
            return Page(request.Address.Query);

        // Any choice that is not a listed subject, such as "cancel", counts as a denial and issues
        // no code.
        string outcome = Identities.Any(identity => identity.Subject == choice) ? $"code={IssueCode(request)}" : "error=access_denied";
        string location = $"{back.AbsoluteUri}?{outcome}&state={Uri.EscapeDataString(request.Query("state") ?? "")}";
        return ServiceResponse.Empty(HttpStatusCode.Found) with { Headers = new Dictionary<string, string> { ["Location"] = location } };
    }

    private string IssueCode(ServiceRequest request)
    {
        // Each call adds at most one code, so testing for equality is enough to keep the limit.
        // New codes go to the end, which makes index 0 the oldest.
        if (_codes.Count == MostCodes)
            _codes.RemoveAt(0);
        string code = Secret.Create();
        // Authorize has already made sure that there is a choice. The return address is kept as it
        // was sent, because Exchange compares it as text.
        _codes[code] = new Grant(request.Query("choice")!, request.Query("nonce"), request.Query("code_challenge"),
            request.Query("redirect_uri"), context.Clock.GetUtcNow() + CodeLifetime);
        return code;
    }

    private ServiceResponse Exchange(ServiceRequest request)
    {
        NameValueCollection form = HttpUtility.ParseQueryString(request.Text);
        // Checked before the code is touched, so a request with wrong client credentials does not
        // use it up.
        if (form["client_id"] != context.Setting("Google.ClientId") || form["client_secret"] != context.Setting("Google.ClientSecret"))
            return Error("invalid_client");

        // PKCE's S256 method: the hash of the verifier sent now must equal the challenge sent with
        // the sign-in, which ties both requests to one client.
        string challenge = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(form["code_verifier"] ?? "")));
        // Removal comes first, so a code works once at most: it is gone even if a later condition
        // fails. At exactly five minutes it has already expired.
        if (!_codes.Remove(form["code"] ?? "", out Grant? grant) || grant.Expires <= context.Clock.GetUtcNow()
            || grant.Challenge != challenge || grant.ReturnAddress != form["redirect_uri"])
            return Error("invalid_grant");

        return ServiceResponse.Json(new JsonObject
        {
            ["id_token"] = new IdentityTokens(context).Issue(grant.Identity, grant.Nonce),

            // The protocol demands one. It opens nothing.
            ["access_token"] = Secret.Create(),
            ["token_type"] = "Bearer",
            ["expires_in"] = IdentityTokens.LifetimeSeconds,
        }.ToJsonString());
    }

    private sealed record Grant(string Identity, string? Nonce, string? Challenge, string? ReturnAddress, DateTimeOffset Expires);
}
