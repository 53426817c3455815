/*
 * Serialize streams the members through a Utf8JsonWriter into a memory buffer and decodes that
 * into a string. Write picks the JSON form by each value's runtime type and calls itself for
 * nested objects.
 */
using System.Buffers;
using System.Text;
using System.Text.Json;

namespace Quorvanta.Core.Tracking;

/// <summary>Writes plain values as one compact JSON object, in their order and without reflection.</summary>
internal static class AnalyticsJson
{
    public static string Serialize(IEnumerable<KeyValuePair<string, object>> members)
    {
        var buffer = new ArrayBufferWriter<byte>(1024);
        // Disposing the writer flushes it, so this block must end before the buffer is read.
        using (var json = new Utf8JsonWriter(buffer))
            Write(json, members);
        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    private static void Write(Utf8JsonWriter json, object? value)
    {
        switch (value)
        {
            case null:
                json.WriteNullValue();
                break;
            case bool flag:
                json.WriteBooleanValue(flag);
                break;
            // Decimal holds all of these types exactly, even the largest ulong, so one call serves
            // them all.
            case sbyte or byte or short or ushort or int or uint or long or ulong or decimal:
                json.WriteNumberValue(Convert.ToDecimal(value));
                break;
            case float number when float.IsFinite(number):
                json.WriteNumberValue(number);
                break;
            case double number when double.IsFinite(number):
                json.WriteNumberValue(number);
                break;
            // Matches only pairs with object values; a Dictionary<string, string> falls through to
            // the default.
            case IEnumerable<KeyValuePair<string, object>> members:
                json.WriteStartObject();
                foreach ((string name, object member) in members)
                {
                    json.WritePropertyName(name);
                    Write(json, member);
                }

                json.WriteEndObject();
                break;
            // Strings come here, and so do NaN and infinity, which JSON has no number for; they
            // are written as text.
            default:
                json.WriteStringValue(value.ToString());
                break;
        }
    }
}
