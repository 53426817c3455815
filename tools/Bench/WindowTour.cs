using System.Text;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>
/// The tour inside the published game, where <see cref="StartupHook"/> has put it: cold code, the real disk, the real window.
/// It has a thread of its own, which runs only while the game stands between two frames.
/// </summary>
internal sealed class WindowTour(TextWriter output) : TextWriter
{
    public const string Title = "Published tour";
    public const string LastLine = "The tour has ended";

    private readonly SemaphoreSlim _toursTurn = new(0);
    private readonly SemaphoreSlim _gamesTurn = new(0);
    private readonly TourFrames _frames = new();
    private App _app = null!;
    private TimeSpan? _lastFrameOfStart;

    public override Encoding Encoding => output.Encoding;

    /// <summary>The game's log comes by here, on the game's own thread: the one place where it shows itself to a stranger.</summary>
    public override void WriteLine(string? value)
    {
        output.WriteLine(value);
        if (_app is not null || value?.Contains(PublishedGame.HomeLine, StringComparison.Ordinal) != true)
            return;

        _app = App.Current;
        _app.FrameDrawn += LetTourAct;
        new Thread(Play) { IsBackground = true }.Start();
    }

    private void LetTourAct()
    {
        if (_lastFrameOfStart is null)
            _lastFrameOfStart = _app.Time.InFrame;
        else
            _frames.Add(_app.Time.InFrame);
        _toursTurn.Release();
        _gamesTurn.Wait();
        _app.MakeCurrent();

        // The tour counts its seconds in frames.
        _app.KeepAwake();
    }

    private void Play()
    {
        _toursTurn.Wait();
        new Tour(HeadlessGame.Attach(_app, AwaitFrame), BeginStep).Play();
        _frames.Report(Title);
        Report.Line("Before it, the frame that builds the home screen", _lastFrameOfStart!.Value.TotalMilliseconds, "ms");
        output.WriteLine(LastLine);
    }

    private void BeginStep(string step)
    {
        output.WriteLine($"Tour: {step}");
        _frames.BeginStep(step);
    }

    private void AwaitFrame()
    {
        _gamesTurn.Release();
        _toursTurn.Wait();
    }
}
