using System.Globalization;

namespace Quorvanta.Core.PlayerData;

/// <summary>Calendar dates in the plain half of the store, under the caller's key.</summary>
public static class PlayerPrefsUtility
{
    private const string Pattern = "yyyy-MM-dd";

    public static void SetDate(string key, DateTime date) =>
        App.Current.Store.Plain.SetString(key, date.ToString(Pattern, CultureInfo.InvariantCulture));

    public static bool TryGetDate(string key, out DateTime date) => DateTime.TryParseExact(
        App.Current.Store.Plain.GetString(key), Pattern, CultureInfo.InvariantCulture, DateTimeStyles.None, out date);
}
