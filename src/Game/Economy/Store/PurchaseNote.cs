using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Game.Economy.Store;

/// <summary>
/// A purchase whose outcome the game does not know yet. It holds all that is owed, since the catalogue may have changed by then.
/// </summary>
internal sealed record PurchaseNote(
    string AttemptId, string Uuid, string Id, int Coin, bool RemoveAds, double Price, string? CurrencyCode)
{
    /// <summary>There is at most one: no purchase begins before the last is settled.</summary>
    public static PurchaseNote? Pending
    {
        get
        {
            try
            {
                return Prefs.PendingPurchase is { Length: > 0 } json
                    ? JsonSerializer.Deserialize(json, PurchaseJson.Default.PurchaseNote)
                    : null;
            }
            catch (JsonException failure)
            {
                MyDebug.LogWarning($"The note of a purchase cannot be read: {failure.Message}");
                return null;
            }
        }
        set => Prefs.PendingPurchase = value is null ? "" : JsonSerializer.Serialize(value, PurchaseJson.Default.PurchaseNote);
    }

    public static PurchaseNote Of(ShopItemModel item, string attemptId) =>
        new(attemptId, item.Uuid, item.Id, item.Coin, item.RemoveAds, item.Price, item.CurrencyCode);

    public ShopItemModel ToItem() =>
        new() { Uuid = Uuid, Id = Id, Coin = Coin, RemoveAds = RemoveAds, Price = Price, CurrencyCode = CurrencyCode };
}

[JsonSourceGenerationOptions(
    PropertyNamingPolicy = JsonKnownNamingPolicy.SnakeCaseLower,
    RespectNullableAnnotations = true,
    RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(PurchaseNote))]
[JsonSerializable(typeof(StoreClient.Question))]
[JsonSerializable(typeof(StoreClient.Answer))]
internal sealed partial class PurchaseJson : JsonSerializerContext;
