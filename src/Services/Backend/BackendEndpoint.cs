/*
 * Does the checks that the backend's addresses have in common before a derived class sees a
 * request. The public Answer tests the method, the key and the body in that order, and passes the
 * parsed object on to the abstract Answer, which derived classes implement. They share the error
 * envelope, the context and the players from here.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Backend;

/// <summary>An address of the game's backend: a JSON object is posted with the game's key, and errors come in one envelope.</summary>
public abstract class BackendEndpoint(ServiceContext context, string path) : IEndpoint
{
    private protected const string InvalidKey = "ERR_AUTH_INVALID_KEY";
    private protected const string InvalidRequest = "ERR_VALIDATION";

    public Route Route { get; } = new("backend.*", path);

    private protected ServiceContext Context { get; } = context;

    private protected BackendPlayers Players { get; } = new(context);

    public ServiceResponse Answer(ServiceRequest request)
    {
        if (request.Method != HttpMethod.Post)
            return Error(HttpStatusCode.MethodNotAllowed, "ERR_METHOD", "Only POST is answered here");
        // Only the setting is trimmed, so white space around the configured key does no harm,
        // while the header must match exactly.
        if (request.Header("X-Api-Key") != Context.Setting("Backend.PublishableKey").Trim())
            return Error(HttpStatusCode.Unauthorized, InvalidKey, "The publishable key is unknown");

        return request.ReadJsonObject() is { } body
            ? Answer(request, body)
            : Error(HttpStatusCode.BadRequest, InvalidRequest, "The body must be a JSON object");
    }

    private protected static ServiceResponse Error(HttpStatusCode status, string code, string message) => ServiceResponse.Json(
        new JsonObject { ["error"] = new JsonObject { ["code"] = code, ["message"] = message } }.ToJsonString(), status);

    /// <summary>
    /// Null also when the node is no object or the value is no string, such as the number 5, so
    /// callers treat missing and mistyped fields alike.
    /// </summary>
    private protected static string? Text(JsonNode? node, string key) =>
        (node as JsonObject)?[key] is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    private protected abstract ServiceResponse Answer(ServiceRequest request, JsonObject body);
}
