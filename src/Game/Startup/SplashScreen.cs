using Quorvanta.Game.PlayerData;
using Quorvanta.Game.Shell;
using R3;

namespace Quorvanta.Game.Startup;

/// <summary>The first view. Every time it is shown, the start-up sequence runs from its beginning.</summary>
public sealed class SplashScreen : Component
{
    public const string ViewName = "SplashScreen";

    private StartupSequence _sequence = null!;
    private SplashProgress _progress = new();

    public float Progress => _progress.Value;

    public void Construct(IUiManager ui, VersionDataSyncer versionDataSyncer) => _sequence = new StartupSequence(ui, versionDataSyncer);

    protected override void OnCreated() =>
        Object.Get<UiView>().OnStateChanged.Where(state => state == DisplayableLayoutStateEnum.Shown).Subscribe(_ => Begin()).RegisterTo(WhileAlive);

    protected override void OnStart()
    {
        Prefs.SetAndroidVersion(GameVersion.Android);
        Prefs.SetIOSVersion(GameVersion.Ios);
        Prefs.SetWindowsPhoneVersion(GameVersion.WindowsPhone);
    }

    protected override void Update()
    {
        _progress.Advance(App.Current.Time.UnscaledDelta);
    }

    private void Begin()
    {
        _progress = new SplashProgress();
        RunWhileEnabled(left => _sequence.RunAsync(_progress, left));
    }
}
