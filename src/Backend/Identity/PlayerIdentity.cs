namespace Quorvanta.Backend.Identity;

/// <summary>Who the backend says a device is. Not a record, whose text form would carry the token into logs.</summary>
public sealed class PlayerIdentity(string playerId, string token, DateTimeOffset expiresAt, string deviceId)
{
    /// <summary>A GUID, spelled as the backend sent it.</summary>
    public string PlayerId { get; } = playerId;

    public string Token { get; } = token;
    public DateTimeOffset ExpiresAt { get; } = expiresAt;
    public string DeviceId { get; } = deviceId;

    /// <summary>Reads the fields that a sign-in's answer and the stored record have in common; null when one is unusable.</summary>
    internal static PlayerIdentity? Read(JsonMap fields, string deviceId) =>
        fields.GuidValue("player_id") is { } playerId
        && fields.StringValue("token") is { Length: > 0 } token
        && fields.UtcValue("expires_at") is { } expiresAt
            ? new PlayerIdentity(playerId, token, expiresAt, deviceId)
            : null;
}
