using System.Globalization;

namespace Quorvanta.Core.Configuration;

/// <summary>Drops cached documents that earlier versions of the game may have written wrongly.</summary>
internal static class RemoteConfigCacheMigration
{
    private const string LocaleNumbersCheckedKey = "remote_config_locale_numbers_checked";

    private static readonly Version MinimumSafeVersion = new(4, 9, 3);

    public static void Run()
    {
        ClearForCurrentUpgrade();
        ClearLocaleCorruptedCache();
    }

    private static bool ShouldClear(string previousVersion, string currentVersion) =>
        !string.IsNullOrWhiteSpace(previousVersion)
        && !string.IsNullOrWhiteSpace(currentVersion)
        && previousVersion != Prefs.FirstInstallVersion
        && previousVersion != currentVersion
        && (!Version.TryParse(previousVersion, out Version? previous) || previous < MinimumSafeVersion);

    private static void ClearForCurrentUpgrade()
    {
        string previous = Prefs.LastSavedVersion;
        if (!ShouldClear(previous, App.Current.Version))
            return;

        Prefs.ClearRemoteConfigCache();
        MyDebug.Info($"Remote config cache cleared after upgrade from {previous}.");
    }

    private static void ClearLocaleCorruptedCache()
    {
        var store = App.Current.Store;
        if (store.Plain.GetInt(LocaleNumbersCheckedKey) == 1)
            return;

        CultureInfo culture = App.Current.Device.Culture;
        if (culture.NumberFormat.NumberDecimalSeparator != ".")
        {
            Prefs.ClearRemoteConfigCache();
            MyDebug.Info($"Remote config cache cleared for locale {culture.Name}.");
        }

        store.Plain.SetInt(LocaleNumbersCheckedKey, 1);
        store.Save();
    }
}
