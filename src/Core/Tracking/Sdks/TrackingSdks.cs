namespace Quorvanta.Core.Tracking;

/// <summary>
/// The outside services of the running game, in <c>App.Shared</c> because they are needed before the container. None has a library
/// for the desktop, so each answers like a working one and sends nothing. Another can be put in its place before the game starts.
/// </summary>
public sealed class TrackingSdks
{
    public TrackingSdks()
    {
        CallLog? log = CallLog.Open(App.Current);
        var firebase = new SilentFirebase(log);
        (Firebase, FirebaseAnalytics, Push) = (firebase, firebase, firebase);
        AppMetrica = new SilentAppMetrica(log);
        GameAnalytics = new SilentGameAnalytics(log);
    }

    public IFirebaseApp Firebase { get; set; }

    public IFirebaseAnalytics FirebaseAnalytics { get; set; }

    public IPushMessaging Push { get; set; }

    public IAppMetrica AppMetrica { get; set; }

    public IGameAnalytics GameAnalytics { get; set; }

    /// <summary>Without one, the game asks with its own form.</summary>
    public IConsentService? Consent { get; set; }
}
