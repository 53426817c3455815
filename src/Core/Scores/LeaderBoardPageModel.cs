namespace Quorvanta.Core.Scores;

/// <summary>One request for one board. It ends once: the first completion wins, and a cancelled one never reaches its page.</summary>
public sealed class LeaderBoardPageModel(LeaderboardPageType pageType)
{
    /// <summary>The board's statistic on the account service.</summary>
    public string Name { get; } = pageType switch
    {
        LeaderboardPageType.TopPlayers => "Player Total Score",
        LeaderboardPageType.WeekTopPlayers => "WeeklyTotalScore",
        LeaderboardPageType.DailyChallenge => "DailyChallenge-DailyScore_" + LanguageHandler.CurrentLanguage,
        _ => throw new ArgumentOutOfRangeException(nameof(pageType), pageType, null),
    };

    public LeaderboardPageType PageType => pageType;

    /// <summary>Gets null after a failure without a usable cache.</summary>
    public Action<LeaderBoardContentModel?>? OnFetchComplete { get; set; }

    public int Count { get; init; } = 100;

    public bool IsCancelled { get; private set; }

    public bool IsCompleted { get; private set; }

    public LocalizeKey? FailureMessageKey { get; set; }

    public bool IsPending => !IsCancelled && !IsCompleted;

    public void Cancel() => (OnFetchComplete, IsCancelled) = (null, true);

    public void Complete(LeaderBoardContentModel? content)
    {
        if (!IsPending)
            return;

        Action<LeaderBoardContentModel?>? callback = OnFetchComplete;
        (OnFetchComplete, IsCompleted) = (null, true);
        callback?.Invoke(content);
    }
}
