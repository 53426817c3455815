/*
 * The root of the stored record, holding tracks, their months and their days. After loading,
 * Normalize drops unusable entries and brings older records up to date, and the other methods rely
 * on the lists being free of nulls. FindMonth also looks among the months that were moved out of
 * the record, so looking one up can change Tracks.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge.Rules.Saving;

/// <summary>
/// What the challenge remembers, but for months that are over. The names are those of the stored JSON, where a list that is missing
/// counts as empty.
/// </summary>
public sealed class MonthlyChallengeSaveData
{
    private const int VersionWithStars = 2;

    public int Version { get; set; } = 1;

    [AllowNull]
    public List<MonthlyChallengeTrackSaveData> Tracks { get; set => field = value ?? []; } = [];

    public IEnumerable<MonthlyChallengeDaySaveData> AllDays() => Tracks.SelectMany(track => track.Months).SelectMany(month => month.Days);

    public MonthlyChallengeMonthSaveData? FindMonth(string trackId, string calendarId, int year, int month)
    {
        if (FindTrack(trackId, calendarId) is not { } track)
            return null;
        if (track.Months.Find(entry => entry.CalendarYear == year && entry.CalendarMonth == month) is { } known)
            return known;

        if (PlayerPrefsMonthlyChallengeRepository.LoadPastMonth(track, year, month) is not { } past)
            return null;
        // Put back into the record so that changes to the month are saved with it. The next save
        // moves it out again once it is settled.
        track.Months.Add(past);
        return past;
    }

    /// <summary>
    /// FindMonth comes first, because a new empty month beside a moved one would hide its days.
    /// </summary>
    public MonthlyChallengeMonthSaveData GetOrCreateMonth(MonthlyChallengeTrackConfig track, int year, int month, string configVersion)
    {
        if (FindMonth(track.TrackId, track.CalendarId, year, month) is { } known)
            return known;

        if (FindTrack(track.TrackId, track.CalendarId) is not { } entry)
            Tracks.Add(entry = new() { TrackId = track.TrackId, CalendarId = track.CalendarId });
        entry.Months.Add(new() { CalendarYear = year, CalendarMonth = month, ConfigVersion = configVersion });
        return entry.Months[^1];
    }

    /// <summary>A day that was completed before there were stars counts three, and is not paid for them.</summary>
    public void Normalize()
    {
        Tracks.RemoveAll(track => track is null);
        foreach (MonthlyChallengeTrackSaveData track in Tracks)
        {
            // The pattern fails for null as well, so null months go too. This must happen before
            // AllDays walks the lists.
            track.Months.RemoveAll(month => month is not { CalendarYear: >= 1 and <= 9000, CalendarMonth: >= 1 and <= 12 });
            track.Months.ForEach(month => month.Days.RemoveAll(day => day is null));
        }

        // Example: a completed day with 0 stars in a version 1 record gets 3 stars, 3 of them
        // marked as rewarded, and its completion reward marked as granted.
        foreach (MonthlyChallengeDaySaveData day in AllDays().Where(day => day.Status == MonthlyChallengeStoredDayStatus.Completed))
        {
            day.CompletionRewardGranted |= Version < VersionWithStars;
            if (day.Stars < MonthlyChallengeStars.PerDay)
                day.Stars = day.StarsRewarded = MonthlyChallengeStars.PerDay;
        }

        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Utc);
        foreach (MonthlyChallengeDaySaveData day in AllDays())
            StoredMoment.Read(day.LastStartedTimestamp, now, ticks => day.LastStartedTimestamp = ticks);

        // Raised last, since the loop above still needs the old version. Max keeps a higher number
        // as it is.
        Version = Math.Max(Version, VersionWithStars);
    }

    private MonthlyChallengeTrackSaveData? FindTrack(string trackId, string calendarId) =>
        Tracks.Find(track => track.TrackId == trackId && track.CalendarId == calendarId);
}
