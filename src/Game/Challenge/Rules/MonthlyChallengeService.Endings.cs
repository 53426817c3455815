/*
 * Ends attempts and keeps the stored record in step with the running one. RecordStars stores
 * progress during a game and FinalizeActiveAttempt closes it at the end, while LoadAndRecover
 * closes days that are stored as in progress but are not the running attempt. Both ways of closing
 * meet in Close, which pays new stars, settles the day's status and queues milestones. A day and
 * an attempt belong together only while the day's CurrentAttemptId matches.
 */
using Quorvanta.Game.Challenge.Rules.Dates;
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Challenge.Rules;

public sealed partial class MonthlyChallengeService
{
    public void RecordStars(int stars)
    {
        if (GetActiveAttempt() is not { } attempt)
            return;

        MonthlyChallengeSaveData record = PlayerPrefsMonthlyChallengeRepository.Load();
        // A report above the maximum is cut down, so 5 counts as 3.
        stars = Math.Min(stars, MonthlyChallengeStars.PerDay);
        // Stored stars only rise: a report of 1 after 2 changes nothing. Nor does a report for a
        // day that now carries another attempt.
        if (Find(record, attempt) is not var (month, day) || day.Stars >= stars)
            return;

        day.Stars = stars;
        // Nothing is paid yet. StarsRewarded stays behind Stars until Close pays the difference,
        // which recovery does if the game never reports its end.
        SaveChanged(record, month);
    }

    public MonthlyChallengeFinalizeResult FinalizeActiveAttempt(bool success, string resultId)
    {
        MonthlyChallengeSaveData record = PlayerPrefsMonthlyChallengeRepository.Load();
        if (GetActiveAttempt() is not { } attempt)
        {
            // A result id already noted on some day identifies a repeated call, which must not pay
            // again.
            bool isRepeated = resultId != "" && record.AllDays().Any(day => day.ProcessedResultIds.Contains(resultId));
            return new(isRepeated ? MonthlyChallengeFinalizeStatus.Duplicate : MonthlyChallengeFinalizeStatus.NoActiveAttempt);
        }

        // Cleared even if the attempt cannot be finalised below: LoadAndRecover then deals with it, which it never
        // does for the running one.
        ClearRuntimeAttempt();
        if (RemoteConfigMonthlyChallengeConfigProvider.FindTrack(_config.GetValidatedConfig(), attempt.TrackId) is not { } track)
            return new(MonthlyChallengeFinalizeStatus.InvalidConfig);
        // The day may have been closed or started anew since, and then it carries a different
        // attempt id.
        if (Find(record, attempt) is not var (month, day))
            return new(MonthlyChallengeFinalizeStatus.StaleAttempt);

        // The same id becomes the day's last result and joins the processed ones, where a repeated
        // call is looked up.
        day.ProcessedResultIds.Add(day.LastResultId = resultId == "" ? attempt.AttemptId : resultId);
        // A success counts as all three stars, whatever was recorded. A failure keeps the stars
        // recorded so far.
        if (success)
            day.Stars = MonthlyChallengeStars.PerDay;
        // Failed applies only if the day is short of three stars; otherwise Close stores Success.
        int coins = Close(
            new OpenAttempt(new TrackMonth(track, month), attempt.CalendarId, day),
            MonthlyChallengeAttemptResultStatus.Failed, PayoutSource.MonthlyChallengeCompletion);
        // Saved after Close, so that the new stars, their paid mark and the day's status are
        // stored together.
        PlayerPrefsMonthlyChallengeRepository.Save(record);
        // Completed repeats what was reported, so it can be false although recorded stars
        // completed the day.
        return new(MonthlyChallengeFinalizeStatus.Processed)
        {
            Completed = success,
            CompletedDaysCount = month.CompletedDaysCount,
            Stars = day.Stars,
            StarsBefore = attempt.StarsBefore,
            CoinsGranted = coins,
        };
    }

    /// <summary>Null when the day no longer carries this attempt.</summary>
    private static (MonthlyChallengeMonthSaveData Month, MonthlyChallengeDaySaveData Day)? Find(
        MonthlyChallengeSaveData record, MonthlyChallengeAttemptContext attempt) =>
        record.FindMonth(attempt.TrackId, attempt.CalendarId, attempt.CalendarYear, attempt.CalendarMonth) is { } month
        && month.FindDay(attempt.Day) is { } day && day.CurrentAttemptId == attempt.AttemptId
            ? (month, day)
            : null;

    /// <summary>
    /// The days stored as in progress. Where a day's track is no longer configured, the rules of the player's track apply.
    /// </summary>
    private static List<OpenAttempt> OpenAttempts(MonthlyChallengeSaveData record, TrackToday today) =>
    [
        .. from track in record.Tracks
           let rules = RemoteConfigMonthlyChallengeConfigProvider.FindTrack(today.Config, track.TrackId)
               ?? today.Track with { TrackId = track.TrackId }
           from month in track.Months
           from day in month.Days
           where day.Status == MonthlyChallengeStoredDayStatus.InProgress
           select new OpenAttempt(new TrackMonth(rules, month), track.CalendarId, day),
    ];

    /// <summary>
    /// Loads the record and settles abandoned attempts first, so the caller sees no open day except
    /// the running one.
    /// </summary>
    private MonthlyChallengeSaveData LoadAndRecover(TrackToday today)
    {
        MonthlyChallengeSaveData record = PlayerPrefsMonthlyChallengeRepository.Load();
        // OpenAttempts answers a finished list, so changing a day's status in the loop does not
        // disturb the query behind it.
        foreach (OpenAttempt open in OpenAttempts(record, today).Where(open => open.Day.CurrentAttemptId != GetActiveAttempt()?.AttemptId))
            CloseAsFailed(open);

        // Written even if no day had to be closed.
        PlayerPrefsMonthlyChallengeRepository.Save(record);
        return record;
    }

    private void CloseAsFailed(OpenAttempt open) =>
        Close(open, MonthlyChallengeAttemptResultStatus.RecoveredAsFailed, PayoutSource.MonthlyChallengeAuto);

    /// <summary>Pays the new stars and answers their coins. Three stars complete the day, however the attempt ended.</summary>
    private int Close(OpenAttempt open, MonthlyChallengeAttemptResultStatus resultWithoutAllStars, PayoutSource source)
    {
        (TrackMonth month, string calendarId, MonthlyChallengeDaySaveData day) = open;
        // Noted before the next line clears it. From then on Find no longer matches this attempt,
        // so it cannot be closed twice.
        day.ProcessedAttemptIds.Add(day.CurrentAttemptId);
        day.CurrentAttemptId = "";
        // Includes stars that RecordStars stored before the game was cut off.
        int coins = rewards.PayNewStars(month, day, source);

        bool isCompleted = day.Stars >= MonthlyChallengeStars.PerDay;
        // With 2 stars the day returns to NotStarted but keeps them, so a later attempt is paid
        // only for the third.
        day.Status = isCompleted ? MonthlyChallengeStoredDayStatus.Completed : MonthlyChallengeStoredDayStatus.NotStarted;
        day.LastResult = isCompleted ? MonthlyChallengeAttemptResultStatus.Success : resultWithoutAllStars;
        // A day completed again keeps the time of its first completion.
        if (isCompleted && day.CompletionTimestamp == 0)
            day.CompletionTimestamp = Now.Ticks;

        // The month's length is needed to queue milestones, so an unknown calendar skips this
        // step; the stars above are paid regardless.
        if (CalendarProviderRegistry.TryGetProvider(calendarId, out CalendarProviderBase? calendar))
            month.QueueReachedMilestones(calendar.GetDaysInMonth(month.Saved.CalendarYear, month.Saved.CalendarMonth));
        month.Saved.MarkUpdated();
        return coins;
    }

    /// <summary>A day that is stored as being in progress.</summary>
    private sealed record OpenAttempt(TrackMonth Month, string CalendarId, MonthlyChallengeDaySaveData Day);
}
