/*
 * Keeps dates in JSON independent of the device's culture, as one of the converters that
 * InvariantJson registers.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Utilities;

/// <summary>Writes "MM/dd/yyyy HH:mm:ss"; reads that and ISO 8601.</summary>
public sealed class InvariantDateTimeConverter : JsonConverter<DateTime>
{
    /// <summary>
    /// A JSON null or text that is no date ends in JsonException, not in a default date.
    /// </summary>
    public override DateTime Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        DateTime.TryParse(reader.GetString(), CultureInfo.InvariantCulture, out DateTime time) ? time : throw new JsonException();

    /// <summary>
    /// The text holds neither fractions of a second nor the Kind, so both are lost on a round trip.
    /// </summary>
    public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options) =>
        writer.WriteStringValue(value.ToString(CultureInfo.InvariantCulture));
}
