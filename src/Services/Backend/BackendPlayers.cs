using System.Globalization;

namespace Quorvanta.Services.Backend;

/// <summary>The backend's anonymous players and their tokens. Of secrets and tokens it keeps only hashes.</summary>
internal sealed class BackendPlayers(ServiceContext context)
{
    private const string Secrets = "backend.secrets";
    private const string Players = "backend.players";
    private const string Tokens = "backend.tokens";

    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(24);

    /// <summary>The first secret presented for a device id claims it. Null for any other.</summary>
    public string? SignIn(string deviceId, string secret)
    {
        string hash = Secret.Hash(secret);
        context.Store.TryAdd(Secrets, deviceId, hash);
        context.Store.TryAdd(Players, deviceId, Guid.NewGuid().ToString());
        return context.Store.Get(Secrets, deviceId) == hash ? context.Store.Get(Players, deviceId) : null;
    }

    public (string Token, DateTimeOffset ExpiresAt) IssueToken(string playerId)
    {
        string token = Secret.Create();
        DateTimeOffset expiresAt = context.Clock.GetUtcNow() + TokenLifetime;
        context.Store.Set(Tokens, Secret.Hash(token), $"{playerId} {expiresAt:O}");
        return (token, expiresAt);
    }

    /// <summary>Null when the token is unknown or has expired.</summary>
    public string? PlayerOf(string token) =>
        context.Store.Get(Tokens, Secret.Hash(token))?.Split(' ') is [string playerId, string expiresAt]
        && DateTimeOffset.Parse(expiresAt, CultureInfo.InvariantCulture) > context.Clock.GetUtcNow()
            ? playerId
            : null;
}
