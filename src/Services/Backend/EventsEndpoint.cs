using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Backend;

/// <summary>
/// Takes batches of events. A repeated event id is accepted and counted once: a game that is killed between the answer and
/// the removal from its queue sends the batch again.
/// </summary>
public sealed class EventsEndpoint(ServiceContext context) : BackendEndpoint(context, "/v1/events")
{
    private const string Shelf = "backend.events";
    private const string Scheme = "Bearer ";

    /// <summary>In the order of their first arrival, each with the player whose token brought it.</summary>
    public IReadOnlyList<JsonNode> Received => Context.Store.Values(Shelf).ConvertAll(text => JsonNode.Parse(text)!);

    private protected override ServiceResponse Answer(ServiceRequest request, JsonObject body)
    {
        if (Text(body, "sent_at") is null || body["events"] is not JsonArray { Count: >= 1 and <= 500 } events)
            return Error(HttpStatusCode.BadRequest, InvalidRequest, "sent_at and 1 to 500 events are required");

        // Without a token, only events that name no player are taken. The one code that makes a client sign in serves every other case.
        string? authorization = request.Header("Authorization");
        string? playerId = authorization?.StartsWith(Scheme, StringComparison.Ordinal) == true
            ? Players.PlayerOf(authorization[Scheme.Length..])
            : null;
        if (playerId is null && (authorization is not null || events.Any(item => Text(item, "player_id") is not null)))
            return Error(HttpStatusCode.Unauthorized, "ERR_AUTH_EXPIRED_TOKEN", "The token is missing, unknown or expired");

        JsonArray rejected = [];
        foreach ((int index, JsonNode? item) in events.Index())
        {
            if (!TryTake(item, playerId))
                rejected.Add((JsonNode)new JsonObject { ["index"] = index, ["code"] = InvalidRequest });
        }

        return ServiceResponse.Json(
            new JsonObject { ["accepted"] = events.Count - rejected.Count, ["rejected"] = rejected }.ToJsonString());
    }

    private bool TryTake(JsonNode? item, string? playerId)
    {
        if (!Guid.TryParse(Text(item, "event_id"), out Guid eventId)
            || Text(item, "name") is null
            || Text(item, "ts") is null
            || item?["props"] is not JsonObject
            || (Text(item, "player_id") ?? playerId) != playerId)
            return false;

        item["player_id"] = playerId;
        Context.Store.TryAdd(Shelf, eventId.ToString(), item.ToJsonString());
        return true;
    }
}
