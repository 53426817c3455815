/*
 * Turns a tree of plain .NET values into compact JSON text. AppendValue picks a branch by runtime
 * type, and the object and array branches call it again one level deeper, so the recursion ends at
 * NorvekJson.MaximumDepth at the latest. The branches share one buffer, and a shared set of the
 * containers still open catches cycles. A value that cannot be written ends the run with a
 * FormatException and leaves partial text in the buffer.
 */
using System.Collections;
using System.Globalization;
using System.Text;

namespace Quorvanta.Backend.Json;

/// <summary>Writes one value and is then dropped.</summary>
internal sealed class Writer
{
    private readonly StringBuilder _text = new();
    /// <summary>
    /// Compared by reference, so equal but distinct containers are not mistaken for a cycle. An
    /// entry leaves when its container closes: a list that holds the same child twice is written
    /// twice, and only a child that contains itself is refused.
    /// </summary>
    private readonly HashSet<object> _openContainers = new(ReferenceEqualityComparer.Instance);

    public string Write(object? value)
    {
        AppendValue(value, depth: 0);
        return _text.ToString();
    }

    private static bool IsNumber(object value) =>
        value is sbyte or byte or short or ushort or int or uint or long or ulong or float or double or decimal;

    private void AppendValue(object? value, int depth)
    {
        // The root has depth 0, so a value at exactly MaximumDepth still passes. Scalars count as
        // a level too.
        if (depth > NorvekJson.MaximumDepth)
            throw new FormatException(NorvekJson.TooDeep);

        switch (value)
        {
            case null:
                _text.Append("null");
                break;
            case string text:
                AppendString(text);
                break;
            case bool flag:
                _text.Append(flag ? "true" : "false");
                break;
            // The guard matters because DateTime and Guid are IFormattable as well; without it
            // they would be written unquoted instead of being refused below.
            case IFormattable number when IsNumber(number):
                AppendNumber(number);
                break;
            // Both interfaces extend the pair sequence, so the cast holds. They are invariant in
            // the value type: a Dictionary<string, int> matches neither and is refused.
            case IReadOnlyDictionary<string, object?> or IDictionary<string, object?>:
                AppendObject((IEnumerable<KeyValuePair<string, object?>>)value, depth);
                break;
            case IList list:
                AppendArray(list, depth);
                break;
            default:
                throw new FormatException($"Unsupported JSON value type: {value.GetType().FullName}");
        }
    }

    private void AppendString(string text)
    {
        _text.Append('"');
        foreach (char unit in text)
        {
            _ = unit switch
            {
                '\b' => _text.Append(@"\b"),
                '\t' => _text.Append(@"\t"),
                '\n' => _text.Append(@"\n"),
                '\f' => _text.Append(@"\f"),
                '\r' => _text.Append(@"\r"),
                '"' or '\\' => _text.Append('\\').Append(unit),
                < ' ' or '\u2028' or '\u2029' => _text.Append(CultureInfo.InvariantCulture, $@"\u{(int)unit:x4}"),
                _ => _text.Append(unit),
            };
        }

        _text.Append('"');
    }

    private void AppendNumber(IFormattable number)
    {
        // Fixed precision hides binary rounding noise at the cost of an exact round trip: 0.1 +
        // 0.2 is written as 0.3. Integers and decimals keep their default format.
        string? format = number switch
        {
            double value when double.IsFinite(value) => "G15",
            float value when float.IsFinite(value) => "G7",
            double or float => throw new FormatException("JSON numbers must be finite"),
            _ => null,
        };
        _text.Append(number.ToString(format, CultureInfo.InvariantCulture));
    }

    private void AppendObject(IEnumerable<KeyValuePair<string, object?>> map, int depth)
    {
        if (!_openContainers.Add(map))
            throw new FormatException("JSON object graph contains a cycle");

        _text.Append('{');
        string separator = "";
        foreach ((string key, object? value) in map)
        {
            _text.Append(separator);
            AppendString(key ?? throw new FormatException("JSON object keys cannot be null"));
            _text.Append(':');
            AppendValue(value, depth + 1);
            separator = ",";
        }

        _text.Append('}');
        _openContainers.Remove(map);
    }

    private void AppendArray(IList list, int depth)
    {
        if (!_openContainers.Add(list))
            throw new FormatException("JSON array graph contains a cycle");

        _text.Append('[');
        for (int i = 0; i < list.Count; i++)
        {
            if (i > 0)
                _text.Append(',');
            AppendValue(list[i], depth + 1);
        }

        _text.Append(']');
        _openContainers.Remove(list);
    }
}
