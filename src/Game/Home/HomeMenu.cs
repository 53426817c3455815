/*
 * Builds the home screen's contents in code and animates their coming and going. Build places the
 * logo, live-ops container, corner, ways to play and tabs, then hands the corner and the coin
 * counter to the slider. HomeController calls PlayIntro when the view is shown and PlayOutro when
 * it starts to hide, so both rely on the fields that Build fills.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Home;

/// <summary>What stands in the home screen's garden, and how it arrives there.</summary>
public sealed class HomeMenu : Component
{
    private const float CornerButtonSize = 104;

    private UiSideSlider _menuIntroSlider = null!;
    private Logo _logo = null!;
    private HomeTabs _tabs = null!;
    /// <summary>
    /// Sampled once, in Construct, and cleared by the first greeting: it describes only the first
    /// arrival at this screen.
    /// </summary>
    private bool _followsSplash;

    /// <summary>Holds the profile button; the tutorial lifts it.</summary>
    public SceneObject ProfilePlace { get; private set; } = null!;

    /// <summary>
    /// Null until Build has run AddWaysToPlay.
    /// </summary>
    public SceneObject ChallengePlace { get; private set; } = null!;

    /// <summary>
    /// HomeController initialises it at every visit, before it passes the gate.
    /// </summary>
    public LiveOpsContainer LiveOpsContainer { get; private set; } = null!;

    public void Construct(IUiManager uiManager) => _followsSplash = uiManager.CurrentMain == ViewNames.SplashScreen;

    public void PlayIntro()
    {
        _menuIntroSlider.PlayIntro();
        _tabs.PlayIntro();
        GreetWithLogo();
    }

    public void PlayOutro() => _menuIntroSlider.PlayOutro();

    protected override void Build()
    {
        _logo = Object.AddLogo().AbovePavilion();
        LiveOpsContainer = Object.AddChild("LiveOps").Sized(Stage.DesignWidth, 0).At(Anchor.Bottom, 0, -1320)
            .Add<LiveOpsContainer>();

        SceneObject corner = AddCorner();
        AddWaysToPlay();
        _tabs = Object.AddChild("Tabs").Add<HomeTabs>();
        // Comes after AddCorner because the slider takes the finished corner, along with the coin
        // counter made here.
        _menuIntroSlider = Object.Add(new UiSideSlider(corner, CoinCounter.AddTo(Object, shopFrom: "Home").Object));
    }

    private static void AddPlayButton(SceneObject parent)
    {
        FaceButton play = parent.AddButton("Play", null, ButtonLook.Primary, Icons.Play).Sized(660, 184);
        play.Style = Tokens.Type.Button with { Size = 74 };

        SceneObject ribbon = play.Body.AddChild("Difficulty").Sized(300, 64).At(Anchor.Top, 0, -14);
        // The ribbon's parts are made inside the initializer because ButtonPlay takes them through
        // init-only properties. Both bands stretch over the same ribbon, and ButtonPlay turns on
        // one of them at most.
        play.Object.Add(new ButtonPlay
        {
            HardDifficultyTheme = ribbon.AddPainted("Hard", new BandFace(Tokens.Button.Lapis)).Stretch().Object,
            VeryHardDifficultyTheme = ribbon.AddPainted("VeryHard", new BandFace(Tokens.Button.Danger)).Stretch().Object,
            DifficultyText = ribbon.AddLabel("Name", null, Tokens.Type.ButtonSmall with { Size = 34 }, Tokens.Color.White)
                .Stretch(44, 0, 44, 0),
        });

        // It does not play on enable: the intro's OnPlayedIntro starts it. HalfCycle covers one
        // direction of the breath, hence half of its seconds.
        ButtonBreathe breath = play.Object.Add(new ButtonBreathe
        {
            PlayOnEnable = false,
            Scale = Tokens.Motion.IdleBreathScale,
            HalfCycle = Tokens.Motion.IdleBreath.Seconds / 2,
        });

        // The play button is visible from the first frame, so that nobody has to wait to start a level.
        play.Object.Add(new HeroButtonIntro { Delay = 0, FadeIn = false, IdlePulse = false }).OnPlayedIntro += breath.Play;
    }

    private SceneObject AddCorner()
    {
        // The profile place of 116 and the settings button of 104 take 220 of the 300, which
        // leaves 80 for the spacing.
        SceneObject corner = Object.AddChild("Corner").Sized(300, 116).Pivoted(Anchor.Start)
            .At(Anchor.TopStart, Tokens.Space.SafeMargin, 86);
        corner.Add(new HorizontalLayout { Spacing = Tokens.Space.S, Alignment = Anchor.Start });
        ProfilePlace = corner.AddChild("ProfilePlace").Sized(116);
        ProfileButton.AddTo(ProfilePlace);
        corner.AddIconButton("OpenSettings", Icons.Settings, size: CornerButtonSize).Object.Add<SettingButton>();
        return corner;
    }

    private void AddWaysToPlay()
    {
        // The play button of 184 and the challenge place of 150 take 334 of the 400, which leaves
        // 66 for the spacing.
        SceneObject column = Object.AddChild("Ways").Sized(820, 400).At(Anchor.Bottom, 0, -490);
        column.Add(new VerticalLayout { Spacing = Tokens.Space.Xl, Alignment = Anchor.Centre });
        AddPlayButton(column);
        ChallengePlace = column.AddChild("ChallengePlace").Sized(820, 150).Add<DailyChallengeBtnController>().Object;
    }

    // The splash shows its logo in the very same place, so after the splash the logo does not fade in: only its mark wobbles.
    private void GreetWithLogo()
    {
        // Leaving the screen can cut the wobble short, since it is bound to WhileEnabled, so the
        // mark is set upright before the next one.
        _logo.Mark.Rotation = 0;
        _logo.Mark.PunchRotation(9, seconds: 1.1f, vibrato: 4).Delayed(0.15f).BoundTo(WhileEnabled);
        if (!_followsSplash)
        {
            // Fade and growth start together, but growth lasts half as long again: a fade of 0.4
            // seconds would go with 0.6 of scaling.
            Timing timing = Tokens.Motion.PanelIn;
            (_logo.Object.Alpha, _logo.Object.Scale) = (0, new Vector2(Tokens.Motion.PanelInFromScale));
            _logo.Object.FadeTo(1, timing.Seconds).BoundTo(WhileEnabled);
            _logo.Object.ScaleTo(1, timing.Seconds * 1.5f, timing.Ease).BoundTo(WhileEnabled);
        }

        // Later visits to this same screen come from elsewhere, so from then on the logo fades in.
        _followsSplash = false;
    }
}
