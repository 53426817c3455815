/*
 * Keeps the session count and the first version and build in the plain preferences, where
 * BeginSession updates them once per session.
 */
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Tracking;

/// <summary>How often the game was started, and as which version the first time.</summary>
public static class AnalyticsInstallState
{
    private const string SessionCountKey = "FA_Analytics_SessionCount";
    private const string VersionKey = "FA_Analytics_InstallationVersion";
    private const string BuildKey = "FA_Analytics_InstallationBuild";

    public static int SessionCount => Plain.GetInt(SessionCountKey);

    public static string InstallationVersion => Plain.GetString(VersionKey);

    public static string InstallationBuild => Plain.GetString(BuildKey);

    private static Preferences Plain => App.Current.Store.Plain;

    public static void BeginSession()
    {
        // The count decides whether this is the first start, so it is raised last. A stored -3 is
        // treated as 0: version and build are written again, and the count becomes 1.
        if (SessionCount <= 0)
        {
            Plain.SetString(VersionKey, App.Current.Version);
            Plain.SetString(BuildKey, Utils.GetBuildNumber());
        }

        Plain.SetInt(SessionCountKey, Math.Max(SessionCount, 0) + 1);
    }
}
