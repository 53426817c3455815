/*
 * Connects callers to one CrashReports per app, held in shared state. Initialize waits for the
 * runtime's completion event, and only success creates the reports. Until then the other public
 * methods have no effect.
 */
namespace Quorvanta.Core.Diagnostics;

/// <summary>The way to the crash reports. Whatever comes before the runtime is ready is dropped.</summary>
public static class FirebaseCrashReporter
{
    private static State Shared => App.Shared<State>();

    public static void Initialize()
    {
        // Removed first, so that repeated calls leave one subscription; added before the runtime
        // starts, so that its completion is not missed.
        FirebaseRuntime.InitializationCompleted -= HandleInitializationCompleted;
        FirebaseRuntime.InitializationCompleted += HandleInitializationCompleted;
        FirebaseRuntime.Initialize();
    }

    public static void SetUserId(string? userId)
    {
        if (Shared.Reports is { } reports && !string.IsNullOrWhiteSpace(userId))
            reports.UserId = userId;
    }

    public static void Log(string? message)
    {
        if (!string.IsNullOrWhiteSpace(message))
            Shared.Reports?.AddBreadcrumb(message);
    }

    public static void RecordNonFatalException(Exception exception, string? context)
    {
        // Logged first, so that the context is among the breadcrumbs that Record writes.
        Log(context);
        Shared.Reports?.Record("Non-fatal", exception);
    }

    private static void HandleInitializationCompleted(bool success)
    {
        if (success)
            Shared.Reports ??= new CrashReports(App.Current);
    }

    private sealed class State : IDisposable
    {
        public CrashReports? Reports { get; set; }

        public void Dispose() => Reports?.Dispose();
    }
}
