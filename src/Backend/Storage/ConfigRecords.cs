/*
 * Checks two stored records during initialisation and deletes those that fail; nothing is kept
 * from one that passes. The config check throws a FormatException to make ClientStorage.Hydrate
 * drop the record, while the country check calls Drop itself.
 */
namespace Quorvanta.Backend.Storage;

/// <summary>Remote-configuration records that may share the namespace. This client only clears away damaged ones.</summary>
internal static class ConfigRecords
{
    private const string MarketCountryRecord = "market-country";

    public static void HydrateConfig(ClientStorage storage) => storage.Hydrate("config", "Ignored corrupt persisted config", record =>
    {
        if (record.LongValue("version") != 1
            || !IsStrongSha256Etag(record.StringValue("etag"))
            || record.StringValue("body") is not { } body)
            throw new FormatException("Invalid config cache record");
        NorvekJson.DeserializeObject(body);
    });

    public static void HydrateMarketCountry(ClientStorage storage)
    {
        // Null also covers a failed read, which SafeGet has already reported; that record stays.
        if (storage.SafeGet(MarketCountryRecord) is not (null or "IR"))
            storage.Drop(MarketCountryRecord, "Ignored corrupt persisted market country");
    }

    /// <summary>
    /// Two quotes around 64 lower-case hex digits, 66 characters in all. A weak tag fails on its
    /// leading W.
    /// </summary>
    private static bool IsStrongSha256Etag(string? etag) =>
        etag is ['"', .. { Length: 64 } digits, '"'] && digits.All(char.IsAsciiHexDigitLower);
}
