namespace Quorvanta.Game.Play;

/// <summary>One try at a level, as analytics sees it: started when it is made, and ended once.</summary>
public sealed class ProgressionAttempt
{
    private readonly string _id;
    private readonly int _hintsBefore = Prefs.HintsUsed;
    private readonly ProgressionLevel _level;
    private readonly string _difficulty;
    private float _startSeconds;
    private bool _hasEnded;

    public ProgressionAttempt(ProgressionLevel place, GameLevel level, float levelSeconds, string? id = null)
    {
        _id = id ?? ProductAnalytics.NewAttemptId();
        _level = place;
        _difficulty = level.DifficultyType.ToString();
        _startSeconds = levelSeconds;
        ProductAnalytics.TrackProgressionStarted(_level, _difficulty, _id);
    }

    /// <summary>How far the player has come, for the levels that measure it.</summary>
    public double? ProgressPercent { get; set; }

    private int HintsUsed => Math.Max(0, Prefs.HintsUsed - _hintsBefore);

    /// <summary>The level's clock is about to go back to 0; the time played so far still counts.</summary>
    public void KeepDurationAcrossReset(float levelSeconds) => _startSeconds -= levelSeconds;

    public void Complete(float levelSeconds)
    {
        if (TryEnd())
            ProductAnalytics.TrackProgressionCompleted(_level, _difficulty, _id, HintsUsed, SecondsUntil(levelSeconds));
    }

    public void Abandon(float levelSeconds, string reason)
    {
        if (!TryEnd())
            return;
        ProductAnalytics.TrackProgressionAbandoned(
            _level, _difficulty, _id, reason, HintsUsed, SecondsUntil(levelSeconds), ProgressPercent);
    }

    private double SecondsUntil(float levelSeconds) => Math.Max(0, levelSeconds - _startSeconds);

    private bool TryEnd() => !_hasEnded && (_hasEnded = true);
}
