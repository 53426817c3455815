namespace Quorvanta.Backend.Json;

/// <summary>
/// Compact JSON over plain values: null, bool, string, numbers, maps from string to object, lists. Whatever it does not define
/// is a <see cref="FormatException"/>. Its limits, number forms and messages are agreed with the backend, so no library stands in for it.
/// </summary>
public static class NorvekJson
{
    internal const int MaximumDepth = 64;
    internal const string TooDeep = "JSON nesting exceeds 64 levels";

    public static string Serialize(object? value) => new Writer().Write(value);

    /// <summary>Numbers come back as long where they are written as integers and fit, otherwise as double.</summary>
    public static object? Deserialize(string source)
    {
        ArgumentNullException.ThrowIfNull(source);
        return new Parser(source).Parse();
    }

    public static JsonMap DeserializeObject(string source) =>
        Deserialize(source) as JsonMap ?? throw new FormatException("JSON root must be an object");
}
