/*
 * Drives the game from launch to its first view under good, silent, refusing and recovering
 * servers, outdated versions, damaged content and old saved data. A test scripts the shared
 * TestMachine first, through its network, Prepare, Adjust and endpoint documents, because a launch
 * reads them as it starts. HeadlessGame.Start is used where the launch should run through, and
 * HeadlessGame.Launch where the test steps through the splash itself. Saved data stays with the
 * machine, so a second game on it acts as the next launch of the same installation.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.Startup;

public sealed class LaunchTests : IDisposable
{
    /// <summary>
    /// The Persian label doubles as the key for finding the button, so tests using it must run in
    /// Persian; the Turkish test looks for its own label.
    /// </summary>
    private const string RetryButton = "تلاش مجدد";
    private const string UpdateLink = "https://quorvanta.example/update";

    private readonly TestMachine _machine = new();

    /// <summary>
    /// Counted by path, so the tally covers the fetches of all games run on this machine.
    /// </summary>
    private int FetchCount => _machine.Network.Requests.Count(request => request.AbsolutePath == "/remoteconfig/fetch");

    public void Dispose() => _machine.Dispose();

    [Fact]
    public void A_first_launch_reaches_home_in_Persian_with_the_servers_configuration()
    {
        using var game = HeadlessGame.Start(_machine);

        Assert.Equal("Home", CurrentMain(game));
        // The same window is demanded without a network, which shows that the launch does not wait
        // for a connection it cannot have.
        Assert.InRange(game.App.Time.RealNow, 0.3, 0.5);
        Assert.Equal("Persian", LanguageHandler.CurrentLanguage);
        Assert.Equal((1, 1), (FetchCount, Prefs.CustomRemoteConfigVersion));
        Assert.NotEmpty(RemoteConfigController.Instance.StaticBundles.Gifts!);
        Assert.Equal(NetworkStatus.FullAccess, game.Get<IInternetConnectivityService>().NetworkStatus);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Without_a_network_and_with_a_broken_cache_the_game_starts_just_as_fast()
    {
        _machine.IsNetworkReachable = false;
        _machine.Network.Refuse();
        // The saved JSON breaks off after a key, so it cannot be parsed and the launch has to
        // manage without it.
        _machine.Prepare = _ => Prefs.SavedRemoteConfigData = "{\"HomeConfig\": ";

        using var game = HeadlessGame.Start(_machine);

        Assert.Equal("Home", CurrentMain(game));
        Assert.InRange(game.App.Time.RealNow, 0.3, 0.5);
        Assert.Equal(NetworkStatus.NoNetwork, game.Get<IInternetConnectivityService>().NetworkStatus);
    }

    [Fact]
    public void A_network_that_comes_back_at_home_brings_the_configuration_for_the_next_launch()
    {
        _machine.IsNetworkReachable = false;
        _machine.Network.Refuse();
        using var game = HeadlessGame.Start(_machine);
        game.Advance(1);

        _machine.IsNetworkReachable = true;
        _machine.Network.ClearScripts();
        game.Advance(2);
        // The configuration has been fetched by now but is not yet active, so the version still
        // reads 0.
        Assert.Equal(0, Prefs.CustomRemoteConfigVersion);

        // Refusing again before the kill proves that version 1 comes from what was stored at home
        // and not from a new fetch.
        _machine.Network.Refuse();
        game.Restart(kill: true);
        Assert.Equal(1, Prefs.CustomRemoteConfigVersion);
    }

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void The_bar_waits_for_a_silent_server_and_the_game_goes_on_after_twelve_seconds(string language)
    {
        _machine.Network.StaySilent("remoteconfig");
        _machine.Prepare = _ => Prefs.Language = language;
        using var game = HeadlessGame.Launch(_machine);

        game.Advance(2);
        Assert.InRange(Progress(game), 0.75f, 0.8f);
        game.SavePicture($"splash-{language}");
        // Together with the two seconds above this makes 11.5, just short of the limit, and the
        // bar must still stand at 0.9. Home then has one more second to appear, so the wait ends
        // by 12.5.
        game.Advance(9.5);
        Assert.Equal(0.9f, Progress(game));
        game.AdvanceUntil(() => CurrentMain(game) == "Home", mostSeconds: 1);

        // Single also fails if the event was sent twice.
        AnalyticsEvent failure = game.Events.Single(sent => sent.Name == "remote_config_sync_failed");
        Assert.Equal("cancelled", failure.Properties["failure_reason"]);
    }

    [Fact]
    public void The_splash_after_a_change_of_language_counts_each_step_once()
    {
        using var game = HeadlessGame.Start(_machine);
        // The server goes silent only after the first start has reached home, so it is the second
        // splash that has to wait.
        _machine.Network.StaySilent("remoteconfig");

        game.Await(LanguageHandler.SetLanguage("Turkish"));
        game.Get<IUiManager>().RestartUI();
        game.Advance(2);

        // This is the range a first launch shows after two seconds; steps counted again on top of
        // the earlier ones would move the bar out of it.
        Assert.InRange(Progress(game), 0.75f, 0.8f);
        game.AdvanceUntil(() => CurrentMain(game) == "Home");
        Assert.Equal("Turkish", LanguageHandler.CurrentLanguage);
        Assert.True(LevelsManager.Instance.AllLevelsLoaded);
    }

    [Fact]
    public void A_forced_update_never_lets_the_player_past_the_splash()
    {
        using HeadlessGame game = LaunchOutdated(force: "4.9.0");
        game.SavePicture("splash-forced-update");

        game.Tap("Message/Action");
        // Neither Escape nor fifteen seconds of waiting may remove the message, and the second tap
        // must open the link again.
        game.Press(Key.Escape);
        game.Advance(15);
        game.Tap("Message/Action");

        Assert.False(game.Shows("Message/Ignore"));
        Assert.Equal([UpdateLink, UpdateLink], _machine.Platform.OpenedUrls);
        Assert.Equal("SplashScreen", CurrentMain(game));
    }

    [Fact]
    public void A_forced_update_that_was_taken_back_lets_the_player_in_at_the_next_start_however_slow_the_server()
    {
        LaunchOutdated(force: "4.9.0").Dispose();
        TakeUpdateBack();
        // The answer takes 15 seconds. The locked game waits 20, long enough to receive and store
        // it, while the last launch must be home within 14, before its own answer could arrive.
        // Only the stored configuration can let the player in.
        _machine.Network.Delay("remoteconfig", 15);
        using (var locked = HeadlessGame.Launch(_machine))
        {
            locked.WaitFor("Message");
            locked.Advance(20);
        }

        using var game = HeadlessGame.Launch(_machine);
        game.AdvanceUntil(() => CurrentMain(game) == "Home", mostSeconds: 14);
    }

    [Fact]
    public void A_server_that_recovers_beside_an_advised_update_is_asked_again_from_home()
    {
        LaunchOutdated(force: "0.0.0").Dispose();
        TakeUpdateBack();
        // The refusal makes this launch fail to fetch while the stored advice still shows its
        // message. The server recovers before the player answers, so a pending configuration can
        // only come from asking again.
        _machine.Network.Refuse("remoteconfig");
        using var game = HeadlessGame.Launch(_machine);
        game.WaitFor("Message");
        game.Advance(1);
        _machine.Network.ClearScripts();

        game.Tap("Message/Ignore");
        game.Advance(2);
        Assert.True(Prefs.HasPendingRemoteConfig());
    }

    [Theory]
    [InlineData("Accept", 1, 50)]
    [InlineData("Ignore", 0, 0)]
    public void Both_answers_to_an_advised_update_lead_home(string button, int openedLinks, int reward)
    {
        using HeadlessGame game = LaunchOutdated(force: "0.0.0");

        game.Tap($"Message/{button}");
        game.AdvanceUntil(() => CurrentMain(game) == "Home", mostSeconds: 1);

        Assert.Equal((openedLinks, reward), (_machine.Platform.OpenedUrls.Count, Prefs.GameUpdateReward));
    }

    [Fact]
    public void The_reward_for_an_update_waits_until_a_higher_version_runs()
    {
        using HeadlessGame game = LaunchOutdated(force: "0.0.0");
        game.Tap("Message/Accept");
        game.Advance(2);
        // The player accepted but still runs 4.8.0, so home must show no reward message yet.
        Assert.Equal(("Home", false), (CurrentMain(game), game.Shows("Message")));

        // Replacing Adjust raises the version to 4.9.0 for the restart, which is what releases the
        // reward.
        _machine.Adjust = options => options with { Version = "4.9.0" };
        game.Restart();
        game.Advance(1);
        game.Tap("Message/Action");
        Assert.Equal(340, CurrencyController.GetBalance());
    }

    [Fact]
    public void An_unusable_configuration_asks_to_try_again_until_the_server_helps_out()
    {
        // With empty defaults and a silent server no usable configuration is left, so the splash
        // has to offer a retry, here after about six seconds.
        UseContentWith(DefaultData.DocumentPath, "{}");
        _machine.Network.StaySilent("remoteconfig");
        using var game = HeadlessGame.Launch(_machine);

        game.WaitFor(RetryButton);
        Assert.InRange(game.App.Time.RealNow, 6, 6.3);
        game.Advance(1);
        game.SavePicture("splash-retry");

        _machine.Network.ClearScripts();
        // The position is kept because the first tap may remove the button. The second tap hits
        // the same spot, as in a double tap, and must not cause a fourth fetch.
        Vector2 button = game.Find(RetryButton).WorldCentre;
        game.TapAt(button);
        game.TapAt(button);
        game.AdvanceUntil(() => CurrentMain(game) == "Home");

        // The one that went unanswered, the one that brought a configuration, and that of every start.
        Assert.Equal(3, FetchCount);
        Assert.True(game.Get<IInternetConnectivityService>().FirstChecked);
    }

    [Fact]
    public void Without_levels_the_game_asks_to_try_again()
    {
        UseContentWith("levels", null);
        _machine.Network.Refuse();
        _machine.Prepare = _ => Prefs.Language = "Turkish";
        using var game = HeadlessGame.Launch(_machine);

        game.WaitFor("Tekrar dene", mostSeconds: 2);
    }

    [Theory]
    [InlineData(8192)]
    [InlineData(400)] // hidden views are destroyed, the splash among them
    public void A_first_view_that_fails_to_load_asks_to_try_again(int megabytes)
    {
        // Both memory sizes must recover, since the retry has to work whether the splash was kept
        // or destroyed.
        _machine.Adjust = options => options with { Device = new DeviceFacts { MemoryMegabytes = megabytes } };
        using HeadlessGame game = LaunchFailing("Home");
        game.WaitFor(RetryButton);
        game.Advance(1);

        // Removing the hook lets the view load, so the retry can succeed.
        game.App.Assets.BeforeLoad = null;
        game.Tap(RetryButton);

        game.AdvanceUntil(() => CurrentMain(game) == "Home");
    }

    [Theory]
    [InlineData("SplashScreen")]
    [InlineData("Home", "Message")]
    public void A_game_that_cannot_even_say_what_is_wrong_exits_with_an_error(params string[] brokenViews)
    {
        using HeadlessGame game = LaunchFailing(brokenViews);

        game.AdvanceUntil(() => game.App.ExitCode is not null, mostSeconds: 5);

        Assert.Equal(1, game.App.ExitCode);
        Assert.NotEmpty(game.Errors);
    }

    [Fact]
    public void A_newcomer_who_has_chosen_a_language_goes_straight_to_the_first_level()
    {
        _machine.Prepare = _ => Prefs.FirstAskLanguage = true;

        using var game = HeadlessGame.Start(_machine);

        Assert.Equal("Main", CurrentMain(game));
    }

    [Fact]
    public void A_level_that_the_device_does_not_have_yet_waits_without_costing_progress()
    {
        // A number beyond the levels on the device. The saved progress must keep it and mark it as
        // pending, while play falls back to the last level present.
        const int Far = 50_000;
        _machine.Prepare = _ =>
        {
            Prefs.Language = Prefs.CurrentLanguage = "English";
            Prefs.UnlockedLevel = Prefs.LastPlayedLevel = Far;
        };

        using var game = HeadlessGame.Start(_machine);

        Assert.Equal((Far, Far, Far), (Prefs.PendingMainLevel, Prefs.LastPlayedLevel, Prefs.UnlockedLevel));
        Assert.Equal(LevelsManager.Instance.GetLastLevelNumber(), GameState.CurrentLevel);
    }

    [Theory]
    [InlineData("4.8.9", true)]
    [InlineData("4.9.0", false)]
    public void The_data_of_an_old_version_is_migrated_even_when_the_first_launch_is_cut_short(string previousVersion, bool isMigrated)
    {
        const string OldMark = "UnLockAnimation_7_Persian";
        _machine.Prepare = app =>
        {
            Prefs.LastSavedVersion = previousVersion;
            // Two languages hold different progress, and the migrated maximum must be the higher
            // one, 14 and not 4.
            app.Store.Encrypted.SetInt("unlocked_level_English", 14);
            app.Store.Encrypted.SetInt("unlocked_level_Persian", 4);
            // The mark lies in both stores. Migration must clear the plain copy and leave the
            // encrypted one, which has to survive in either case.
            app.Store.Plain.SetBool(OldMark, true);
            app.Store.Encrypted.SetBool(OldMark, true);
        };
        using var game = HeadlessGame.Launch(_machine);
        // Stops as soon as the new version number is saved, so the kill hits the earliest moment
        // at which a later launch would take the migration as done.
        game.AdvanceUntil(() => Prefs.LastSavedVersion == "5.0.0");

        game.Restart(kill: true);

        int season = LevelsManager.Instance.GetSeasonOfThisLevel(14);
        Assert.Equal(isMigrated, Prefs.MaxUnlockedLevel == 14 && Prefs.IsPlayedGame() && Prefs.GetSeenTutorial("Hint"));
        Assert.False(Prefs.GetSeenTutorial("Shop"));
        Assert.Equal(isMigrated, game.App.Store.Encrypted.GetBool($"UnLockAnimation_0_{season}_English"));
        // The season of level 14 counts as already unlocked, but the one after it must still get
        // its animation.
        Assert.False(game.App.Store.Encrypted.GetBool($"UnLockAnimation_0_{season + 1}_English"));
        Assert.Equal((!isMigrated, true), (game.App.Store.Plain.HasKey(OldMark), game.App.Store.Encrypted.GetBool(OldMark)));
    }

    /// <summary>
    /// Services is null early in a launch; the empty name lets AdvanceUntil poll from the first
    /// frame.
    /// </summary>
    private static string CurrentMain(HeadlessGame game) => game.App.Services is null ? "" : game.Get<IUiManager>().CurrentMain;

    private static float Progress(HeadlessGame game) => game.Find("SplashScreen/Progress").Get<ProgressBar>().Value;

    /// <summary>
    /// Version 4.8.0 lies below the soft minimum of 4.9.0, so an update is at least advised; a
    /// force of 4.9.0 makes it compulsory, while 0.0.0 leaves it optional. The caller must dispose
    /// the game, and the version and document stay on the machine for later launches.
    /// </summary>
    private HeadlessGame LaunchOutdated(string force)
    {
        _machine.Adjust = options => options with { Version = "4.8.0" };
        _machine.Services.Endpoint<ConfigurationEndpoint>().Document = new JsonObject
        {
            ["UpdateConfig"] = new JsonObject
            {
                ["ForceMinVersion"] = force,
                ["SoftMinVersion"] = "4.9.0",
                ["Link"] = UpdateLink,
                ["Reward"] = 50,
            },
        }.ToJsonString();
        var game = HeadlessGame.Launch(_machine);
        game.WaitFor("Message");
        game.Advance(1);
        return game;
    }

    /// <summary>The server's next answer asks for none.</summary>
    private void TakeUpdateBack()
    {
        JsonObject document = JsonNode.Parse(DefaultData.GetDefaultData())!.AsObject();
        document["version"] = 2;
        _machine.Services.Endpoint<ConfigurationEndpoint>().Document = document.ToJsonString();
    }

    private HeadlessGame LaunchFailing(params string[] views)
    {
        // Set in Prepare so that the hook is there before the first view loads. Views are matched
        // by the last segment of their key.
        _machine.Prepare = app => app.Assets.BeforeLoad = key =>
            views.Contains(Path.GetFileName(key)) ? Task.FromException(new IOException($"{key} is unreadable.")) : Task.CompletedTask;
        var game = HeadlessGame.Launch(_machine);
        // These launches are meant to log errors, which the game must be told to expect.
        game.ExpectsFailures = true;
        return game;
    }

    /// <summary>Runs the game on a copy of its content in which one file is replaced, or one folder is missing.</summary>
    private void UseContentWith(string path, string? text)
    {
        string content = Path.Combine(_machine.DataFolder, "content");
        foreach (string file in Directory.EnumerateFiles(AppOptions.ShippedContent, "*", SearchOption.AllDirectories))
        {
            string name = Path.GetRelativePath(AppOptions.ShippedContent, file);
            string copy = Path.Combine(content, name);
            // A prefix test serves both uses: a full path leaves out one file, a folder name
            // everything beneath it.
            if (name.StartsWith(path, StringComparison.Ordinal))
                continue;
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }

        // Writing creates no folder, so the replaced file's folder must exist through another
        // copied file. Null leaves the gap open.
        if (text is not null)
            File.WriteAllText(Path.Combine(content, path), text);
        // This overwrites an earlier Adjust, so a test that needs other options too must combine
        // them in one function.
        _machine.Adjust = options => options with { ContentFolder = content };
    }
}
