using System.Runtime.CompilerServices;

namespace Quorvanta.Core.Diagnostics;

/// <summary>The game's log, for any thread. Lines go to the console and the crash reporter; errors are also counted in analytics.</summary>
public static class MyDebug
{
    private const string LogTag = "[Velmora]";

    public static LogSeverity GetLogLevel() =>
        DiagnosticsPreferences.UserDebugMode ? LogSeverity.Debug : DiagnosticsPreferences.SavedLogLevel;

    public static void SetLogLevel(LogSeverity level) => DiagnosticsPreferences.SavedLogLevel = level;

    public static void Verbose(object? message, [CallerFilePath] string callerFilePath = "")
    {
        if (Writes(LogSeverity.Debug))
            App.Current.Console.Info(Format(message, ClassName(callerFilePath)));
    }

    public static void Info(object? message, [CallerFilePath] string callerFilePath = "")
    {
        if (Writes(LogSeverity.Info))
            App.Current.Console.Info(Breadcrumb(message, ClassName(callerFilePath)));
    }

    public static void LogWarning(object? message, [CallerFilePath] string callerFilePath = "")
    {
        if (Writes(LogSeverity.Warning))
            App.Current.Console.Warning(Breadcrumb(message, ClassName(callerFilePath)));
    }

    /// <param name="message">A text or an exception.</param>
    public static void LogError(
        object? message, [CallerMemberName] string callerMemberName = "", [CallerFilePath] string callerFilePath = "")
    {
        if (!Writes(LogSeverity.Error))
            return;

        string source = ErrorAnalytics.ToAnalyticsToken(ClassName(callerFilePath));
        App.Current.Console.Error(Breadcrumb(message, source));
        App.Shared<ErrorAnalytics>().Track(source, callerMemberName, message as Exception);
    }

    /// <summary>Also files a crash report, with the extra message as its last breadcrumb.</summary>
    public static void LogException(
        Exception? exception,
        string? extraMessage = "",
        [CallerMemberName] string callerMemberName = "",
        [CallerFilePath] string callerFilePath = "")
    {
        if (exception is null || !Writes(LogSeverity.Critical))
            return;

        App.Current.Console.Error(exception.ToString());
        FirebaseCrashReporter.RecordNonFatalException(exception, extraMessage);
        App.Shared<ErrorAnalytics>().Track(ErrorAnalytics.ToAnalyticsToken(ClassName(callerFilePath)), callerMemberName, exception);
    }

    public static void Log(object? message, LogSeverity severity)
    {
        switch (severity)
        {
            case LogSeverity.Undefined:
                break;
            case LogSeverity.Debug:
                Verbose(message);
                break;
            case LogSeverity.Info:
                Info(message);
                break;
            case LogSeverity.Warning:
                LogWarning(message);
                break;
            case LogSeverity.Error:
                LogError(message);
                break;
            case LogSeverity.Critical:
                LogException(message as Exception ?? new InvalidOperationException(message?.ToString() ?? "Unknown critical error"));
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(severity), severity, null);
        }
    }

    // The log must neither wait for the store nor fail with it: a store that does not open is itself worth a line.
    private static bool Writes(LogSeverity severity) =>
        (App.Current.Store.Opened.IsCompletedSuccessfully ? GetLogLevel() : LogSeverity.Info) <= severity;

    private static string Format(object? message, string callerName) => $"{LogTag}-[{callerName}] {message}";

    private static string Breadcrumb(object? message, string callerName)
    {
        string line = Format(message, callerName);
        FirebaseCrashReporter.Log(line);
        return line;
    }

    // One class per file, named after it; "Prefs.Times.cs" belongs to Prefs. The path is the build machine's, with either separator.
    private static string ClassName(string filePath) =>
        filePath[(filePath.LastIndexOfAny(['/', '\\']) + 1)..].Split('.')[0] is { Length: > 0 } name ? name : "unknown";
}
