namespace Quorvanta.Game.Startup;

/// <summary>
/// The value of the splash's bar. It follows the steps that have really ended, and only creeps while one keeps it
/// waiting.
/// </summary>
internal sealed class SplashProgress
{
    private const float SpeedPerSecond = 3;
    private const float WaitingSpeedPerSecond = 0.025f;
    private const float MaxWaitingProgress = 0.9f;

    private int _percent;
    private float _secondsUnderWay;

    public float Value { get; private set; }

    public bool IsFull => Value >= 1;

    public void Add(int percent)
    {
        MyDebug.Info($"IncreasePercentOfCompletion  {percent}");
        _percent += percent;
    }

    public void Advance(float seconds)
    {
        if (_percent == 0)
            return;

        // Once all steps are done, a bar that has been in sight for as long as a full run takes jumps to its end,
        // so as not to delay the game.
        _secondsUnderWay += seconds;
        if (_percent >= 100 && _secondsUnderWay * SpeedPerSecond >= 1)
        {
            Value = 1;
            return;
        }

        float creep = Math.Min(MaxWaitingProgress, Value + (seconds * WaitingSpeedPerSecond));
        float goal = Math.Clamp(_percent / 100f, creep, 1);
        Value = Math.Min(goal, Value + (seconds * SpeedPerSecond));
    }
}
