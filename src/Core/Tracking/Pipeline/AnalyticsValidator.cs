/*
 * Checks events and single properties against fixed rules and reports the first fault found as
 * text, or null when there is none. The dispatcher calls TryValidate on each enriched event, and
 * TryValidateProperty when a global or user property is set. Both end in the same property check,
 * so a property that was accepted alone does not fail later inside an event, though it still
 * counts towards the event's maximum.
 */
using System.Buffers;
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Tracking;

/// <summary>Decides what may leave the game: names that every service takes, small plain values, nothing personal or secret.</summary>
public static class AnalyticsValidator
{
    public const int MaxEventNameLength = 40;
    public const int MaxPropertyNameLength = 40;
    public const int MaxPropertyCount = 40;
    public const int MaxStringValueLength = 256;

    private static readonly SearchValues<char> NameCharacters = SearchValues.Create("abcdefghijklmnopqrstuvwxyz0123456789_");
    private static readonly string[] ReservedEventPrefixes = ["firebase_", "google_", "ga_"];

    /// <summary>
    /// Matched against the whole name. Lower case entries are enough, since names with capitals
    /// have already failed IsValidName.
    /// </summary>
    private static readonly HashSet<string> SensitivePropertyNames =
    [
        "access_token", "auth_token", "email", "message", "phone", "purchase_token", "raw_deeplink", "receipt", "stack_trace", "token",
        "word", "word_text",
    ];

    public static bool TryValidate([NotNullWhen(true)] AnalyticsEvent? analyticsEvent, [NotNullWhen(false)] out string? error)
    {
        error = analyticsEvent is null ? "Event cannot be null." : FindFault(analyticsEvent);
        return analyticsEvent is not null && error is null;
    }

    public static bool TryValidateProperty(string name, object? value, [NotNullWhen(false)] out string? error)
    {
        error = FindFault(name, value);
        return error is null;
    }

    /// <summary>
    /// The list pattern also turns away null and the empty string. "level_2" passes, while
    /// "2_level", "_level" and "Level" fail on their first character.
    /// </summary>
    public static bool IsValidName(string? value, int maxLength) =>
        value is [>= 'a' and <= 'z', ..] && value.Length <= maxLength && !value.AsSpan().ContainsAnyExcept(NameCharacters);

    /// <summary>
    /// Null, enums, dates and collections are not supported; callers convert them to text or a
    /// number first.
    /// </summary>
    public static bool IsSupportedValue(object? value) =>
        value is string or bool or sbyte or byte or short or ushort or int or uint or long or ulong or float or double or decimal;

    private static string? FindFault(AnalyticsEvent analyticsEvent)
    {
        string name = analyticsEvent.Name;
        if (!IsValidName(name, MaxEventNameLength))
            return $"Event name '{name}' must be snake_case and at most {MaxEventNameLength} characters.";

        foreach (string prefix in ReservedEventPrefixes)
        {
            if (name.StartsWith(prefix, StringComparison.Ordinal))
                return $"Event name '{name}' uses reserved prefix '{prefix}'.";
        }

        // Counted before the properties are walked, so an oversized event costs no further checks.
        if (analyticsEvent.Properties.Count > MaxPropertyCount)
            return $"Event '{name}' has {analyticsEvent.Properties.Count} properties; maximum is {MaxPropertyCount}.";

        foreach ((string key, object value) in analyticsEvent.Properties)
        {
            if (FindFault(key, value) is { } fault)
                return fault;
        }

        return null;
    }

    private static string? FindFault(string name, object? value)
    {
        if (!IsValidName(name, MaxPropertyNameLength))
            return $"Property name '{name}' must be snake_case and at most {MaxPropertyNameLength} characters.";
        if (!IsSupportedValue(value))
            return $"Property '{name}' has unsupported value type '{value?.GetType().Name ?? "null"}'.";
        if (SensitivePropertyNames.Contains(name))
            return $"Property '{name}' is blocked because it may contain sensitive or unbounded data.";
        // A string of 256 characters passes and one of 257 fails. It is refused, not cut.
        return value is string { Length: > MaxStringValueLength }
            ? $"Property '{name}' exceeds the {MaxStringValueLength}-character limit."
            : null;
    }
}
