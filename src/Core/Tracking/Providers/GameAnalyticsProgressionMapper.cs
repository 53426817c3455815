/*
 * Turns a progression event into up to three parts: the level type, then a calendar month or a
 * block of levels, then a day or a single level. An event that can't be placed keeps its type and
 * gets Unknown with no third part.
 */
using static Quorvanta.Core.Tracking.AnalyticsText;
using static Quorvanta.Core.Tracking.GameAnalyticsIds;

namespace Quorvanta.Core.Tracking;

/// <summary>Places a level in GameAnalytics' hierarchy, which can bear only so many different names.</summary>
internal static class GameAnalyticsProgressionMapper
{
    private const int LevelsPerBlock = 100;
    private const int LastLevelByName = 1000;

    public static (string Part1, string Part2, string? Part3) MapProgression(AnalyticsEvent sent)
    {
        string type = LevelType(sent);
        if (type == ProgressionLevel.MonthlyChallengeLevelType)
        {
            string? calendar = sent.Text("calendar_id");
            (long? year, long? month, long? day) =
                (sent.Integer("calendar_year"), sent.Integer("calendar_month"), sent.Integer("challenge_day"));
            // A missing number is null, and null > 0 is false, so absent and non-positive values
            // both end in Unknown.
            return !string.IsNullOrWhiteSpace(calendar) && year > 0 && month > 0 && day > 0
                ? (type, ToIdPart($"{calendar}_{year:0000}-{month:00}", Unknown), $"day_{day:00}")
                : (type, Unknown, null);
        }

        if (sent.Integer("level_number") is not (> 0 and long level))
            return (type, Unknown, null);

        // Level 100 gives 99 / 100 * 100 + 1 = 1, so "0001-0100"; level 101 gives "0101-0200".
        long first = (level - 1) / LevelsPerBlock * LevelsPerBlock + 1;
        // Level 1000 still gets "level_1000"; from 1001 on only the block is named, which bounds
        // the number of names.
        return (type, $"{first:0000}-{first + LevelsPerBlock - 1:0000}", level <= LastLevelByName ? FormatLevel(level) : null);
    }

    public static (string Part1, string Part2, string? Part3) MapMilestone(AnalyticsEvent sent) =>
        ($"{LevelType(sent)}_milestone", sent.Integer("milestone_level") is > 0 and long level ? FormatLevel(level) : Unknown, null);

    private static string LevelType(AnalyticsEvent sent) => ToIdPart(sent.Text("level_type"), ProgressionLevel.MainLevelType);

    private static string FormatLevel(long level) => $"level_{level:0000}";
}
