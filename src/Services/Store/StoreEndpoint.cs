/*
 * Decides purchase attempts and records each verdict under its attempt id. Answer validates the
 * request, drafts a verdict and offers it to the store, which keeps only the first for an id; the
 * reply is read back from there. Purchases reads the same shelf.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Store;

/// <summary>
/// The sandbox store: it charges nothing, and remembers everything. The first question about an attempt decides it for good:
/// "purchases" buys, "inquiries" finds it unbought and so shuts out a request that is still on its way.
/// </summary>
public sealed class StoreEndpoint(ServiceContext context) : IEndpoint
{
    private const string Shelf = "store-attempts";
    private const int LongestName = 256;

    public Route Route { get; } = new("store.*", "/sandbox/v1/*");

    /// <summary>What was bought, oldest first.</summary>
    public IReadOnlyList<JsonNode> Purchases =>
        [.. context.Store.Values(Shelf).Select(verdict => JsonNode.Parse(verdict)!).Where(verdict => (bool)verdict["bought"]!)];

    public ServiceResponse Answer(ServiceRequest request)
    {
        string question = request.Address.Segments[^1];
        if (request.Method != HttpMethod.Post || question is not ("purchases" or "inquiries"))
            return ServiceResponse.Empty(HttpStatusCode.NotFound);
        if (Read(request) is not { AttemptId.Length: > 0 and <= LongestName } order)
            return ServiceResponse.Empty(HttpStatusCode.BadRequest);

        // A purchase with a missing or unfit field is no bad request: it is recorded as unbought.
        // The upper bound refuses a price like 1e999, which reads as infinity and cannot be
        // written as JSON.
        bool isBought = question == "purchases"
            && order is { ItemId.Length: > 0 and <= LongestName, Price: > 0 and <= double.MaxValue, Currency.Length: > 0 and <= 16 };
        var verdict = new JsonObject { ["attempt_id"] = order.AttemptId, ["bought"] = isBought };
        if (isBought)
        {
            verdict["transaction_id"] = $"sandbox-{Guid.NewGuid():N}";
            verdict["item_id"] = order.ItemId;
            verdict["price"] = order.Price;
            verdict["currency"] = order.Currency;
        }

        // After an inquiry about "a1", TryAdd ignores a purchase of "a1", and the reply is the
        // stored verdict with bought false. A repeated purchase likewise gets its first
        // transaction_id.
        context.Store.TryAdd(Shelf, order.AttemptId, verdict.ToJsonString());
        return ServiceResponse.Json(context.Store.Get(Shelf, order.AttemptId)!);
    }

    private static Order? Read(ServiceRequest request)
    {
        // A missing field casts to null, but one of another kind, such as a price in quotes,
        // throws and makes the whole order null.
        try
        {
            return request.ReadJsonObject() is { } body
                ? new Order((string?)body["attempt_id"], (string?)body["item_id"], (double?)body["price"], (string?)body["currency"])
                : null;
        }
        catch (Exception e) when (e is InvalidOperationException or FormatException)
        {
            return null;
        }
    }

    private sealed record Order(string? AttemptId, string? ItemId, double? Price, string? Currency);
}
