/*
 * Fixes the rules, the track and the date at the moment of construction and judges the days of the
 * month by them. EvaluateDayState gives the state of a day from its date and stored status, and
 * VideoRefusalOf adds whether an ad could open it. Starting an attempt and drawing the panel both
 * use these two, so the panel offers what a start would accept. BuildPanelModel presents all days,
 * then marks the suggested and the selected one.
 */
using Quorvanta.Game.Challenge.Rules.Dates;
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Challenge.Rules;

/// <summary>The player's track on its current day, and what that makes of each day of the month.</summary>
public sealed class TrackToday
{
    /// <summary>
    /// Each step needs the one before: the configuration gives the track, the track its calendar,
    /// and the calendar the date and the length of the month. The clock is read only once, so an
    /// instance kept past midnight still shows the old day.
    /// </summary>
    public TrackToday(MonthlyChallengeConfigModel config)
    {
        Config = config;
        Track = RemoteConfigMonthlyChallengeConfigProvider.ResolveTrack(config);
        Calendar = CalendarProviderRegistry.GetRequiredProvider(Track.CalendarId);
        Date = Calendar.GetDate(TimeController.GetCurrentTime(DateTimeKind.Utc), Track);
        DaysInMonth = Calendar.GetDaysInMonth(Date.Year, Date.Month);
    }

    public MonthlyChallengeConfigModel Config { get; }
    public MonthlyChallengeTrackConfig Track { get; }
    public CalendarProviderBase Calendar { get; }
    public MonthlyChallengeCalendarDate Date { get; }
    public int DaysInMonth { get; }

    /// <summary>
    /// Keeps the current year and month and doesn't check the day, so callers must pass one from 1
    /// to DaysInMonth.
    /// </summary>
    public MonthlyChallengeCalendarDate DateOf(int day) => Date with { CalendarId = Track.CalendarId, Day = day };

    /// <summary>
    /// Adds the month to the record if it is missing; it is stored only when the caller saves.
    /// </summary>
    public TrackMonth MonthIn(MonthlyChallengeSaveData record) =>
        new(Track, record.GetOrCreateMonth(Track, Date.Year, Date.Month, Config.Version));

    /// <summary>True for today's date on a track that gives today free, however often the day has been entered before.</summary>
    public bool IsCurrentDayFree(MonthlyChallengeCalendarDate date) => Track.FirstCurrentDayEntryFree && date == Date;

    /// <summary>
    /// The first arm that fits wins, so a future day is locked whatever was stored for it. A lost
    /// day on a track with recovery falls through to the last arm, as does a day without an entry,
    /// and is then free or needs an ad.
    /// </summary>
    public MonthlyChallengeDayState EvaluateDayState(int day, MonthlyChallengeDaySaveData? saved) => saved?.Status switch
    {
        _ when !DateOf(day).SameMonth(Date) => MonthlyChallengeDayState.Unavailable,
        _ when day > Date.Day => MonthlyChallengeDayState.FutureLocked,
        MonthlyChallengeStoredDayStatus.Lost when !Track.LostDayRecoveryEnabled => MonthlyChallengeDayState.Lost,
        MonthlyChallengeStoredDayStatus.Completed => MonthlyChallengeDayState.Completed,
        MonthlyChallengeStoredDayStatus.InProgress => MonthlyChallengeDayState.InProgress,
        _ => IsCurrentDayFree(DateOf(day)) ? MonthlyChallengeDayState.AvailableFree : MonthlyChallengeDayState.RequiresRewardedAd,
    };

    /// <summary>Why not even a video opens a day that isn't free. Null if one does.</summary>
    public MonthlyChallengeStartFailureReason? VideoRefusalOf(MonthlyChallengeDaySaveData? saved) =>
        !Track.CalendarRewardedAdEntryEnabled ? MonthlyChallengeStartFailureReason.RewardedAdUnavailable
        : Track.CalendarRewardedAdEntryLimitEnabled
            && (saved?.CalendarRewardedAdEntryCount ?? 0) >= Track.MaxCalendarRewardedAdEntriesPerDay
            ? MonthlyChallengeStartFailureReason.CalendarAdEntryLimitReached
        : null;

    /// <summary>
    /// Order matters: the suggestion is set before the selection, so a day that is both keeps the
    /// two marks.
    /// </summary>
    public MonthlyChallengePanelModel BuildPanelModel(TrackMonth month, int requestedDay)
    {
        // Built in order from day 1, so day n is at index n - 1. The replacements below rely on
        // that.
        List<MonthlyChallengeDayPresentation> days =
            [.. Enumerable.Range(1, DaysInMonth).Select(day => Present(day, month.Saved.FindDay(day)))];
        MonthlyChallengeDayPresentation today = days[Date.Day - 1];
        // Once today is completed, the latest day still open is suggested. If today is the 10th,
        // the 9th is completed and the 8th is playable, the 8th is suggested.
        if (today.State == MonthlyChallengeDayState.Completed && days.FindLast(day => day.IsPlayable) is { } open)
            days[open.Day - 1] = open with { State = MonthlyChallengeDayState.SuggestedPreviousIncomplete };

        // A request for 31 in a month of 30 days means the 30th. A request below 1 finds nothing
        // and leaves the choice to the fallbacks.
        MonthlyChallengeDayPresentation? requested = days.Find(day => day.Day == Math.Min(requestedDay, DaysInMonth));
        // A requested day that can't be played gives way to the latest playable one. If there is
        // none, the requested day is selected after all, and today if nothing was requested.
        MonthlyChallengeDayPresentation selected =
            requested is { IsPlayable: true } ? requested : days.FindLast(day => day.IsPlayable) ?? requested ?? today;
        days[selected.Day - 1] = selected with { IsSelected = true };

        return new MonthlyChallengePanelModel
        {
            TrackConfig = Track,
            CalendarYear = Date.Year,
            CalendarMonth = Date.Month,
            Today = Date.Day,
            FirstDayOfWeek = Calendar.GetFirstDayOfWeek(Track),
            FirstWeekdayOffset = Calendar.GetFirstWeekdayOffset(Date.Year, Date.Month, Track),
            MonthTitle = Calendar.FormatMonthYear(Date.Year, Date.Month),
            CompletedDaysCount = month.Saved.CompletedDaysCount,
            StarCount = month.Saved.CountStars(),
            Days = days,
            Rewards = month.BuildRewardPresentations(DaysInMonth),
        };
    }

    /// <summary>
    /// A day without an entry shows zeros. A day that needs an ad is playable only while
    /// VideoRefusalOf has no objection, so it can require an ad and still not be playable.
    /// </summary>
    private MonthlyChallengeDayPresentation Present(int day, MonthlyChallengeDaySaveData? saved)
    {
        MonthlyChallengeDayState state = EvaluateDayState(day, saved);
        return new MonthlyChallengeDayPresentation
        {
            Day = day,
            State = state,
            Stars = saved?.Stars ?? 0,
            IsToday = day == Date.Day,
            IsPlayable = state == MonthlyChallengeDayState.AvailableFree
                || (state == MonthlyChallengeDayState.RequiresRewardedAd && VideoRefusalOf(saved) is null),
            AttemptCount = saved?.AttemptCount ?? 0,
            MaxAttempts = Track.MaxAttemptsPerDay,
            RequiresRewardedAd = state == MonthlyChallengeDayState.RequiresRewardedAd,
            CalendarRewardedAdEntryCount = saved?.CalendarRewardedAdEntryCount ?? 0,
            ChallengeContentId = saved?.ChallengeContentId,
            StartButtonText = Calendar.FormatStartButtonText(Date.Month, day),
        };
    }
}
