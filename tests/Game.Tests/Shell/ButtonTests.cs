/*
 * Taps the buttons of menu screens in a headless game and checks what they show and where they
 * lead. The constructor starts the game on a test machine, registers a main view built by the
 * nested component and opens it. Tests then change preferences, the network or the language, drive
 * the view by object name and read back texts, icons and the current screen. Where a changed
 * preference should be seen on a fresh showing, they call Open again. xUnit creates an instance
 * for each test, so the fields are not shared between tests.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Home;
using Quorvanta.Game.Options;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Shell;

public sealed class ButtonTests : IDisposable
{
    /// <summary>
    /// Fixes the starting language at English, so the switch to Turkish in the first test is a real
    /// change.
    /// </summary>
    private readonly TestMachine _machine = new() { Prepare = _ => Prefs.Language = "English" };
    private readonly HeadlessGame _game;
    private readonly UiManager _ui;

    public ButtonTests()
    {
        _game = HeadlessGame.Start(_machine);
        _ui = _game.Get<UiManager>();
        _ui.AddViews(ViewObject.Main<Buttons>("Buttons"));
        Open();
    }

    public void Dispose()
    {
        // The game goes first because it runs on the machine.
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void Play_names_the_level_in_the_current_language_and_never_one_past_the_last()
    {
        Assert.Equal(Say("COMMON/LEVEL/FORMAT", "1"), _game.TextIn("Play"));
        int last = LevelsManager.Instance.GetLastLevelNumber();
        // The stored level lies five past the last one. If the last is 50, 55 is stored, the label
        // must read 51, and a tap must start level 50: the label is one higher than the number
        // kept in the game state.
        Prefs.LastPlayedLevel = last + 5;
        GameState.CurrentLevelsType = GameState.LevelsType.DC;
        Open();
        Assert.Equal(Say("COMMON/LEVEL/FORMAT", $"{last + 1}"), _game.TextIn("Play"));
        // Showing the button must leave the level type alone; only the tap below sets it to
        // Normal.
        Assert.Equal(GameState.LevelsType.DC, GameState.CurrentLevelsType);

        _game.Tap("Play");
        _game.Frame();
        Assert.Equal(("Main", last, GameState.LevelsType.Normal), (_ui.CurrentMain, GameState.CurrentLevel, GameState.CurrentLevelsType));

        Open();
        // The view is not opened again after the switch, so the label has to change while it is on
        // screen.
        _game.Await(LanguageHandler.SetLanguage("Turkish"));
        Assert.Equal("Seviye 1", _game.TextIn("Play"));
    }

    [Fact]
    public void The_sound_switch_shows_the_setting_and_clicks_as_it_was_before_the_tap()
    {
        Toggle toggle = _game.Find("SoundSwitch").Get<Toggle>();
        int clicks = Clicks();
        Assert.True(toggle.IsOn);

        _game.Tap("SoundSwitch");
        // The tap turns the sound off, yet its click is heard because the setting was still on.
        // The second tap turns the sound on and stays silent, so the count ends just one above the
        // start.
        Assert.Equal((false, false, clicks + 1), (toggle.IsOn, Prefs.IsSoundOn, Clicks()));
        Open();
        // Lets the double-click window pass, or the next tap on the same spot could count as the
        // second half of a double click.
        _game.Advance(UiPanel.DoubleClickSeconds);
        Assert.False(toggle.IsOn);
        _game.Tap("SoundSwitch");
        Assert.Equal((true, true, clicks + 1), (toggle.IsOn, Prefs.IsSoundOn, Clicks()));

        int Clicks() => _game.App.Audio.Played.Count(sound => sound.Gain > 0 && sound.Name == "Click");
    }

    [Fact]
    public void The_shop_button_points_out_offers_and_says_when_there_is_no_network()
    {
        IInternetConnectivityService connectivity = _game.Get<IInternetConnectivityService>();
        // The service notices the network only as game time passes, so the test waits for it
        // before it reads the icons.
        _game.AdvanceUntil(() => connectivity.ConnectToAnyNetwork);
        Assert.Equal((true, false), (_game.Shows("Reminder"), _game.Shows("NoWifi")));
        _game.Tap("OpenShop");
        Assert.Equal("Shop", _ui.CurrentPanelView?.ViewName);
        // Closes the shop so that the button below it can be tapped again without a network.
        _ui.HideAllViews();

        _machine.IsNetworkReachable = false;
        _game.AdvanceUntil(() => !connectivity.ConnectToAnyNetwork);
        Assert.Equal((false, true), (_game.Shows("Reminder"), _game.Shows("NoWifi")));
        _game.Tap("OpenShop");
        _game.WaitFor(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.UnavailableNetworkAlert), mostSeconds: 1);
    }

    [Fact]
    public void Badges_follow_the_rewards_that_wait()
    {
        Assert.False(_game.Shows("Ranks/Badge") || _game.Shows("Map/Badge"));
        Prefs.WeeklyChallengeReward = 100;
        // The rank badge must turn up while the view stays open; the map badge is looked for after
        // the view has been shown again.
        _game.WaitFor("Ranks/Badge", mostSeconds: 1);
        Prefs.ShouldHaveSeasonReward = true;
        Open();
        _game.WaitFor("Map/Badge", mostSeconds: 1);
    }

    [Fact]
    public void Escape_closes_the_panel_first_and_only_then_leaves_the_screen()
    {
        _game.Tap("OpenPanel");
        // A panel ignores Escape just after it has opened, so the first press has to wait.
        _game.Advance(0.5);
        _game.Press(Key.Escape);
        // This press comes while the panel is still closing. If it reached the Back button, the
        // current screen would be Home instead of Buttons.
        _game.Press(Key.Escape);
        _game.AdvanceUntil(() => !_ui.IsPanelShowing, mostSeconds: 1);
        Assert.Equal("Buttons", _ui.CurrentMain);

        _game.Press(Key.Escape);
        Assert.Equal("Home", _ui.CurrentMain);
    }

    [Fact]
    public void A_link_button_opens_web_addresses_only()
    {
        var link = _ui.CurrentMainView!.Object.Add<ButtonOpenURL>();
        // One link object is reused with three addresses: the blank one and the file address must
        // be dropped without stopping the last.
        foreach (string url in (string[])[" ", "file:///etc/passwd", "https://quorvanta.example/"])
        {
            link.Url = url;
            link.OpenURL();
        }

        Assert.Equal(["https://quorvanta.example/"], _machine.Platform.OpenedUrls);
    }

    [Fact]
    public void Going_to_the_intro_starts_over_from_the_splash()
    {
        // Kept now, because after the restart the manager's current view is a different object.
        UiView buttons = _ui.CurrentMainView!;
        _game.Await(_ui.ShowMain("Intro"));
        _game.Frame();
        Assert.Equal(("SplashScreen", true), (_ui.CurrentMain, buttons.IsDestroyed));
        _game.AdvanceUntil(() => _ui.CurrentMain == "Home");
    }

    private void Open()
    {
        // Showing the view while it is already current hides it and shows it anew, which is what
        // the tests rely on to refresh it.
        _game.Await(_ui.ShowMain("Buttons"));
        _game.Frame();
    }

    private sealed class Buttons : Component
    {
        protected override void Build()
        {
            Object.Add(new VerticalLayout { Spacing = 60 });
            Object.AddButton("Play", null, ButtonLook.Primary).Object.Add<ButtonPlay>();
            Object.AddSwitch("SoundSwitch").Object.Add<ButtonSoundToggle>();
            // Binds Escape to the same action as a tap on Back, which is how the last press in the
            // Escape test gets to Home.
            Object.AddIconButton("Back", Icons.Back).Object.Add(new ButtonGotoMain("Home") { KeyCode = Key.Escape });
            Object.AddIconButton("OpenPanel", Icons.Mail).Object.Add(new ButtonOpenPanel("Message"));
            Object.AddIconButton("Map", Icons.Map).Object.Add<OpenChapterButton>();
            Object.AddIconButton("Ranks", Icons.Trophy).Object.Add<OpenLeaderboardButton>();
            SceneObject shop = Object.AddIconButton("OpenShop", Icons.Shop).Object;
            // The reminder and the icon are bare child objects, since the test reads only whether
            // the button shows or hides them.
            shop.Add(new OpenShopButton
            {
                ParentView = "Home",
                FreeCoinReminder = shop.AddChild("Reminder"),
                NoWifiIcon = shop.AddChild("NoWifi"),
            });
        }
    }
}
