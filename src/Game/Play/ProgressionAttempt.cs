namespace Quorvanta.Game.Play;

/// <summary>One try at a main level, as analytics sees it: started when it is made, and ended once.</summary>
public sealed class ProgressionAttempt
{
    private readonly string _id = ProductAnalytics.NewAttemptId();
    private readonly int _hintsBefore = Prefs.HintsUsed;
    private readonly ProgressionLevel _level;
    private readonly string _difficulty;
    private readonly float _startSeconds;
    private bool _hasEnded;

    public ProgressionAttempt(GameLevel level, float levelSeconds)
    {
        _level = LanguageHandler.GetAnalyticsMainLevel(level.LevelNumber);
        _difficulty = level.DifficultyType.ToString();
        _startSeconds = levelSeconds;
        ProductAnalytics.TrackProgressionStarted(_level, _difficulty, _id);
    }

    private int HintsUsed => Math.Max(0, Prefs.HintsUsed - _hintsBefore);

    public void Complete(float levelSeconds)
    {
        if (TryEnd())
            ProductAnalytics.TrackProgressionCompleted(_level, _difficulty, _id, HintsUsed, SecondsUntil(levelSeconds));
    }

    public void Abandon(float levelSeconds, string reason)
    {
        if (TryEnd())
            ProductAnalytics.TrackProgressionAbandoned(_level, _difficulty, _id, reason, HintsUsed, SecondsUntil(levelSeconds));
    }

    private double SecondsUntil(float levelSeconds) => Math.Max(0, levelSeconds - _startSeconds);

    private bool TryEnd() => !_hasEnded && (_hasEnded = true);
}
