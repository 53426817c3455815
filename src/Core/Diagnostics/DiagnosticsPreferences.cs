namespace Quorvanta.Core.Diagnostics;

/// <summary>The two stored values that decide what <see cref="MyDebug"/> writes.</summary>
public static class DiagnosticsPreferences
{
    public const string SavedLogLevelKey = "FA_Analytics_SavedLogLevel";
    public const string UserDebugModeKey = "FA_Analytics_UserDebugMode";

    /// <summary>The lowest severity that is written.</summary>
    public static LogSeverity SavedLogLevel
    {
        get => (LogSeverity)App.Current.Store.Plain.GetInt(SavedLogLevelKey, (int)LogSeverity.Info);
        set => App.Current.Store.Plain.SetInt(SavedLogLevelKey, (int)value);
    }

    public static bool UserDebugMode
    {
        get => App.Current.Store.Plain.GetBool(UserDebugModeKey);
        set => App.Current.Store.Plain.SetBool(UserDebugModeKey, value);
    }
}
