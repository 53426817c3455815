/*
 * Issues signed tokens and later tells whom they stand for. Issue stores each token's hash with
 * its subject and expiry, and SubjectOf looks that row up without checking the signature. Looking
 * up does not use a token up: it counts until it expires.
 */
using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>The ID tokens of the test sign-in. Every game knows the client secret, so only a token on record counts.</summary>
internal sealed class IdentityTokens(ServiceContext context)
{
    public const int LifetimeSeconds = 3600;

    private const string Issued = "accounts.identity-tokens";

    /// <summary>
    /// The subject must hold no space, because SubjectOf splits the row at spaces and accepts
    /// exactly two parts.
    /// </summary>
    public string Issue(string subject, string? nonce)
    {
        // Read once, so that the claims and the stored row agree: issued at 1000, both expire at
        // 4600.
        long now = context.Clock.GetUtcNow().ToUnixTimeSeconds();
        var claims = new JsonObject
        {
            ["iss"] = "test-sign-in",
            ["aud"] = context.Setting("Google.ClientId"),
            ["sub"] = subject,
            ["nonce"] = nonce,
            ["jti"] = Secret.Create(),
            ["iat"] = now,
            ["exp"] = now + LifetimeSeconds,
        };
        string signed = $"{Encode("""{"alg":"HS256","typ":"JWT"}""")}.{Encode(claims.ToJsonString())}";
        byte[] key = Encoding.UTF8.GetBytes(context.Setting("Google.ClientSecret"));
        string token = $"{signed}.{Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.ASCII.GetBytes(signed)))}";
        // Without this row the token is worthless here, however well signed. The hash stands in
        // for the token, which is not stored itself.
        context.Store.Set(Issued, Secret.Hash(token), $"{subject} {now + LifetimeSeconds}");
        return token;
    }

    /// <summary>Null for a token that is somebody else's or has expired.</summary>
    public string? SubjectOf(string token) =>
        context.Store.Get(Issued, Secret.Hash(token))?.Split(' ') is [string subject, string expiry]
        && long.Parse(expiry) > context.Clock.GetUtcNow().ToUnixTimeSeconds()
            ? subject
            : null;

    private static string Encode(string json) => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(json));
}
