namespace Quorvanta.Core.Tracking;

public sealed class AnalyticsBootstrap : Component
{
    /// <summary>Tells analytics and the crash reports who has logged in.</summary>
    public static void SetUserId(string? userId)
    {
        Analytics.SetUserId(userId);
        FirebaseCrashReporter.SetUserId(userId);
    }
}
