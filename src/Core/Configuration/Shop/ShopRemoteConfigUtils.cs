/*
 * Keeps one JSON record per uuid in the encrypted store, holding the moment of the first purchase
 * and a count. SetItemPurchased creates or raises it, and CountOfItemPurchased reads it and
 * deletes it once its period is over. Whether an item was bought before depends on the key alone,
 * not on the record's content.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Configuration;

/// <summary>Counts on this device how often an item was bought or claimed.</summary>
public static partial class ShopRemoteConfigUtils
{
    /// <summary>
    /// Part of the stored keys: with another value, records already on a device would no longer be
    /// found.
    /// </summary>
    public const string PurchasedItemTag = "GARC-PURCHASED";

    private static Preferences Records => App.Current.Store.Encrypted;

    public static string GetIsItemPurchasedBeforeKey(string uuid) => $"{PurchasedItemTag}__{uuid}";

    /// <summary>
    /// Stays true after a period has run out, until a count with that interval or an explicit
    /// removal deletes the key.
    /// </summary>
    public static bool IsItemPurchasedBefore(string uuid) => Records.HasKey(GetIsItemPurchasedBeforeKey(uuid));

    public static void SetItemPurchased(string uuid)
    {
        // The date is set with the first purchase only, so later ones raise the count without
        // prolonging the period.
        PurchasedData record = Read(uuid) ?? new PurchasedData(App.Current.Clock.GetLocalNow(), 0);
        Write(uuid, record with { PurchasedCount = record.PurchasedCount + 1 });
        App.Current.Store.Save();
    }

    public static void RemovePurchasedItem(string uuid) => Records.DeleteKey(GetIsItemPurchasedBeforeKey(uuid));

    /// <summary>The purchases of the running period. A period that is over is forgotten.</summary>
    public static int CountOfItemPurchased(string uuid, int resetInterval)
    {
        if (Read(uuid) is not { } record)
            return 0;
        // An interval of 0 or less never runs out. With 3600, a record 3599 seconds old still
        // counts, and at 3600 it is deleted.
        if (resetInterval <= 0 || SecondsSinceFirst(record) < resetInterval)
            return record.PurchasedCount;

        RemovePurchasedItem(uuid);
        return 0;
    }

    /// <summary>Seconds until the running period is over.</summary>
    public static int RemainingTimeToActiveItem(string uuid, int resetInterval) =>
        Read(uuid) is { } record ? int.CreateSaturating(Math.Max(0, resetInterval - SecondsSinceFirst(record))) : 0;

    private static long SecondsSinceFirst(PurchasedData record) =>
        (long)(App.Current.Clock.GetUtcNow() - record.FirstPurchasedDate).TotalSeconds;

    private static void Write(string uuid, PurchasedData record) =>
        Records.SetString(GetIsItemPurchasedBeforeKey(uuid), JsonSerializer.Serialize(record, Json.Default.PurchasedData));

    private static PurchasedData? Read(string uuid)
    {
        if (!IsItemPurchasedBefore(uuid))
            return null;

        try
        {
            PurchasedData? record =
                JsonSerializer.Deserialize(Records.GetString(GetIsItemPurchasedBeforeKey(uuid)), Json.Default.PurchasedData);
            // The callback stores the replaced date and also reassigns the captured variable, so
            // the caller gets the same record that was written.
            if (record is not null)
                StoredMoment.Read(record.FirstPurchasedDate, App.Current.Clock.GetLocalNow(), now =>
                    Write(uuid, record = record with { FirstPurchasedDate = now }));
            return record;
        }
        catch (JsonException failure)
        {
            MyDebug.LogWarning($"The purchase record of {uuid} cannot be read: {failure.Message}");
            return null;
        }
    }

    private sealed record PurchasedData(DateTimeOffset FirstPurchasedDate, int PurchasedCount);

    [JsonSerializable(typeof(PurchasedData))]
    private sealed partial class Json : JsonSerializerContext;
}
