using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Play.Ending;

/// <summary>The coins for finishing the newest level. They are owed from its last answer on, and paid once.</summary>
public static class LevelPrize
{
    public static int Of(int levelNumber)
    {
        IReadOnlyList<PrizeRange> ranges = RemoteConfigController.Instance.InGameCurrencies.LevelPrizeRange;
        return (ranges.FirstOrDefault(range => range.Value >= levelNumber) ?? ranges[^1]).Prize;
    }

    /// <summary>Returns the coins paid; 0 when none were owed.</summary>
    /// <param name="showLater">The counter holds the coins back until they are presented.</param>
    public static int PayIfOwed(ICoinGrantFlow coins, Vector2? origin, bool showLater)
    {
        if (!Prefs.IsEligibleForLevelReward)
            return 0;
        int prize = Of(Prefs.LevelOfOwedReward > 0 ? Prefs.LevelOfOwedReward : GameState.UnlockedLevel);
        coins.Grant(prize, origin, "Reward", "MainLevelComplete", animate: !showLater, deferVisualUpdate: showLater);
        Prefs.IsEligibleForLevelReward = false;
        return prize;
    }
}
