/*
 * Turns calls from the game into named events. Each method starts an EventBuilder with Event,
 * chains steps that add properties, and ends in Send or SendIfGiven, whose result it returns.
 * Private helpers at the end of the class hold the property groups that several events share, so
 * that a key is spelled alike in all of them. The class keeps no state: IDs that tie events
 * together, such as an attempt ID, are held by the caller and passed in again with each call.
 */
using static Quorvanta.Core.Tracking.AnalyticsEventNames;
using static Quorvanta.Core.Tracking.AnalyticsText;
using static Quorvanta.Core.Tracking.EventBuilder;

namespace Quorvanta.Core.Tracking;

/// <summary>The one place where product events and their properties are spelled. Each call tells whether the event was accepted.</summary>
public static class ProductAnalytics
{
    /// <summary>
    /// Set as a user property and not as an event, so it goes through the dispatcher's user
    /// property check and is replayed when providers start.
    /// </summary>
    public const string AppLanguageUserProperty = "app_language";

    /// <summary>
    /// Gives 32 hexadecimal digits without hyphens, and a new value on each call. The caller keeps
    /// it and passes the same one to the started, completed or abandoned event of that attempt.
    /// </summary>
    public static string NewAttemptId() => Guid.NewGuid().ToString("N");

    public static bool SetAppLanguage(string? languageCode) =>
        Analytics.SetUserProperty(AppLanguageUserProperty, NormalizeToken(languageCode));

    public static bool TrackScreenOpened(string? screenName, string? levelType = null, string? levelId = null) =>
        Event(ScreenOpened).Token("screen_name", screenName).OptionalLevel(levelType, levelId).Send();

    public static bool TrackPopupOpened(
        string? screenName, string? popupName, string? levelType = null, string? levelId = null,
        string? messageType = null, string? result = null) =>
        Event(PopupOpened).Token("screen_name", screenName).Token("popup_name", popupName).OptionalLevel(levelType, levelId)
            .OptionalToken("message_type", messageType).OptionalToken("result", result).Send();

    /// <summary>
    /// The cost defaults to 0 and goes through IfPositive, for popups whose answer costs nothing;
    /// TrackHintUsed takes its cost through AtLeastZero instead.
    /// </summary>
    public static bool TrackPopupResponded(
        string? screenName, string? popupName, string? response, long coinCost = 0, string? levelType = null, string? levelId = null) =>
        Event(PopupResponded).Token("screen_name", screenName).Token("popup_name", popupName).Token("response", response)
            .IfPositive("coin_cost", coinCost).OptionalLevel(levelType, levelId).Send();

    public static bool TrackTabSelected(string? screenName, string? tabName) =>
        Event(TabSelected).Token("screen_name", screenName).Token("tab_name", tabName).Send();

    public static bool TrackLanguageSelected(string? languageCode) => Event(LanguageSelected).Token("language_code", languageCode).Send();

    public static bool TrackFeedbackSubmitted(string? screenName, string? result) =>
        Event(FeedbackSubmitted).Token("screen_name", screenName).Token("result", result).Send();

    public static bool TrackInviteShared(string? channel) => Event(InviteShared).Token("channel", channel).Send();

    public static bool TrackReferralSubmitted(string? screenName, string? result) =>
        Event(ReferralSubmitted).Token("screen_name", screenName).Token("result", result).Send();

    public static bool TrackRateUsResponded(string? response, int starCount = 0) =>
        Event(RateUsResponded).Token("response", response).IfPositive("star_count", starCount).Send();

    /// <summary>
    /// The build number is handed over as text with a prefix, so 120 becomes "build_120". The error
    /// is described by codes and type names only; the validator refuses properties called "message"
    /// or "stack_trace", and one such key would lose the whole event.
    /// </summary>
    public static bool TrackError(
        string? errorCode, string? errorType, string? severity, string? triggerEvent, bool userVisible, string? screenName,
        string? errorSource = null, string? exceptionType = null) =>
        Event(ErrorLogged).Token("error_code", errorCode).Token("error_type", errorType).Token("severity", severity)
            .Token("trigger_event", triggerEvent).Value("user_visible", userVisible).Token("screen_name", screenName)
            .Token("build_number", $"build_{Utils.GetBuildNumber()}", maxLength: 32)
            .OptionalToken("error_source", errorSource).OptionalToken("exception_type", exceptionType).Send();

    /// <summary>
    /// Has no properties of its own; the context and global ones are added later by the dispatcher.
    /// </summary>
    public static bool TrackSpinnerSpun() => Event(SpinnerSpun).Send();

    /// <summary>
    /// Shares TrackClaim with the daily shop, so both claims carry the same keys and differ in the
    /// event name alone.
    /// </summary>
    public static bool TrackSpinnerClaimed(string? claimMode, string? rewardType, long rewardAmount, string? transactionId) =>
        TrackClaim(SpinnerClaimed, claimMode, rewardType, rewardAmount, transactionId);

    public static bool TrackDailyShopRewardClaimed(string? claimMode, string? rewardType, long rewardAmount, string? transactionId) =>
        TrackClaim(DailyShopRewardClaimed, claimMode, rewardType, rewardAmount, transactionId);

    public static bool TrackTutorialStarted(string? tutorialName, string? stepId, string? levelType = null, string? levelId = null) =>
        TrackTutorial(TutorialStarted, tutorialName, stepId, levelType, levelId);

    public static bool TrackTutorialCompleted(string? tutorialName, string? stepId, string? levelType = null, string? levelId = null) =>
        TrackTutorial(TutorialCompleted, tutorialName, stepId, levelType, levelId);

    public static bool TrackLiveOpsShown(string? liveOpsType, string? promotionId) => TrackLiveOps(LiveOpsShown, liveOpsType, promotionId);

    public static bool TrackLiveOpsClicked(string? liveOpsType, string? promotionId) =>
        TrackLiveOps(LiveOpsClicked, liveOpsType, promotionId);

    public static bool TrackNotificationReceived(string? notificationType, string? deepLinkTarget, string? notificationSource) =>
        TrackNotification(NotificationReceived, notificationType, deepLinkTarget, notificationSource);

    public static bool TrackNotificationOpened(string? notificationType, string? deepLinkTarget, string? notificationSource) =>
        TrackNotification(NotificationOpened, notificationType, deepLinkTarget, notificationSource);

    /// <summary>
    /// isDeferred has three states: null, the default, is for callers that do not know, and differs
    /// from a known false.
    /// </summary>
    public static bool TrackDeepLinkOpened(
        string? deepLinkTarget, string? deepLinkSource, string? notificationType = null, string? notificationSource = null,
        bool? isDeferred = null, string? provider = null, string? campaignId = null) =>
        Event(DeepLinkOpened).Token("deeplink_target", deepLinkTarget).Token("deeplink_source", deepLinkSource)
            .OptionalToken("notif_type", notificationType).OptionalToken("notif_source", notificationSource)
            .OptionalValue("is_deferred", isDeferred).OptionalToken("provider", provider)
            .OptionalToken("campaign_id", campaignId, IdLength).Send();

    /// <summary>
    /// Under the default routes this event goes to GameAnalytics and to no other of the outside
    /// services listed there.
    /// </summary>
    public static bool TrackHintUsed(string? levelType, string? levelId, string? hintType, string? hintSource, long coinCost) =>
        Event(HintUsed).Token("level_type", levelType).Token("level_id", levelId).Token("hint_type", hintType)
            .Token("hint_source", hintSource).AtLeastZero("coin_cost", coinCost).Send();

    public static bool TrackShuffleUsed(string? levelType, string? levelId) =>
        Event(ShuffleUsed).Token("level_type", levelType).Token("level_id", levelId).Send();

    /// <summary>
    /// The selected day is written as "challenge_day" by Calendar, the same key that the day and
    /// attempt events use.
    /// </summary>
    public static bool TrackMonthlyChallengeCalendarOpened(
        string? trackId, string? calendarId, int calendarYear, int calendarMonth, int selectedDay, int completedDays) =>
        Event(MonthlyChallengeCalendarOpened).Calendar(trackId, calendarId, calendarYear, calendarMonth, selectedDay)
            .AtLeastZero("completed_days", completedDays).Send();

    public static bool TrackMonthlyChallengeDaySelected(
        string? trackId, string? calendarId, int year, int month, int day,
        string? dayState, int attemptCount, string? challengeContentId) =>
        Event(MonthlyChallengeDaySelected).Calendar(trackId, calendarId, year, month, day).Token("day_state", dayState)
            .AtLeastZero("attempt_count", attemptCount).OptionalToken("challenge_content_id", challengeContentId, IdLength).Send();

    /// <summary>
    /// The attempt ID is used twice: as a property and as the condition of SendIfGiven, since an
    /// attempt without an ID could not be matched with its later events.
    /// </summary>
    public static bool TrackMonthlyChallengeAttemptStarted(
        string? trackId, string? calendarId, int year, int month, int day,
        string? attemptId, string? challengeContentId, string? entryFlow, int attemptNumber) =>
        Event(MonthlyChallengeAttemptStarted).Calendar(trackId, calendarId, year, month, day).Identifier("attempt_id", attemptId)
            .Token("entry_flow", entryFlow).IfPositive("attempt_number", attemptNumber)
            .OptionalToken("challenge_content_id", challengeContentId, IdLength).SendIfGiven(attemptId);

    /// <summary>
    /// No attempt came about, so there is no ID to pass and the event ends in a plain Send.
    /// </summary>
    public static bool TrackMonthlyChallengeAttemptStartFailed(
        string? trackId, string? calendarId, int year, int month, int day, string? entrySource, string? failureReason) =>
        Event(MonthlyChallengeAttemptStartFailed).Calendar(trackId, calendarId, year, month, day)
            .Token("entry_source", entrySource).Token("failure_reason", failureReason).Send();

    /// <summary>
    /// The previous attempt's ID is optional and does not decide about sending, unlike the ID of a
    /// started attempt.
    /// </summary>
    public static bool TrackMonthlyChallengeRetrySelected(
        string? trackId, string? calendarId, int year, int month, int day, string? previousAttemptId, string? retryMethod) =>
        Event(MonthlyChallengeRetrySelected).Calendar(trackId, calendarId, year, month, day)
            .OptionalToken("previous_attempt_id", previousAttemptId, IdLength).Token("retry_method", retryMethod).Send();

    /// <summary>
    /// The transaction ID is both a property and the condition for sending, as in TrackClaim.
    /// completedDays is the player's count, separate from the day that Calendar writes.
    /// </summary>
    public static bool TrackMonthlyChallengeRewardGranted(
        string? trackId, string? calendarId, int year, int month, int day,
        string? milestoneId, string? rewardType, long rewardAmount, string? claimMode, string? transactionId, int completedDays) =>
        Event(MonthlyChallengeRewardGranted).Calendar(trackId, calendarId, year, month, day).Token("milestone_id", milestoneId, IdLength)
            .Token("reward_type", rewardType).AtLeastZero("reward_amount", rewardAmount).Token("claim_mode", claimMode)
            .Identifier("transaction_id", transactionId).AtLeastZero("completed_days", completedDays).SendIfGiven(transactionId);

    /// <summary>
    /// Attempt writes the same keys here as for the completed and abandoned events, so the three
    /// can be compared level by level.
    /// </summary>
    public static bool TrackProgressionStarted(ProgressionLevel level, string? difficulty, string? attemptId) =>
        Event(ProgressionStarted).Attempt(level, difficulty, attemptId).SendIfGiven(attemptId);

    public static bool TrackProgressionCompleted(
        ProgressionLevel level, string? difficulty, string? attemptId, int hintUsed, double durationSeconds) =>
        Event(ProgressionCompleted).Attempt(level, difficulty, attemptId).Effort(hintUsed, durationSeconds).SendIfGiven(attemptId);

    /// <summary>
    /// Progress is a percentage from 0 to 100, not a fraction: 130 is sent as 100 and -5 as 0. Null
    /// stays null, so unknown progress is not mistaken for 0.
    /// </summary>
    public static bool TrackProgressionAbandoned(
        ProgressionLevel level, string? difficulty, string? attemptId, string? abandonReason,
        int hintUsed, double durationSeconds, double? progressPercent = null) =>
        Event(ProgressionAbandoned).Attempt(level, difficulty, attemptId).Token("abandon_reason", abandonReason)
            .Effort(hintUsed, durationSeconds)
            .OptionalValue("progress_percent", progressPercent is { } percent ? Math.Clamp(percent, 0, 100) : null).SendIfGiven(attemptId);

    /// <summary>
    /// Named by the caller through milestoneName; the numbered milestones have their own event,
    /// TrackProgressionMilestoneReached.
    /// </summary>
    public static bool TrackProgressionUnlocked(ProgressionLevel level, string? milestoneName) =>
        Event(ProgressionUnlocked).Token("milestone_name", milestoneName).Level(level).Send();

    /// <summary>Sends only for a level whose number is a multiple of the interval.</summary>
    public static bool TrackProgressionMilestoneReached(ProgressionLevel level, int milestoneInterval)
    {
        int number = level.LevelNumber;
        // The interval is tested first, because the remainder by 0 would throw. With an interval
        // of 10, level 25 leaves 5 and nothing is sent, so false often means only that no
        // milestone was due.
        if (milestoneInterval <= 0 || number <= 0 || number % milestoneInterval != 0)
            return false;

        // For level 30 and an interval of 10 this gives index 3, a range from 21 to 30 and a next
        // range starting at 31. With an interval of 1 the range starts and ends at the level
        // itself.
        return Event(ProgressionMilestoneReached).Value("milestone_level", number).Value("milestone_index", number / milestoneInterval)
            .Value("range_start", number - milestoneInterval + 1).Value("range_end", number).Value("next_range_start", number + 1)
            .Level(level).Send();
    }

    /// <summary>
    /// Used for rewards from the spinner and the daily shop. The transaction ID reaches SendIfGiven
    /// as well as the property, so it takes part in deciding whether the event goes out.
    /// </summary>
    private static bool TrackClaim(string eventName, string? claimMode, string? rewardType, long rewardAmount, string? transactionId) =>
        Event(eventName).Token("claim_mode", claimMode).Token("reward_type", rewardType).AtLeastZero("reward_amount", rewardAmount)
            .Identifier("transaction_id", transactionId).SendIfGiven(transactionId);

    /// <summary>
    /// The started and completed events take the same step and level keys, which lets a tutorial's
    /// two ends be paired.
    /// </summary>
    private static bool TrackTutorial(string eventName, string? tutorialName, string? stepId, string? levelType, string? levelId) =>
        Event(eventName).Token("tutorial_name", tutorialName).Token("step_id", stepId).OptionalLevel(levelType, levelId).Send();

    private static bool TrackLiveOps(string eventName, string? liveOpsType, string? promotionId) =>
        Event(eventName).Token("liveops_type", liveOpsType).Token("promotion_id", promotionId).Send();

    /// <summary>
    /// The target is written under "deeplink_target", the key that TrackDeepLinkOpened uses too, so
    /// a notification can be followed to the link it opened.
    /// </summary>
    private static bool TrackNotification(string eventName, string? type, string? target, string? source) =>
        Event(eventName).Token("notif_type", type).Token("deeplink_target", target).Token("notif_source", source).Send();

    /// <summary>
    /// For events that may happen outside a level. IdLength is passed for the ID only; the level
    /// type keeps the step's default length.
    /// </summary>
    private static EventBuilder OptionalLevel(this EventBuilder builder, string? levelType, string? levelId) =>
        builder.OptionalToken("level_type", levelType).OptionalToken("level_id", levelId, IdLength);

    /// <summary>
    /// Common to all monthly challenge events. The key names are the same as in Level, so a rename
    /// has to be made in both.
    /// </summary>
    private static EventBuilder Calendar(this EventBuilder builder, string? trackId, string? calendarId, int year, int month, int day) =>
        builder.Token("track_id", trackId).Token("calendar_id", calendarId)
            .AtLeastZero("calendar_year", year).AtLeastZero("calendar_month", month).AtLeastZero("challenge_day", day);

    private static EventBuilder Attempt(this EventBuilder builder, ProgressionLevel level, string? difficulty, string? attemptId) =>
        builder.Token("difficulty", difficulty).Level(level).Identifier("attempt_id", attemptId);

    /// <summary>
    /// Only for events that end an attempt; the duration is in seconds and may have a fraction.
    /// </summary>
    private static EventBuilder Effort(this EventBuilder builder, int hintUsed, double durationSeconds) =>
        builder.AtLeastZero("hint_used", hintUsed).AtLeastZero("duration_sec", durationSeconds);

    private static EventBuilder Level(this EventBuilder builder, ProgressionLevel level)
    {
        // The result of this chain is thrown away, so the method relies on the builder's steps
        // changing the builder itself. If they returned a new one instead, these properties would
        // be lost.
        builder.Token("level_type", level.LevelType).Token("level_id", level.LevelId, IdLength)
            .IfPositive("level_number", level.LevelNumber)
            .OptionalToken("content_language", level.ContentLanguage).OptionalToken("track_id", level.TrackId);
        // A year above 0 marks a level that belongs to a calendar. For other levels the year,
        // month and day are left out, so that they do not arrive as zeros.
        if (level.CalendarYear > 0)
        {
            builder.OptionalToken("calendar_id", level.CalendarId).Value("calendar_year", level.CalendarYear)
                .Value("calendar_month", level.CalendarMonth).Value("challenge_day", level.ChallengeDay);
        }

        // Outside the condition: a challenge date is passed on even when the level has no calendar
        // year.
        return builder.OptionalToken("challenge_date", level.ChallengeDate);
    }
}
