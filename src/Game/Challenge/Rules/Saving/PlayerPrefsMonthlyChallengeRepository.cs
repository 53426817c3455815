using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Quorvanta.Game.Challenge.Rules.Dates;

namespace Quorvanta.Game.Challenge.Rules.Saving;

/// <summary>
/// The record is read and written with every visit to the home screen. So a month that is over, and owes nothing, moves out of it into a
/// value of its own, and comes back when <see cref="MonthlyChallengeSaveData.FindMonth"/> is asked for it.
/// </summary>
public static partial class PlayerPrefsMonthlyChallengeRepository
{
    /// <summary>No month lasts longer, on any track's clock.</summary>
    private static readonly TimeSpan LongestMonth = TimeSpan.FromDays(33);

    /// <summary>Reads and normalises the saved record. Every call returns a new copy.</summary>
    public static MonthlyChallengeSaveData Load()
    {
        MonthlyChallengeSaveData data = Parse(Prefs.MonthlyChallengeSaveData, Json.Default.MonthlyChallengeSaveData) ?? new();
        data.Normalize();
        return data;
    }

    public static MonthlyChallengeMonthSaveData? LoadPastMonth(MonthlyChallengeTrackSaveData track, int year, int month) =>
        Parse(Prefs.GetPastChallengeMonth(KeyOf(track, year, month)), Json.Default.MonthlyChallengeMonthSaveData);

    public static void Save(MonthlyChallengeSaveData data)
    {
        foreach (MonthlyChallengeTrackSaveData track in data.Tracks)
        {
            foreach (MonthlyChallengeMonthSaveData past in track.Months.FindAll(month => IsSettled(track, month)))
            {
                Prefs.SetPastChallengeMonth(
                    KeyOf(track, past.CalendarYear, past.CalendarMonth),
                    JsonSerializer.Serialize(past, Json.Default.MonthlyChallengeMonthSaveData));
                track.Months.Remove(past);
            }
        }

        string text = JsonSerializer.Serialize(data, Json.Default.MonthlyChallengeSaveData);

        // Every visit to the home screen saves the record, mostly unchanged, so it is written only when it differs.
        if (text != Prefs.MonthlyChallengeSaveData)
            Prefs.MonthlyChallengeSaveData = text;
    }

    internal static void WarmUp() => JsonSerializer.Serialize(new(), Json.Default.MonthlyChallengeSaveData);

    private static string KeyOf(MonthlyChallengeTrackSaveData track, int year, int month) =>
        $"{track.TrackId}:{new MonthlyChallengeCalendarDate(track.CalendarId, year, month, Day: 1).MonthKey}";

    private static bool IsSettled(MonthlyChallengeTrackSaveData track, MonthlyChallengeMonthSaveData month) =>
        CalendarProviderRegistry.TryGetProvider(track.CalendarId, out CalendarProviderBase? calendar)
        && TimeController.GetCurrentTime(DateTimeKind.Utc)
            - calendar.ToGregorianDate(month.CalendarYear, month.CalendarMonth, 1) > LongestMonth
        && month.PendingCelebrationMilestoneIds.Count == 0
        && month.Days.TrueForAll(day => day.Status != MonthlyChallengeStoredDayStatus.InProgress);

    private static T? Parse<T>(string text, JsonTypeInfo<T> type) where T : class
    {
        try
        {
            return text == "" ? null : JsonSerializer.Deserialize(text, type);
        }
        catch (JsonException e)
        {
            MyDebug.LogWarning($"[MonthlyChallenge] Corrupt save data ignored: {e.Message}");
            Prefs.UnreadableMonthlyChallengeSaveData = text;
            return null;
        }
    }

    [JsonSerializable(typeof(MonthlyChallengeSaveData))]
    private sealed partial class Json : JsonSerializerContext;
}
