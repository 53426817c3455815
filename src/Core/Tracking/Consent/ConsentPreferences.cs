namespace Quorvanta.Core.Tracking;

public static class ConsentPreferences
{
    public const string LastConsentKey = "velmora.analytics.last_consent_granted";

    /// <summary>The latest decision, which holds from the start of a run until that run has its own. Null before the first.</summary>
    public static bool? LastConsentGranted =>
        App.Current.Store.Plain.HasKey(LastConsentKey) ? App.Current.Store.Plain.GetBool(LastConsentKey) : null;

    public static void Remember(bool granted) => App.Current.Store.Plain.SetBool(LastConsentKey, granted);
}
