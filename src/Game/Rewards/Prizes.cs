namespace Quorvanta.Game.Rewards;

/// <summary>What each kind of reward box pays.</summary>
public static class Prizes
{
    public static int CoinsOf(ClaimRewardType type) => type switch
    {
        ClaimRewardType.SeasonReward => ForSeasonOf(CountLevelsOfFinishedSeason()),
        ClaimRewardType.StreakReward => RemoteConfigController.Instance.DailyChallengeConfig.CompletedStreakReward,
        ClaimRewardType.WeeklyLeaderboardReward => Prefs.WeeklyChallengeReward,
        _ => 0,
    };

    public static int ForSeasonOf(int levelCount)
    {
        List<PrizeRange> ranges = RemoteConfigController.Instance.InGameCurrencies.SeasonPrizeRange;
        return (ranges.Find(range => range.Value >= levelCount) ?? ranges[^1]).Prize;
    }

    /// <summary>Forgets that the reward was waiting. A weekly prize that arrived while the box was open goes on waiting.</summary>
    public static void MarkClaimed(ClaimRewardType type, int paid)
    {
        if (type == ClaimRewardType.SeasonReward)
            Prefs.ShouldHaveSeasonReward = false;
        else if (type == ClaimRewardType.WeeklyLeaderboardReward)
            Prefs.WeeklyChallengeReward = Math.Max(0, Prefs.WeeklyChallengeReward - paid);
    }

    private static int CountLevelsOfFinishedSeason()
    {
        LevelsManager levels = LevelsManager.Instance;

        // A player who closed the game before the claim may have played on into the next season.
        int reached = GameState.UnlockedLevel;
        int lastLevel = Prefs.IsGameFinished()
            ? levels.GetLastLevelNumber()
            : levels.GetStartLevelOfThisSeason(levels.GetMapOfThisLevel(reached), levels.GetSeasonOfThisLevel(reached)) - 1;
        return levels.GetLevelCountOfThisSeason(levels.GetMapOfThisLevel(lastLevel), levels.GetSeasonOfThisLevel(lastLevel));
    }
}
