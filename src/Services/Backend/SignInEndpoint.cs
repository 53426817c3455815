/*
 * Signs in an anonymous player by device id and secret, after the base class has checked key and
 * body. Players.SignIn finds or creates the player, and only then is a token issued, so a refused
 * secret leaves no token behind.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Backend;

/// <summary>Whoever presents the same device id and installation secret gets the same player back, with a new token.</summary>
public sealed class SignInEndpoint(ServiceContext context) : BackendEndpoint(context, "/v1/players/auth/anonymous")
{
    private protected override ServiceResponse Answer(ServiceRequest request, JsonObject body)
    {
        if (Text(body, "device_id") is not { Length: >= 1 and <= 128 } deviceId
            || Text(body, "installation_secret") is not { Length: 43 } secret)
            return Error(HttpStatusCode.BadRequest, InvalidRequest, "device_id and installation_secret are required");
        // Null means that another secret claimed this device id first.
        if (Players.SignIn(deviceId, secret) is not { } playerId)
            return Error(HttpStatusCode.Unauthorized, InvalidKey, "The installation secret is not this device's");

        (string token, DateTimeOffset expiresAt) = Players.IssueToken(playerId);
        // Converted to UTC, so the JSON time ends in Z.
        return ServiceResponse.Json(
            new JsonObject { ["player_id"] = playerId, ["token"] = token, ["expires_at"] = expiresAt.UtcDateTime }.ToJsonString());
    }
}
