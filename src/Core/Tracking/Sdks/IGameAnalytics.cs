/*
 * Describes what the game can tell GameAnalytics: setup, identity and consent on one side, and
 * progression, resource, ad and design events on the other. The enums sort an event into the
 * service's fixed categories, while the fields carry the details that have no category.
 */
using Fields = System.Collections.Generic.IReadOnlyDictionary<string, object>;

namespace Quorvanta.Core.Tracking;

public enum GAProgressionStatus { Start, Complete }

public enum GAResourceFlow { Source, Sink }

public enum GAAdAction { Clicked, Show, FailedShow, RewardReceived, Request, Loaded }

public enum GAAdType { Undefined, Video, RewardedVideo, Interstitial, Banner, AppOpen }

public enum GAAdError { Unknown, Offline, NoFill, InternalError, InvalidRequest, UnableToPrecache }

/// <summary>An event's custom fields stand alone: they are never merged with the service's global ones.</summary>
public interface IGameAnalytics
{
    bool IsInitialized { get; }

    void Initialize();

    void SetCustomId(string userId);

    void SetCustomDimension01(string dimension);

    void SetEnabledEventSubmission(bool enabled);

    void NewProgressionEvent(GAProgressionStatus status, string part1, string part2, string? part3, Fields fields);

    /// <summary>
    /// The flow gives the direction. A float holds every whole number exactly only up to
    /// 16,777,216, so larger amounts may be rounded.
    /// </summary>
    void NewResourceEvent(GAResourceFlow flow, string currency, float amount, string itemType, string itemId, Fields fields);

    /// <summary>
    /// The error is null when there is none to report.
    /// </summary>
    void NewAdEvent(GAAdAction action, GAAdType type, string sdkName, string placement, GAAdError? error, Fields fields);

    void NewDesignEvent(string eventId, Fields fields);
}
