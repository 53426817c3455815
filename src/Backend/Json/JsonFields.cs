using System.Globalization;

namespace Quorvanta.Backend.Json;

/// <summary>The value forms that stored records and answers share. What is absent or of another form reads as null.</summary>
internal static class JsonFields
{
    public static string? StringValue(this JsonMap map, string key) => map.GetValueOrDefault(key) as string;

    /// <summary>A double without a fraction counts too.</summary>
    public static long? LongValue(this JsonMap map, string key) => map.GetValueOrDefault(key) switch
    {
        long integer => integer,
        double real and >= long.MinValue and <= long.MaxValue when double.IsInteger(real) => (long)real,
        _ => null,
    };

    /// <summary>The text as it stands, in whichever form of a GUID.</summary>
    public static string? GuidValue(this JsonMap map, string key) =>
        map.StringValue(key) is { } text && Guid.TryParse(text, out _) ? text : null;

    public static DateTimeOffset? UtcValue(this JsonMap map, string key) =>
        map.StringValue(key) is [.., 'Z'] text && DateTimeOffset.TryParse(
            text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out DateTimeOffset time)
            ? time
            : null;

    public static string FormatUtc(this DateTimeOffset time) =>
        time.UtcDateTime.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture);
}
