/*
 * Shapes an event for Firebase in two steps. MapEventName picks the name, and ProjectParameters
 * then fills the parameters for that name, so it must be given the mapped name. Aliases under
 * Firebase's own keys go in first, followed by the event's properties in order of priority until
 * the limit is reached. Keys that are filtered out vanish silently, while those that found no room
 * are returned to the caller.
 */
using static Quorvanta.Core.Tracking.AnalyticsEventNames;

namespace Quorvanta.Core.Tracking;

/// <summary>Gives an event the names that Firebase's reports know, and chooses the parameters that it has room for.</summary>
internal static class FirebaseEventMapper
{
    /// <summary>
    /// Aliases count toward this limit too: an ad impression with six aliases leaves room for 19
    /// further properties.
    /// </summary>
    public const int MaxParametersPerEvent = 25;

    private const string LevelStart = "level_start";
    private const string LevelEnd = "level_end";
    private const string EarnCurrency = "earn_virtual_currency";
    private const string SpendCurrency = "spend_virtual_currency";
    private const string AdImpression = "ad_impression";
    private const string TutorialBegin = "tutorial_begin";
    private const string TutorialComplete = "tutorial_complete";

    private static readonly HashSet<string> AutomaticallyCollectedParameters =
        ["app_version", "platform", "os_version", "device_model", "device_type", "system_language", "client_timestamp"];

    /// <summary>
    /// Left out of each event's parameters. The build_guid still reaches Firebase, as a user
    /// property that FirebaseAnalyticsProvider sets.
    /// </summary>
    private static readonly HashSet<string> BuildConstantParameters =
        ["build_guid", DefaultAnalyticsContextProvider.EngineVersionKey, "analytics_sdk_version", "event_schema_version"];

    /// <summary>
    /// Only these events carry network_type; ShouldSend removes it from others.
    /// </summary>
    private static readonly HashSet<string> NetworkTypeEvents = [AdRequested, AdLoaded, RemoteConfigSyncFailed, ErrorLogged];

    /// <summary>
    /// Maps a key to the main key that may hold the same value. The key is left out only if both
    /// values are equal: product_id "a" is skipped beside item_id "a", but sent beside item_id "b".
    /// </summary>
    private static readonly Dictionary<string, string> RepeatedAliases = new()
    {
        ["product_id"] = "item_id",
        ["purchase_attempt_id"] = "attempt_id",
        ["price"] = "value",
        ["provider"] = "ad_provider",
    };

    /// <summary>
    /// Priority 3, the first to be given room. A new property that matters in reports must be added
    /// here, or it gets priority 1 and is among the first to be dropped.
    /// </summary>
    private static readonly HashSet<string> EventKeys =
    [
        "abandon_reason", "activated_version", "active_fallback_version", "ad_format", "ad_provider", "ad_unit_id", "amount",
        "attempt_id", "attempt_number", "balance_after", "build_number", "challenge_date", "config_changed", "config_version",
        "content_language", "creative_id", "currency", "difficulty", "duration_ms", "duration_sec", "economy_item_id",
        "economy_item_type", "error_code", "error_message", "error_source", "error_type", "exception_type", "failure_reason",
        "failure_stage", "fallback_source", "gateway", "hint_used", "http_status", "impression_depth", "impression_id", "item_id",
        "item_type", "latency_ms", "level_id", "level_number", "level_type", "mediation_provider", "milestone_index", "milestone_level",
        "next_range_start", "offer_placement", "placement", "player_segment", "previous_version", "product_id", "progress_percent",
        "purchase_attempt_id", "range_end", "range_start", "request_id", "revenue", "revenue_precision", "server_host", "severity",
        "source", "store", "track_id", "transaction_id", "trigger_event", "value",
    ];

    /// <summary>
    /// Priority 2: placed after the event's own keys and before those in neither set.
    /// </summary>
    private static readonly HashSet<string> ContextKeys =
        ["session_id", "remote_config_version", "experiment_variant", "experiment_id", "event_id", "country"];

    /// <summary>
    /// A tutorial step becomes a begin or complete event only for these exact lowercase actions;
    /// with another action it keeps its name. Names without a mapping pass through unchanged.
    /// </summary>
    public static string MapEventName(AnalyticsEvent analyticsEvent) => analyticsEvent.Name switch
    {
        ProgressionStarted => LevelStart,
        ProgressionCompleted => LevelEnd,
        EconomySource => EarnCurrency,
        EconomySink => SpendCurrency,
        AdRevenuePaid => AdImpression,
        TutorialStarted => TutorialBegin,
        TutorialCompleted => TutorialComplete,
        TutorialStep when analyticsEvent.Text("action") is "start" or "begin" => TutorialBegin,
        TutorialStep when analyticsEvent.Text("action") is "complete" => TutorialComplete,
        SessionStarted => "game_session_start",
        SessionEnded => "game_session_end",
        var name => name,
    };

    public static OrderedDictionary<string, object> ProjectParameters(AnalyticsEvent analyticsEvent, string name, out List<string> dropped)
    {
        var parameters = new OrderedDictionary<string, object>(MaxParametersPerEvent);
        AddAliases(analyticsEvent, name, parameters);

        // A pass for each priority keeps the event's own order within it, which a list's sort would not.
        dropped = [];
        // With 20 keys of priority 3, 4 of priority 2 and 3 of priority 1, and no aliases, the
        // first 24 fit, then one of priority 1, and the last two are dropped.
        for (int priority = 3; priority >= 1; priority--)
        {
            foreach ((string key, object value) in analyticsEvent.Properties)
            {
                // An alias already in place wins over a property with the same key. This also
                // keeps Add from throwing on a duplicate, as with ad_format and currency in an ad
                // impression.
                if (GetParameterPriority(key) != priority || parameters.ContainsKey(key) || !ShouldSend(analyticsEvent, key, value))
                    continue;

                if (parameters.Count < MaxParametersPerEvent)
                    parameters.Add(key, ToParameter(value));
                else
                    dropped.Add(key);
            }
        }

        return parameters;
    }

    private static void AddAliases(AnalyticsEvent analyticsEvent, string name, OrderedDictionary<string, object> parameters)
    {
        switch (name)
        {
            case LevelStart or LevelEnd:
                // The number is preferred, and the id stands in when the number is absent or does
                // not convert.
                Add("level", (object?)analyticsEvent.Integer("level_number") ?? analyticsEvent.Text("level_id"));
                // An event that came under the name level_end by itself, and not from
                // ProgressionCompleted, gets 0.
                if (name == LevelEnd)
                    Add("success", analyticsEvent.Name == ProgressionCompleted ? 1L : 0L);
                break;
            case EarnCurrency or SpendCurrency:
                Add("virtual_currency_name", analyticsEvent.Text("currency"));
                Add("value", analyticsEvent.Number("amount"));
                break;
            case AdImpression:
                Add("ad_platform", analyticsEvent.Text("mediation_provider"));
                Add("ad_source", analyticsEvent.Text("ad_provider"));
                Add("ad_unit_name", analyticsEvent.Text("ad_unit_id"));
                Add("ad_format", analyticsEvent.Text("ad_format"));
                Add("currency", analyticsEvent.Text("currency"));
                Add("value", analyticsEvent.Number("revenue"));
                break;
        }

        // Skips absent values, so they take up no room. The aliases within one case must differ,
        // since adding a key twice throws.
        void Add(string alias, object? value)
        {
            if (value is not null)
                parameters.Add(alias, value);
        }
    }

    private static int GetParameterPriority(string key) => EventKeys.Contains(key) ? 3 : ContextKeys.Contains(key) ? 2 : 1;

    private static bool ShouldSend(AnalyticsEvent analyticsEvent, string key, object value) =>
        !AutomaticallyCollectedParameters.Contains(key)
        && !BuildConstantParameters.Contains(key)
        && !(RepeatedAliases.TryGetValue(key, out string? mainKey) && Equals(value, analyticsEvent.Properties.GetValueOrDefault(mainKey)))
        && (key != "network_type" || NetworkTypeEvents.Contains(analyticsEvent.Name));

    /// <summary>
    /// Reduces values to string, long or double. For example, true becomes 1, a decimal 1.5 becomes
    /// the double 1.5, and an enum becomes its name. An unsigned 64-bit number becomes text, as it
    /// may not fit a long.
    /// </summary>
    private static object ToParameter(object? value) => value switch
    {
        string or long or double => value,
        bool or sbyte or byte or short or ushort or int or uint => Convert.ToInt64(value),
        float or decimal => Convert.ToDouble(value),
        _ => value?.ToString() ?? "",
    };
}
