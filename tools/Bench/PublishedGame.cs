/*
 * Starts a published game as a process of its own and follows it through its standard output. The
 * constructor blocks until the lines for the first frame and the home screen have been read, in
 * that order, and notes the time of each. The output is read only forwards, so a later LinesBefore
 * goes on where the last one stopped.
 */
using System.Diagnostics;

namespace Quorvanta.Bench;

/// <summary>One run of a published game, watched from outside by the lines it writes and by what the system counts.</summary>
internal sealed class PublishedGame : IDisposable
{
    public const string HomeLine = "The first screen is shown";

    private const string FirstFrameLine = "The first frame is shown";

    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);

    private readonly Stopwatch _clock;
    private readonly Process _process;
    private readonly System.Threading.Timer _watchdog;

    /// <summary>Returns when the home screen is up.</summary>
    public PublishedGame(string program, string dataFolder, bool playsTour = false)
    {
        var start = new ProcessStartInfo(program) { RedirectStandardOutput = true };
        start.Environment["QUORVANTA_DATA_FOLDER"] = dataFolder;
        if (playsTour)
            start.Environment["DOTNET_STARTUP_HOOKS"] = typeof(StartupHook).Assembly.Location;
        // Started before the process, so that the times include creating it.
        _clock = Stopwatch.StartNew();
        _process = Process.Start(start)!;
        // A game that hangs is killed after ten minutes; its output then ends, and LinesBefore
        // throws instead of waiting forever.
        _watchdog = new System.Threading.Timer(_ => _process.Kill(), null, Patience, Timeout.InfiniteTimeSpan);
        FirstFrameMilliseconds = TimeOf(FirstFrameLine);
        HomeMilliseconds = TimeOf(HomeLine);
    }

    public double FirstFrameMilliseconds { get; }

    public double HomeMilliseconds { get; }

    public TimeSpan ProcessorTime => Fresh.TotalProcessorTime;

    public long Megabytes => Fresh.WorkingSet64 >> 20;

    public long PeakMegabytes => Fresh.PeakWorkingSet64 >> 20;

    /// <summary>
    /// Process keeps the figures it has once read, so each reading needs a Refresh first.
    /// </summary>
    private Process Fresh
    {
        get
        {
            _process.Refresh();
            return _process;
        }
    }

    /// <summary>
    /// The matching line is consumed but not returned.
    /// </summary>
    public List<string> LinesBefore(string words)
    {
        List<string> lines = [];
        while (_process.StandardOutput.ReadLine() is { } line)
        {
            if (line.Contains(words, StringComparison.Ordinal))
                return lines;
            lines.Add(line);
        }

        throw new InvalidOperationException($"The game never wrote \"{words}\".");
    }

    public void Dispose()
    {
        // The watchdog goes first, since its callback uses the process. Waiting for the exit
        // ensures that the game has ended before its data folder is used again or deleted.
        _watchdog.Dispose();
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }

    private double TimeOf(string words)
    {
        LinesBefore(words);
        return Math.Round(_clock.Elapsed.TotalMilliseconds);
    }
}
