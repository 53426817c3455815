/*
 * Decides which event names and property maps are acceptable, and hands back a fresh copy of the
 * properties that passed. CopyAndValidateProperties checks the name first, then each key and value
 * while copying, then the fields that certain level and economy events must carry, and last the
 * serialized size. The first broken rule ends the call, so a partly checked map never reaches the
 * caller. Nothing is kept between calls.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text;
using static Quorvanta.Backend.Errors.NorvekValidationError;

namespace Quorvanta.Backend.Events;

/// <summary>The backend's rules for an event, applied when it is tracked and again when it is read back from storage.</summary>
internal static class EventRules
{
    /// <summary>2^53 − 1: beyond it, a reader that holds numbers as doubles loses digits.</summary>
    private const long MaximumSafeJsonDecimal = 9_007_199_254_740_991;

    /// <summary>
    /// The first character is tested separately because the later ones may also be digits or
    /// underscores: "a_1" passes, while "1ab", "ab" and null do not.
    /// </summary>
    public static bool IsValidEventName([NotNullWhen(true)] string? name) =>
        name is { Length: >= 3 and <= 64 }
        && char.IsAsciiLetterLower(name[0])
        && name.All(unit => char.IsAsciiLetterLower(unit) || char.IsAsciiDigit(unit) || unit == '_');

    public static JsonMap CopyAndValidateProperties(string name, IReadOnlyDictionary<string, object?>? properties)
    {
        Require(IsValidEventName(name), "Event name must match ^[a-z][a-z0-9_]{2,63}$");

        JsonMap copy = [];
        foreach ((string key, object? value) in properties ?? Enumerable.Empty<KeyValuePair<string, object?>>())
        {
            Require(key is { Length: >= 1 and <= 128 }, "Event property keys must be 1-128 characters");
            Require(IsEventPropertyValue(value), "Event properties must be flat finite JSON primitives");
            copy.Add(key, value);
        }

        // Runs on the copy, so it checks exactly what is returned.
        ValidateCatalogProperties(name, copy);
        // The limit is on the serialized text, so braces, quotes and escapes count towards it too.
        Require(Encoding.UTF8.GetByteCount(NorvekJson.Serialize(copy)) <= 8192, "Event properties exceed 8192 UTF-8 bytes");
        return copy;
    }

    private static bool IsEventPropertyValue(object? value) => value is null or string or bool || IsFiniteSafeJsonNumber(value);

    /// <summary>
    /// NaN fails because comparing it with the bound is false, and infinities exceed the bound. The
    /// long case tests both ends rather than use Math.Abs, which throws for long.MinValue.
    /// </summary>
    private static bool IsFiniteSafeJsonNumber(object? value) => value switch
    {
        sbyte or byte or short or ushort or int or uint => true,
        long number => number is >= -MaximumSafeJsonDecimal and <= MaximumSafeJsonDecimal,
        ulong number => number <= MaximumSafeJsonDecimal,
        float number => Math.Abs((double)number) <= MaximumSafeJsonDecimal,
        double number => Math.Abs(number) <= MaximumSafeJsonDecimal,
        decimal number => Math.Abs(number) <= MaximumSafeJsonDecimal,
        _ => false,
    };

    private static void ValidateCatalogProperties(string name, JsonMap properties)
    {
        if (name is "level_start" or "level_complete" or "level_fail")
        {
            Require(IsText("level_id", longest: 128), $"{name} requires a 1-128 character level_id");
            Require(IsAbsent("score") || Integral("score") is not null, "score must be an integer");
            // Integral gives null for an unusable value, and null >= 0 is false, so this one
            // comparison refuses both the text "5" and the number -1.
            Require(IsAbsent("duration_ms") || Integral("duration_ms") >= 0, "duration_ms must be a non-negative integer");
            Require(IsAbsent("fail_reason") || IsText("fail_reason", longest: 256), "fail_reason must be a 1-256 character string");
        }
        else if (name is "economy_earn" or "economy_spend" or "economy_grant")
        {
            Require(
                IsText("currency", longest: 64) && IsText("source", longest: 128) && Integral("amount") >= 1
                && (IsAbsent("item_id") || IsText("item_id", longest: 128)),
                $"{name} requires currency, positive integer amount, and source");
        }

        // A key that is present with a null value is not absent, so an optional field set to null
        // is refused.
        bool IsAbsent(string key) => !properties.ContainsKey(key);

        bool IsText(string key, int longest) => properties.StringValue(key) is { Length: > 0 } text && text.Length <= longest;

        // A whole number of any accepted type becomes a long: 3.0 gives 3, while 3.5, text and a
        // missing key give null. The fraction cases come first because Convert.ToInt64 would round
        // 3.5 to 4.
        long? Integral(string key) => properties.GetValueOrDefault(key) switch
        {
            float number when !float.IsInteger(number) => null,
            double number when !double.IsInteger(number) => null,
            decimal number when !decimal.IsInteger(number) => null,
            var value => IsFiniteSafeJsonNumber(value) ? Convert.ToInt64(value, CultureInfo.InvariantCulture) : null,
        };
    }
}
