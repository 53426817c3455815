/*
 * Turns an analytics event into the name and properties that the backend takes, or refuses it.
 * TryMap settles the name first, because the name decides which properties are required. The level
 * and economy steps then write those in their final form, and CopyTheRest adds what else may go
 * out, without replacing anything already written. The static tables are only read, and each call
 * fills its own dictionary, so calls share no changing state.
 */
using System.Diagnostics.CodeAnalysis;
using static Quorvanta.Core.Tracking.AnalyticsEventNames;
using Mapped = System.Collections.Generic.OrderedDictionary<string, object?>;

namespace Quorvanta.Core.Tracking;

/// <summary>Puts an event into the backend's vocabulary, without anything personal or secret, or refuses it.</summary>
internal static class NorvekEventMapper
{
    /// <summary>
    /// Counts the required properties too, as the check looks at the whole dictionary.
    /// </summary>
    private const int MaximumMappedProperties = 64;
    private const int MaximumStringLength = 512;
    private const int MaximumKeyLength = 128;
    /// <summary>
    /// 2^53 - 1: up to here a double holds every whole number exactly, so a JSON reader that parses
    /// numbers as doubles doesn't round them.
    /// </summary>
    private const long MaximumSafeJsonInteger = 9_007_199_254_740_991;

    /// <summary>
    /// Found anywhere in a key, so "token" also drops "push_token_id". The parts must be
    /// lower-case, since the key is lowered before the search.
    /// </summary>
    private static readonly string[] SensitiveNameParts =
        ["password", "secret", "receipt", "proof", "token", "email", "phone", "device_id", "advertising_id"];

    /// <summary>Those that none of the parts above gives away.</summary>
    private static readonly HashSet<string> SensitivePropertyNames = new(StringComparer.OrdinalIgnoreCase)
    {
        "device_model", "adid", "idfa", "gaid", "display_name", "user_name", "username", "first_name", "last_name", "full_name",
        "player_id", "playfab_id", "user_id", "raw_response", "response_body", "request_body", "serialized_model", "network_country",
    };

    private static readonly string[] GrantTriggerParts =
        ["purchase", "reward", "grant", "ad", "offer", "shop", "spinner", "daily", "referral", "notification", "liveops"];

    /// <summary>
    /// The name is set even when the event is refused; the properties are null exactly then.
    /// </summary>
    public static bool TryMap(
        AnalyticsEvent sent, out string name, [NotNullWhen(true)] out IReadOnlyDictionary<string, object?>? properties)
    {
        name = MapEventName(sent);
        var mapped = new Mapped(sent.Properties.Count);
        // Goes by the mapped name, so an event that was already sent as "level_start" must meet
        // the same demands as a renamed one. Other names need at least three characters and a
        // valid form.
        bool isComplete = name switch
        {
            "level_start" or "level_complete" or "level_fail" => TryAddLevel(sent, name, mapped),
            "economy_earn" or "economy_spend" or "economy_grant" => TryAddEconomy(sent, mapped),
            _ => name.Length >= 3 && AnalyticsValidator.IsValidName(name, maxLength: 64),
        };
        if (isComplete)
            CopyTheRest(sent, mapped);
        properties = isComplete ? mapped : null;
        return isComplete;
    }

    private static string MapEventName(AnalyticsEvent sent) => sent.Name switch
    {
        ProgressionStarted => "level_start",
        ProgressionCompleted => "level_complete",
        ProgressionAbandoned => "level_fail",
        EconomySink => "economy_spend",
        EconomySource => IsSystemGrant(sent) ? "economy_grant" : "economy_earn",
        var name => name,
    };

    /// <summary>
    /// A source with the trigger "daily_bonus" holds "daily" and becomes "economy_grant"; one
    /// without a trigger stays "economy_earn".
    /// </summary>
    private static bool IsSystemGrant(AnalyticsEvent sent) =>
        GetString(sent, "trigger_event", 128) is { } trigger && HoldsAny(trigger, GrantTriggerParts);

    private static bool TryAddLevel(AnalyticsEvent sent, string name, Mapped mapped)
    {
        if (GetString(sent, "level_id", 128) is not { } levelId)
            return false;

        mapped["level_id"] = levelId;
        // 12.3456 seconds become 12346 ms. A missing, negative or non-finite duration is left out
        // without refusing the event, and the cap comes before the cast so that a huge value still
        // fits a long.
        if (sent.Number("duration_sec") is >= 0 and double seconds && double.IsFinite(seconds))
            mapped["duration_ms"] = (long)Math.Min(MaximumSafeJsonInteger, Math.Round(seconds * 1000, MidpointRounding.AwayFromZero));
        if (name == "level_fail" && GetString(sent, "abandon_reason", 256) is { } reason)
            mapped["fail_reason"] = reason;
        return true;
    }

    private static bool TryAddEconomy(AnalyticsEvent sent, Mapped mapped)
    {
        // Without a currency, or with an amount of zero or less, the event is refused as a whole.
        if (GetString(sent, "currency", 64) is not { } currency
            || sent.Integer("amount") is not (>= 1 and <= MaximumSafeJsonInteger and long amount))
            return false;

        mapped["currency"] = currency;
        mapped["amount"] = amount;
        // A missing trigger and the Unknown placeholder both count as "gameplay".
        mapped["source"] = GetString(sent, "trigger_event", 128) is { } trigger and not AnalyticsText.Unknown ? trigger : "gameplay";
        if (GetString(sent, "item_id", 128) is { } itemId)
            mapped["item_id"] = itemId;
        return true;
    }

    // The backend gives events their own id and session.
    private static void CopyTheRest(AnalyticsEvent sent, Mapped mapped)
    {
        foreach ((string key, object raw) in sent.Properties)
        {
            // The required properties are in by now, so the limit can only cost later ones, in the
            // order they were sent.
            if (mapped.Count >= MaximumMappedProperties)
                return;
            // TryAdd keeps what the earlier steps wrote: a trimmed "level_id" isn't replaced by
            // the raw one.
            if (key is not ("session_id" or "duration_sec") && !ShouldDrop(key) && TryNormalizePrimitive(raw, out object? value))
                mapped.TryAdd(key == "event_id" ? "source_event_id" : key, value);
        }
    }

    /// <summary>
    /// The suffix catches keys such as "friend_user_id"; the bare "user_id" is in the set.
    /// </summary>
    private static bool ShouldDrop(string key) =>
        string.IsNullOrWhiteSpace(key) || key.Length > MaximumKeyLength || SensitivePropertyNames.Contains(key)
        || HoldsAny(key, SensitiveNameParts) || key.EndsWith("_user_id", StringComparison.OrdinalIgnoreCase);

    private static bool TryNormalizePrimitive(object? raw, out object? value)
    {
        // Small integers are widened to long. NaN, infinity, numbers beyond the safe range and
        // other types end as null.
        value = raw switch
        {
            string text => AnalyticsText.Cut(text, MaximumStringLength),
            bool => raw,
            sbyte or byte or short or ushort or int or uint => Convert.ToInt64(raw),
            long and >= -MaximumSafeJsonInteger and <= MaximumSafeJsonInteger => raw,
            ulong number when number <= MaximumSafeJsonInteger => (long)number,
            float number when float.IsFinite(number) => (double)number,
            double number when double.IsFinite(number) => raw,
            decimal number when Math.Abs(number) <= MaximumSafeJsonInteger => raw,
            _ => null,
        };
        // Tells a null that was sent, which is kept, from a value that was refused.
        return value is not null || raw is null;
    }

    /// <summary>
    /// Blank text counts as missing, so a "level_id" of spaces refuses a level event.
    /// </summary>
    private static string? GetString(AnalyticsEvent sent, string key, int maxLength) =>
        sent.Text(key)?.Trim() is { Length: > 0 } text ? AnalyticsText.Cut(text, maxLength) : null;

    private static bool HoldsAny(string text, string[] parts)
    {
        // The invariant culture keeps the match the same on a device set to, say, Turkish, where
        // "I" lowers differently.
        string lower = text.ToLowerInvariant();
        foreach (string part in parts)
        {
            if (lower.Contains(part, StringComparison.Ordinal))
                return true;
        }

        return false;
    }
}
