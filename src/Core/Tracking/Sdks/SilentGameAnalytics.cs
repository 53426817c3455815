/*
 * Answers for GameAnalytics by writing each call, with its arguments by name, to the call log
 * under that provider's name. With a null log the writing is skipped and the rest still runs. The
 * only state is the initialised flag, which no other method here checks, so events are logged the
 * same before and after Initialize.
 */
using Fields = System.Collections.Generic.IReadOnlyDictionary<string, object>;

namespace Quorvanta.Core.Tracking;

/// <summary>Lets itself be initialised, and sends nothing.</summary>
internal sealed class SilentGameAnalytics(CallLog? log) : IGameAnalytics
{
    private const string Service = AnalyticsRoutingPolicy.GameAnalyticsProvider;

    /// <summary>
    /// False until Initialize has run; nothing sets it back.
    /// </summary>
    public bool IsInitialized { get; private set; }

    public void Initialize()
    {
        log?.Write(Service, nameof(Initialize));
        // Set even when there is no log, so a caller that looks at the flag sees a started service
        // either way.
        IsInitialized = true;
    }

    public void SetCustomId(string userId) => log?.Write(Service, nameof(SetCustomId), ("userId", userId));

    public void SetCustomDimension01(string dimension) => log?.Write(Service, nameof(SetCustomDimension01), ("dimension", dimension));

    public void SetEnabledEventSubmission(bool enabled) => log?.Write(Service, nameof(SetEnabledEventSubmission), ("enabled", enabled));

    /// <summary>
    /// A null part3 is still passed to the log under its name, so the entry has the same five
    /// arguments for each call.
    /// </summary>
    public void NewProgressionEvent(GAProgressionStatus status, string part1, string part2, string? part3, Fields fields) => log?.Write(
        Service, nameof(NewProgressionEvent), ("status", status), ("part1", part1), ("part2", part2), ("part3", part3), ("fields", fields));

    public void NewResourceEvent(GAResourceFlow flow, string currency, float amount, string itemType, string itemId, Fields fields) =>
        log?.Write(
            Service, nameof(NewResourceEvent), ("flow", flow), ("currency", currency), ("amount", amount), ("itemType", itemType),
            ("itemId", itemId), ("fields", fields));

    public void NewAdEvent(GAAdAction action, GAAdType type, string sdkName, string placement, GAAdError? error, Fields fields) =>
        log?.Write(
            Service, nameof(NewAdEvent), ("action", action), ("type", type), ("sdkName", sdkName), ("placement", placement),
            ("error", error), ("fields", fields));

    public void NewDesignEvent(string eventId, Fields fields) =>
        log?.Write(Service, nameof(NewDesignEvent), ("eventId", eventId), ("fields", fields));
}
