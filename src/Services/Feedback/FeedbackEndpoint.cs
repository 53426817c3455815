/*
 * Accepts player messages posted as JSON and files each raw body in the store. Answer turns a
 * request away at the first check it fails, method, then token, then body, so only a request that
 * passes them writes anything.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Quorvanta.Services.Feedback;

/// <summary>Takes what players write to us, and keeps every message as it came.</summary>
public sealed class FeedbackEndpoint(ServiceContext context) : IEndpoint
{
    private const string Shelf = "feedback";

    public Route Route { get; } = new("*", "/feedback/comments/");

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<string> Messages => context.Store.Values(Shelf);

    public ServiceResponse Answer(ServiceRequest request)
    {
        if (request.Method != HttpMethod.Post)
            return ServiceResponse.Empty(HttpStatusCode.MethodNotAllowed);
        if (!HasToken(request))
            return ServiceResponse.Empty(HttpStatusCode.Unauthorized);
        if (request.ReadJsonObject()?["comment"]?.GetValueKind() != JsonValueKind.String)
            return ServiceResponse.Empty(HttpStatusCode.BadRequest);

        // Set replaces a row whose key exists, so the GUID keeps apart two messages that come
        // within the same second.
        context.Store.Set(Shelf, $"{context.Clock.GetUtcNow():u} {Guid.NewGuid():N}", request.Text);
        return ServiceResponse.Empty(HttpStatusCode.Created);
    }

    /// <summary>
    /// An empty setting refuses everybody, whatever header they send.
    /// </summary>
    private bool HasToken(ServiceRequest request) =>
        context.Setting("Feedback.Token") is { Length: > 0 } token && CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes($"Token {token}"), Encoding.UTF8.GetBytes(request.Header("Authorization") ?? ""));
}
