/*
 * Gives the advertising's settings and counters typed access to the plain preference store, which
 * is looked up through App.Current at each use; the removal flag goes through Prefs instead.
 * Setters only hand over the value, while MarkAdsRemoved also saves the store. The order of
 * networks is kept as JSON text, with a single name to stand in for it.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Game.Ads;

/// <summary>The advertising's own corner of the plain preferences.</summary>
public static partial class AdsPlayerPrefs
{
    private const string Prefix = "FA_Ads_";

    /// <summary>Stands in for <see cref="PreferredMediations"/> while that has never been written.</summary>
    public static string PreferredMediation => Plain.GetString(Prefix + "PreferredMediation");

    /// <summary>The names of the networks, in the order in which they are asked.</summary>
    public static IReadOnlyList<string> PreferredMediations
    {
        get
        {
            string stored = Plain.GetString(Prefix + "PreferredMediations");
            // An empty list that has been written is stored as "[]", so it does not come this way
            // and stays empty instead of giving way to the single name.
            if (stored == "")
                return PreferredMediation == "" ? [] : [PreferredMediation];
            try
            {
                // The JSON text "null" is valid and yields null, hence the empty list.
                return JsonSerializer.Deserialize(stored, AdNamesJson.Default.IReadOnlyListString) ?? [];
            }
            catch (JsonException)
            {
                // The damaged text stays in the store, so each read logs again until a new list is
                // written.
                MyDebug.LogError("Failed to deserialize PreferredMediations from JSON: " + stored);
                return [];
            }
        }

        set => Plain.SetString(Prefix + "PreferredMediations", JsonSerializer.Serialize(value, AdNamesJson.Default.IReadOnlyListString));
    }

    public static string PreferredBanner
    {
        get => Plain.GetString(Prefix + "PreferredBannerMediation");
        set => Plain.SetString(Prefix + "PreferredBannerMediation", value);
    }

    public static string PreferredInterstitial
    {
        get => Plain.GetString(Prefix + "PreferredInterstitialMediation");
        set => Plain.SetString(Prefix + "PreferredInterstitialMediation", value);
    }

    public static string PreferredRewarded
    {
        get => Plain.GetString(Prefix + "PreferredRewardedMediation");
        set => Plain.SetString(Prefix + "PreferredRewardedMediation", value);
    }

    public static bool IsAdsRemoved
    {
        get => Prefs.AreAdsRemoved;
        set => Prefs.AreAdsRemoved = value;
    }

    /// <summary>
    /// This key goes without Prefix, so a change of the prefix leaves the counter where it is.
    /// </summary>
    public static int InterstitialWatchCount
    {
        get => Plain.GetInt("InterstitialShowedCount");
        set => Plain.SetInt("InterstitialShowedCount", value);
    }

    public static string DebugMediation
    {
        get => Plain.GetString(Prefix + "DebugMediation");
        set => Plain.SetString(Prefix + "DebugMediation", value);
    }

    private static Preferences Plain => App.Current.Store.Plain;

    /// <summary>
    /// Saves at once, so that the removal does not depend on a later save by someone else.
    /// </summary>
    public static void MarkAdsRemoved()
    {
        IsAdsRemoved = true;
        App.Current.Store.Save();
    }

    public static int GetInitializationCount(string? currentMediation) =>
        string.IsNullOrEmpty(currentMediation) ? 0 : Plain.GetInt(InitializationKey(currentMediation));

    public static void IncrementInitializationCount(string? currentMediation)
    {
        // The pattern also binds the count. At int.MaxValue it stays put, as one more would
        // overflow to a negative number.
        if (!string.IsNullOrEmpty(currentMediation) && GetInitializationCount(currentMediation) is var count and < int.MaxValue)
            Plain.SetInt(InitializationKey(currentMediation), count + 1);
    }

    private static string InitializationKey(string mediation) => $"Mediation_{mediation}_Initialized";

    [JsonSerializable(typeof(IReadOnlyList<string>))]
    private sealed partial class AdNamesJson : JsonSerializerContext;
}
