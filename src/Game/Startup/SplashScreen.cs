/*
 * Shows the logo and a progress bar while the game is made ready. Once the view is shown, Begin
 * makes a new SplashProgress and hands it to the StartupSequence, which Construct must have made
 * by then. The sequence adds percentages to that object as its steps end, and Update turns them
 * into movement of the bar.
 */
namespace Quorvanta.Game.Startup;

/// <summary>The first view. Every time it is shown, the start-up sequence runs from its beginning.</summary>
public sealed class SplashScreen : Component
{
    private const float BarWidth = 620;
    private const float KnobSize = 72;

    private StartupSequence _sequence = null!;
    private SplashProgress _progress = new();
    private Logo _logo = null!;
    private ProgressBar _bar = null!;

    public void Construct(IUiManager ui, VersionDataSyncer versionDataSyncer) => _sequence = new StartupSequence(ui, versionDataSyncer);

    protected override void Build()
    {
        _logo = Object.AddLogo().AbovePavilion();
        SceneObject card = Object.AddPainted("Card", Face.Card(radius: 50) with { Lip = 0 })
            .At(Anchor.Bottom, 0, -230).Sized(BarWidth + 44, 100).Object;
        _bar = card.AddProgressBar("Progress", BarWidth).Sized(BarWidth, 48);
        _bar.Tip.AddPainted("Knob", new Knob(ThemeHandler.Season.Second)).Sized(KnobSize).At(Anchor.Centre, 0, -2);
    }

    protected override void OnCreated() =>
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Shown, Begin);

    protected override void OnStart()
    {
        Prefs.SetAndroidVersion(GameVersion.Android);
        Prefs.SetIOSVersion(GameVersion.Ios);
        Prefs.SetWindowsPhoneVersion(GameVersion.WindowsPhone);

        _logo.Mark.Scale = new Vector2(0.6f);
        _logo.Mark.ScaleTo(1, seconds: 0.3f, Ease.OutBack).Unscaled();
    }

    protected override void Update()
    {
        _progress.Advance(App.Current.Time.UnscaledDelta);
        // An unchanged value ends the update here, so KeepAwake is called only when the bar has
        // moved.
        if (_bar.Value == _progress.Value)
            return;

        _bar.Value = _progress.Value;
        App.Current.KeepAwake();
    }

    private void Begin()
    {
        Scenery.Show(Garden.Home);
        // A SplashProgress only adds up, so one kept from a failed try, which may stand at 100 or
        // more, could start the retry with a full bar.
        _progress = new SplashProgress();
        RunWhileEnabled(left => _sequence.RunAsync(_progress, left));
    }
}
