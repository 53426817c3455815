/*
 * Keeps the most recent log lines in memory and writes them, with a header and the failure's text,
 * to a file in the data folder. Failures arrive from the app's event, from the runtime's
 * unhandled-exception event and from direct calls, and each goes through Record. One lock guards
 * the breadcrumbs, the last failure and the file, since log lines and failures may come from
 * different threads.
 */
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Diagnostics;

/// <summary>The latest reports, each with the log lines that led to it, in a file of bounded size. Nothing is sent anywhere.</summary>
internal sealed class CrashReports : IDisposable
{
    public const string FileName = "crash-reports.txt";
    public const int MaxFileBytes = 256 * 1024;

    private const int MaxBreadcrumbs = 40;
    private const int MaxBreadcrumbLength = 400;

    private readonly App _app;
    private readonly Lock _gate = new();
    private readonly Queue<string> _breadcrumbs = new();
    private string? _lastFailure;

    public CrashReports(App app)
    {
        _app = app;
        app.FailureReported += failure => Record("Uncaught", failure);
        AppDomain.CurrentDomain.UnhandledException += RecordFatal;
    }

    public string UserId { get; set; } = "unknown";

    public void AddBreadcrumb(string message)
    {
        lock (_gate)
        {
            if (_breadcrumbs.Count == MaxBreadcrumbs)
                _breadcrumbs.Dequeue();
            _breadcrumbs.Enqueue(message.Length > MaxBreadcrumbLength ? message[..MaxBreadcrumbLength] : message);
        }
    }

    public void Record(string kind, object exception)
    {
        string path = Path.Combine(_app.DataFolder, FileName);
        // The whole text is compared, stack trace included, so the same error thrown from
        // elsewhere is a new report.
        string failure = $"{exception}";
        lock (_gate)
        {
            // A failure in every frame would push the report of its cause out of the file within a second.
            if (failure == _lastFailure)
                return;

            // Set before the write, so a failure that could not be written is not tried again
            // while it repeats.
            _lastFailure = failure;
            try
            {
                string head = $"== {kind} at {_app.Clock.GetUtcNow():u}, version {_app.Version}, user {UserId}";
                Directory.CreateDirectory(_app.DataFolder);
                File.AppendAllLines(path, [head, .. _breadcrumbs, failure, ""]);
                // Past 262,144 bytes only the last 131,072 are kept, so the newest reports stay
                // and not every append rewrites the file.
                if (new FileInfo(path).Length > MaxFileBytes)
                    AtomicFile.Write(path, File.ReadAllBytes(path).AsSpan(^(MaxFileBytes / 2)..));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                _app.Console.Warning($"[Velmora.Diagnostics] Could not report an exception to Crashlytics: {e.Message}");
            }
        }
    }

    public void Dispose() => AppDomain.CurrentDomain.UnhandledException -= RecordFatal;

    private void RecordFatal(object sender, UnhandledExceptionEventArgs e) => Record("Fatal", e.ExceptionObject);
}
