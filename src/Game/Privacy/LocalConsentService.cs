using Quorvanta.Engine.Storage;

namespace Quorvanta.Game.Privacy;

/// <summary>Asks for the player's consent only where the law requires it, and only once.</summary>
/// <param name="questions">Asked for when the form is due: this service is older than the views.</param>
public sealed class LocalConsentService(Func<HomeQuestions> questions) : IConsentService
{
    public const string AnswerKey = "privacy.consent_answer";
    public const string RegionSetting = "Privacy.Region";

    private static readonly string[] RegulatedRegions =
    [
        // The European Union, and those of its parts that have codes of their own.
        "EU", "AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GR", "HR", "HU",
        "IE", "IT", "LT", "LU", "LV", "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK",
        "AX", "EA", "GF", "GP", "IC", "MF", "MQ", "RE", "YT",

        // Its neighbours with the same rules.
        "IS", "LI", "NO", "GB", "UK", "CH",
    ];

    private bool _logs;

    public bool IsFormRequired => RegulationApplies && !Plain.HasKey(AnswerKey);

    /// <summary>A stored answer holds in every region: the system's locale can change from one start to the next.</summary>
    public bool RegulationApplies => Plain.HasKey(AnswerKey) || RegulatedRegions.Contains(Region, StringComparer.OrdinalIgnoreCase);

    public bool CanShowAds => Plain.GetBool(AnswerKey);

    private static Preferences Plain => App.Current.Store.Plain;

    private static string Region => App.Current.Settings.GetRegion(RegionSetting, App.Current.Device.Region);

    public void EnableDebugLogging() => _logs = true;

    public void SetDebugMode(string testDeviceId, bool isOn) => Log($"Test device {testDeviceId}: {isOn}");

    public void SetChildDirected(bool isChildDirected) => Log($"Directed at children: {isChildDirected}");

    public void Initialize(Action onInitialized)
    {
        Log($"Region {Region}, regulated: {RegulationApplies}");
        onInitialized();
    }

    public void ShowForm(Action onAnswered) => questions().Ask(ViewNames.PrivacyConsent, accepted =>
    {
        // Answer and decision are stored in one frame, so that after a kill the next run cannot find a new answer with an old decision.
        Plain.SetBool(AnswerKey, accepted);
        ConsentPreferences.Remember(accepted);
        onAnswered();
    });

    private void Log(string line)
    {
        if (_logs)
            MyDebug.Info(line);
    }
}
