/*
 * Lowercases a value and gives AnalyticsText.Normalize the characters an id part may hold, a
 * length limit and the fallback.
 */
namespace Quorvanta.Core.Tracking;

internal static class GameAnalyticsIds
{
    private const int MaxPartLength = 64;

    /// <summary>"Two  Words!" becomes "two_words!".</summary>
    public static string ToIdPart(string? value, string fallback) => AnalyticsText.Normalize(
        value?.ToLowerInvariant(), fallback, MaxPartLength, static c => char.IsAsciiLetterOrDigit(c) || "_?!()-.".Contains(c));
}
