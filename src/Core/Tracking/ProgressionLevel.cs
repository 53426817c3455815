/*
 * Builds the identity of a level for tracking through two factories, one for numbered levels and
 * one for challenge days. Each turns its input into a lowercase id. Input that can't identify a
 * level gives the id Unknown instead of an exception.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>The level that an event is about: a numbered one, or a day of the monthly challenge.</summary>
public readonly record struct ProgressionLevel(
    string LevelType,
    string LevelId,
    string? ContentLanguage,
    int LevelNumber,
    string? TrackId = null,
    string? CalendarId = null,
    int CalendarYear = 0,
    int CalendarMonth = 0,
    int ChallengeDay = 0,
    string? ChallengeDate = null)
{
    public const string MainLevelType = "main";
    public const string MonthlyChallengeLevelType = "monthly_challenge";
    public const string Unknown = AnalyticsText.Unknown;

    /// <param name="levelNumber">Counted from 1.</param>
    public static ProgressionLevel Main(string? contentLanguage, int levelNumber)
    {
        string language = string.IsNullOrWhiteSpace(contentLanguage) ? Unknown : contentLanguage.Trim().ToLowerInvariant();
        // Main(" EN", 12) gives the id "en_12". A number of 0 or -3 gives the id Unknown and the
        // level number 0, but keeps the language.
        return new(MainLevelType, levelNumber > 0 ? $"{language}_{levelNumber}" : Unknown, language, Math.Max(levelNumber, 0));
    }

    public static ProgressionLevel MonthlyChallenge(
        string? trackId, string? calendarId, int calendarYear, int calendarMonth, int challengeDay, DateTime gregorianDate)
    {
        string? date = gregorianDate == default ? null : gregorianDate.ToString("yyyy-MM-dd");
        // One bad part voids the whole id and leaves the calendar fields at their defaults; track
        // and date survive.
        if (string.IsNullOrWhiteSpace(calendarId) || calendarYear <= 0 || calendarMonth <= 0 || challengeDay <= 0)
            return new(MonthlyChallengeLevelType, Unknown, null, 0, trackId, ChallengeDate: date);

        // "ABC", 2025, 3, 7 gives "abc_2025-03-07".
        string id = $"{calendarId.Trim().ToLowerInvariant()}_{calendarYear:0000}-{calendarMonth:00}-{challengeDay:00}";
        return new(MonthlyChallengeLevelType, id, null, 0, trackId, calendarId, calendarYear, calendarMonth, challengeDay, date);
    }
}
