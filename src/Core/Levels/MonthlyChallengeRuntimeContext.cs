namespace Quorvanta.Core.Levels;

/// <summary>The challenge day in play. The challenge cannot be played yet, so there never is one.</summary>
public static class MonthlyChallengeRuntimeContext
{
    /// <summary>The analytics id of the challenge day in play; "unknown" when there is none.</summary>
    public static string GetLevelId() => "unknown";

    /// <summary>The date whose daily level is being played; false when there is none.</summary>
    public static bool TryGetSelectedGregorianDate(out DateTime date)
    {
        date = default;
        return false;
    }
}
