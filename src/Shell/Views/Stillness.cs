namespace Quorvanta.Shell;

/// <summary>Stops the game's time and sounds while anything holds it, and gives back what it found when the last hold ends.</summary>
internal sealed class Stillness
{
    private int _holds;
    private (float TimeScale, bool AudioPaused) _before;

    public bool IsHeld => _holds > 0;

    public IDisposable Hold()
    {
        App app = App.Current;
        if (_holds++ == 0)
            _before = (app.Time.Scale, app.Audio.Paused);
        (app.Time.Scale, app.Audio.Paused) = (0, true);
        return R3.Disposable.Create(() =>
        {
            if (--_holds == 0)
                (app.Time.Scale, app.Audio.Paused) = _before;
        });
    }
}
