using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Utilities;

/// <summary>Writes 2 as 2.0, so that a reader which tells numbers apart by their form keeps it a fraction.</summary>
public sealed class PointedDoubleConverter : JsonConverter<double>
{
    // 1e999 reads as infinity, which could never be written back.
    public override double Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        reader.GetDouble() is var value && double.IsFinite(value) ? value : throw new JsonException();

    public override void Write(Utf8JsonWriter writer, double value, JsonSerializerOptions options)
    {
        string text = value.ToString("R", CultureInfo.InvariantCulture);
        writer.WriteRawValue(text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0");
    }
}
