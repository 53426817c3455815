/*
 * Builds a complete configuration in code, from Create down through Track and Milestone. Each
 * locale is mapped to one of two tracks, which differ in calendar, time zone and first weekday but
 * share their milestones. Create builds new objects on each call, so changing one result leaves
 * the next untouched.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The rules of the monthly challenge when no document has usable ones.</summary>
public static class MonthlyChallengeConfigDefaults
{
    /// <summary>
    /// Mappings and tracks find each other by these ids, so both sides must use the same constant.
    /// </summary>
    private const string PersianTrack = "monthly_challenge_fa";
    private const string GregorianTrack = "monthly_challenge_en";

    /// <summary>
    /// A locale with a Persian calendar gets the Persian track, any other the Gregorian one. The
    /// offset of 210 minutes is 3 hours 30.
    /// </summary>
    public static MonthlyChallengeConfigModel Create() => new()
    {
        Version = "2",
        DefaultTrackId = PersianTrack,
        LanguageTrackMappings =
        [
            .. Locale.All.Select(locale => new MonthlyChallengeLanguageTrackMappingConfig
            {
                Language = locale.Language,
                TrackId = locale.HasPersianCalendar ? PersianTrack : GregorianTrack,
            }),
        ],
        Tracks =
        [
            Track(PersianTrack, "persian", "Asia/Tehran", utcOffsetMinutes: 210, DayOfWeek.Saturday),
            Track(GregorianTrack, "gregorian", "UTC", utcOffsetMinutes: 0, DayOfWeek.Sunday),
        ],
    };

    /// <summary>
    /// The completion reward is set to 0 because the record's own default is 100. Rules not named
    /// here keep the defaults of MonthlyChallengeTrackConfig, so a change there reaches these
    /// tracks too.
    /// </summary>
    private static MonthlyChallengeTrackConfig Track(
        string id, string calendar, string zone, int utcOffsetMinutes, DayOfWeek firstDay) => new()
        {
            TrackId = id,
            CalendarId = calendar,
            Timezone = zone,
            UtcOffsetMinutes = utcOffsetMinutes,
            FirstDayOfWeek = firstDay.ToString(),
            CompletionCoinReward = 0,
            RewardMilestones =
            [
                Milestone(days: 3, stars: 5, coins: 100, order: 10),
                Milestone(days: 7, stars: 15, coins: 300, order: 20),
                Milestone(days: 14, stars: 30, coins: 500, order: 30),
                Milestone(days: 21, stars: 50, coins: 800, order: 35),
                Milestone(days: 30, stars: 80, coins: 3000, order: 40),
            ],
        };

    /// <summary>
    /// The id comes from the days, 7 giving "completed_7", so two milestones of a track must not
    /// share a day count.
    /// </summary>
    private static MonthlyChallengeRewardMilestoneConfig Milestone(int days, int stars, int coins, int order) => new()
    {
        MilestoneId = $"completed_{days}",
        RequiredCompletedDays = days,
        RequiredStars = stars,
        RewardAmount = coins,
        SortOrder = order,
        AutoClaim = true,
    };
}
