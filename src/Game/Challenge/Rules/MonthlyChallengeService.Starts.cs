/*
 * Opens a day of the current month for play and hands the attempt to the launcher. The public
 * methods differ in the entry flow and in whether a rewarded ad was watched, and they meet in
 * Start. Start builds today's view of the track, loads the record, and asks RefusalOf whether the
 * day may open. If so, it closes attempts that are still open, writes the new one into the day,
 * saves, and launches with a context copied from that day. A refusal comes back as a failed
 * result, not as an exception.
 */
using Quorvanta.Game.Challenge.Rules.Dates;
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Challenge.Rules;

public sealed partial class MonthlyChallengeService
{
    /// <summary>
    /// Without an ad only a free day opens. Other days that could be played answer
    /// RewardedAdRequired, or say why not even an ad would help.
    /// </summary>
    public MonthlyChallengeStartResult StartAttempt(int day) => StartCalendarAttempt(day, rewardedAdCompleted: false);

    public MonthlyChallengeStartResult StartCalendarAttempt(int day, bool rewardedAdCompleted) =>
        Start(day, MonthlyChallengeEntryFlow.RewardedCalendarAd, rewardedAdCompleted);

    public MonthlyChallengeStartResult StartFailedEndingRetry(int day, bool rewardedAdCompleted) =>
        Start(day, MonthlyChallengeEntryFlow.FailedEndingRewardedRetry, rewardedAdCompleted);

    /// <summary>
    /// Null means that the day may start. The order of the arms matters: the state of the day comes
    /// first, then the demand that a retry follows a failure, and the ad last. So a retry without a
    /// failed result is refused even on a free day.
    /// </summary>
    private static MonthlyChallengeStartFailureReason? RefusalOf(
        TrackToday today, MonthlyChallengeDaySaveData day, MonthlyChallengeEntryFlow paidFlow, bool rewardedAdCompleted)
    {
        bool hasFailed =
            day.LastResult is MonthlyChallengeAttemptResultStatus.Failed or MonthlyChallengeAttemptResultStatus.RecoveredAsFailed;
        // The last arm asks VideoRefusalOf before it looks at the ad, so a day whose ad limit is
        // used up answers with the limit and not with RewardedAdRequired.
        return today.EvaluateDayState(day.Day, day) switch
        {
            MonthlyChallengeDayState.FutureLocked => MonthlyChallengeStartFailureReason.FutureDay,
            MonthlyChallengeDayState.InProgress => MonthlyChallengeStartFailureReason.MaxAttemptsReached,
            MonthlyChallengeDayState.Completed => MonthlyChallengeStartFailureReason.CompletedNotReplayable,
            MonthlyChallengeDayState.Lost => MonthlyChallengeStartFailureReason.LostNotRecoverable,
            MonthlyChallengeDayState.Unavailable => MonthlyChallengeStartFailureReason.PreviousMonth,
            _ when paidFlow == MonthlyChallengeEntryFlow.FailedEndingRewardedRetry && !hasFailed =>
                MonthlyChallengeStartFailureReason.FailedRetryUnavailable,
            MonthlyChallengeDayState.AvailableFree => null,
            _ => today.VideoRefusalOf(day) ?? (rewardedAdCompleted ? null : MonthlyChallengeStartFailureReason.RewardedAdRequired),
        };
    }

    /// <summary>
    /// Copies the day as it stands, so the attempt and content ids must already be set. StarsBefore
    /// is the day's best before this attempt.
    /// </summary>
    private static MonthlyChallengeAttemptContext ContextOf(
        MonthlyChallengeTrackConfig track, MonthlyChallengeCalendarDate date, MonthlyChallengeDaySaveData day,
        MonthlyChallengeEntryFlow entryFlow) => new()
        {
            TrackId = track.TrackId,
            CalendarId = date.CalendarId,
            CalendarYear = date.Year,
            CalendarMonth = date.Month,
            Day = date.Day,
            AttemptId = day.CurrentAttemptId,
            ChallengeContentId = day.ChallengeContentId,
            SelectedGregorianDate =
                CalendarProviderRegistry.GetRequiredProvider(date.CalendarId).ToGregorianDate(date.Year, date.Month, date.Day),
            EntryFlow = entryFlow,
            BaseGameplayDurationSeconds = track.BaseGameplayDurationSeconds,
            ExtraTimeDurationSeconds = track.ExtraTimeDurationSeconds,
            ExtraTimeRewardedAdEnabled = track.ExtraTimeRewardedAdEnabled,
            ExtraTimeCoinCost = track.ExtraTimeCoinCost,
            MaxContinuesPerAttempt = track.MaxContinuesPerAttempt,
            StarsBefore = day.Stars,
            StarProgressThresholds = track.StarProgressThresholds,
            StarCoinRewards = track.StarCoinRewards,
            RetryRequiresRewardedAd = entryFlow != MonthlyChallengeEntryFlow.FreeCalendar,
        };

    /// <param name="paidFlow">How the attempt counts as entered unless the day is free.</param>
    private MonthlyChallengeStartResult Start(int number, MonthlyChallengeEntryFlow paidFlow, bool rewardedAdCompleted)
    {
        // One instance serves the whole method, so the checks, the saved month and the context
        // agree on the date even if midnight passes meanwhile.
        var today = new TrackToday(_config.GetValidatedConfig());
        if (!today.Config.IsEnabled)
            return MonthlyChallengeStartResult.Failed(MonthlyChallengeStartFailureReason.FeatureDisabled);
        if (!today.Track.IsEnabled)
            return MonthlyChallengeStartResult.Failed(MonthlyChallengeStartFailureReason.TrackUnavailable);
        // Keeps days that don't exist out of the record: 0, or 31 in a month of 30 days, is
        // answered as FutureDay.
        if (number < 1 || number > today.DaysInMonth)
            return MonthlyChallengeStartResult.Failed(MonthlyChallengeStartFailureReason.FutureDay);

        MonthlyChallengeSaveData record = LoadAndRecover(today);
        MonthlyChallengeMonthSaveData month = today.MonthIn(record).Saved;
        MonthlyChallengeDaySaveData day = month.GetOrCreateDay(number);
        if (RefusalOf(today, day, paidFlow, rewardedAdCompleted) is { } refusal)
            return MonthlyChallengeStartResult.Failed(refusal);

        // Attempts that are still open are closed as failed: once this one runs, no screen could end them.
        foreach (OpenAttempt replaced in OpenAttempts(record, today))
            CloseAsFailed(replaced);

        MonthlyChallengeCalendarDate date = today.DateOf(number);
        bool isFree = today.IsCurrentDayFree(date);
        // The content is chosen at the first start only, so later attempts at the day replay the
        // same content.
        if (day.ChallengeContentId == "")
            day.ChallengeContentId = MonthlyChallengeContentResolver.ResolveContentId(today.Track, date);
        day.CurrentAttemptId = ProductAnalytics.NewAttemptId();
        day.AttemptCount++;
        day.Status = MonthlyChallengeStoredDayStatus.InProgress;
        day.LastStartedTimestamp = Now.Ticks;
        day.CurrentDayFreeEntryConsumed |= isFree;
        // Retries after a failure count here too, not only entries from the calendar.
        // VideoRefusalOf compares this number with the limit: with a limit of 2, the counts 0 and
        // 1 still pass and 2 is refused.
        day.CalendarRewardedAdEntryCount += isFree ? 0 : 1;
        month.ConfigVersion = today.Config.Version;
        // Saved before the launch, so the stored record already knows the attempt id when play
        // begins.
        SaveChanged(record, month);

        MonthlyChallengeAttemptContext context =
            ContextOf(today.Track, date, day, isFree ? MonthlyChallengeEntryFlow.FreeCalendar : paidFlow);
        launcher.Launch(context);
        return new MonthlyChallengeStartResult(context);
    }
}
