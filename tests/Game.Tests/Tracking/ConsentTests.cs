/*
 * Follows the consent question from the region that makes it due, through the form on the home
 * screen, to the release or the disposal of the waiting events. Tests play on a machine that
 * records SDK calls and network requests, then check that nothing left before a yes. These records
 * and the stored answer belong to the machine and outlast restarts, so counts add up over the runs
 * of a test. BrokenService takes the place of the consent service where a failure is to be tested.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Privacy;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class ConsentTests : IDisposable
{
    private const string Form = "PrivacyConsent/Card";

    private readonly TestMachine _machine = new TestMachine().RecordSdkCalls();

    public ConsentTests()
    {
        // The default of this class is a player in Germany with the backend on, so the form is due
        // unless a test changes the region or the region setting.
        _machine.Settings.With("Backend.Enabled", "true");
        LiveIn("DE");
    }

    /// <summary>
    /// Calls that carry an event, as opposed to activations and switches. Evaluated at each use,
    /// over all runs so far.
    /// </summary>
    private IEnumerable<SdkCall> SentEvents => _machine.CallsTo().Where(call => call.Event is not null);

    private int BackendRequests =>
        _machine.Network.Requests.Count(address => address.Host.StartsWith("backend.", StringComparison.Ordinal));

    private bool BackendWasAsked => BackendRequests > 0;

    public void Dispose() => _machine.Dispose();

    [Fact]
    public void Nothing_is_collected_before_the_answer_and_a_yes_releases_what_waited()
    {
        using var game = HeadlessGame.Launch(_machine);
        game.WaitFor("SelectLanguage/Card");
        int decisions = 0;
        game.Get<ConsentManager>().OnAuthorizationDecided += () => decisions++;
        game.Advance(2);
        game.Tap("SelectLanguage/English");
        game.WaitFor("Main");
        game.FinishLevel();
        game.Advance(3);
        game.Tap("Win/Next");
        game.WaitFor(Form);
        // Going to the background and back is a moment at which services may flush, so it belongs
        // to what must stay silent.
        game.Minimise();
        game.Restore();
        game.Advance(5);

        Assert.Empty(SentEvents);
        Assert.False(BackendWasAsked);
        Assert.Equal(0, decisions);
        // Distinct folds repeated calls together. A single "true" sent to any service before the
        // answer would appear as a further entry.
        Assert.Equal(
            ["SetEnabledEventSubmission false", "SetDataSendingEnabled false", "SetAnalyticsCollectionEnabled false"],
            _machine.CallsTo().Where(call => call["enabled"] is not null).Select(call => call.ToString()).Distinct());
        // The first call to AppMetrica already has sending switched off, so there is no gap
        // between its activation and a later switch.
        Assert.Equal("false", _machine.CallsTo("AppMetrica")[0]["dataSending"]);

        // The place of the No button is read while the form is up. The tap on it right after Yes
        // must not change the answer or cause a second decision.
        Vector2 refuse = game.Find("PrivacyConsent/No").WorldCentre;
        game.Tap("PrivacyConsent/Yes");
        game.TapAt(refuse);
        game.Advance(3);

        Assert.Single(SentEvents, call => call is { Service: "AppMetrica", Event: "session_started" });
        Assert.Equal((1, true, true), (decisions, ConsentPreferences.LastConsentGranted, BackendWasAsked));
        Assert.False(game.Shows(Form));
    }

    [Fact]
    public void A_refusal_holds_through_a_kill_and_through_a_failing_consent_check()
    {
        using var game = HeadlessGame.Start(_machine);
        game.WaitFor(Form);
        game.Advance(1);
        game.Tap("PrivacyConsent/No");
        game.Frame();
        // A refusal empties the queues. Events that were merely held back could still leave after
        // a later change of consent.
        Assert.All(Analytics.Dispatcher!.Providers, provider => Assert.Equal(0, Analytics.Dispatcher.GetQueuedEventCount(provider.Name)));
        // The default of -1 tells a stored refusal, 0, from no stored answer at all.
        Assert.Equal(0, game.App.Store.Plain.GetInt("velmora.analytics.last_consent_granted", -1));

        // A kill skips the orderly quit, so the refusal must have been saved when it was given.
        game.Restart(kill: true);
        game.Advance(3);
        Assert.False(game.Shows(Form));
        game.Get<IUiManager>().ShowMain(ViewNames.Main).Forget();
        game.FinishLevel();
        game.Advance(61);

        // A failing check counts as granted for a player who was never asked. Here the stored
        // refusal must win over that default.
        UseService(failsIn: nameof(IConsentService.RegulationApplies));
        game.Restart();
        game.Advance(3);
        ConsentManager consent = game.Get<ConsentManager>();
        Assert.Equal((true, false), (consent.IsAuthorizationDecided(), consent.IsGDPRConsentGranted()));
        game.Quit();
        Assert.Empty(SentEvents);
        Assert.False(BackendWasAsked);
        // Neither may user ids go out, which are set by calls of their own and would not show
        // among the events.
        Assert.DoesNotContain(_machine.CallsTo(), call => call.Call is "SetUserId" or "SetCustomId" or "SetUserProfileId");
        Assert.DoesNotContain(_machine.Network.Requests, address => address.AbsolutePath.EndsWith("/words/", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("Yes", true)]
    [InlineData("No", false)]
    public void An_answer_holds_in_every_region(string answer, bool isGranted)
    {
        using var game = HeadlessGame.Start(_machine);
        game.WaitFor(Form);
        game.Advance(1);
        game.Tap($"PrivacyConsent/{answer}");
        game.Frame();

        // The answer was given in Germany. It must hold where no question is due and again after
        // the return, without a second form.
        foreach (string region in (string[])["US", "DE"])
        {
            LiveIn(region);
            game.Restart();
            game.Advance(3);
            Assert.Equal((false, isGranted), (game.Shows(Form), game.Get<ConsentManager>().IsGDPRConsentGranted()));
            Assert.Equal((isGranted, isGranted), (SentEvents.Any(), BackendWasAsked));
        }
    }

    [Fact]
    public void Events_wait_for_the_answer_also_after_a_run_in_which_nobody_had_to_be_asked()
    {
        LiveIn("US");
        using var game = HeadlessGame.Start(_machine);
        game.Advance(3);
        game.Quit();
        (int, int) sentAbroad = Sent();

        LiveIn("DE");
        game.Restart();
        game.WaitFor(Form);
        game.Advance(60);
        // The first run may have sent events freely, so the test compares totals with that run's
        // totals and not with zero.
        Assert.Equal(sentAbroad, Sent());

        game.Tap("PrivacyConsent/Yes");
        game.Advance(3);
        // One session start comes from the run abroad, the other from the second run, where it
        // waited for the yes.
        Assert.Equal(2, SentEvents.Count(call => call is { Service: "AppMetrica", Event: "session_started" }));

        (int Events, int Requests) Sent() => (SentEvents.Count(), BackendRequests);
    }

    [Fact]
    public void The_form_waits_for_a_quiet_home_screen_and_only_an_answer_ends_it()
    {
        using var game = HeadlessGame.Start(_machine);
        IUiManager ui = game.Get<IUiManager>();
        game.Await(ui.ShowPanel(ViewNames.Settings, ShowOrder.QUEUE));
        game.Advance(3);
        Assert.False(game.Shows(Form));

        ui.HideAllViews();
        // The form needs about a second of quiet after the last view closes: it is absent after
        // 0.9 seconds and present within another 0.5.
        game.Advance(0.9);
        Assert.False(game.Shows(Form));
        game.WaitFor(Form, mostSeconds: 0.5);

        // A click that was meant for the home screen.
        game.Frame(10);
        game.TapAt(game.Find("PrivacyConsent/Yes").WorldCentre);
        game.Advance(1);
        // Neither the early tap nor Escape may count as an answer, so both buttons must still be
        // there afterwards.
        game.Press(Key.Escape);
        game.Advance(0.5);
        Assert.True(game.CanTap("PrivacyConsent/Yes") && game.CanTap("PrivacyConsent/No"));
        Assert.False(game.Shows("PrivacyConsent/Close"));

        // Leaving the home screen takes the form away without an answer, and coming back brings it
        // up again. The same holds for a restart of the UI and of the game.
        game.Await(ui.ShowMain(ViewNames.Main));
        game.Advance(3);
        Assert.False(game.Shows(Form));
        game.Await(ui.ShowMain(ViewNames.Home));
        game.WaitFor(Form);

        ui.RestartUI();
        game.Frame();
        game.WaitFor(Form);

        game.Restart();
        game.WaitFor(Form);
        // Null means that no answer was stored, which differs from a refusal.
        Assert.Null(ConsentPreferences.LastConsentGranted);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(0.1)]
    public void A_player_who_never_rests_on_the_home_screen_is_asked_at_the_second_visit(double secondsAtEnding)
    {
        using var game = HeadlessGame.Start(_machine);
        // Play is tapped as soon as it can be, before the quiet second that the form waits for on
        // a first visit is over.
        game.AdvanceUntil(() => game.CanTap("Home/Play"));
        game.Tap("Home/Play");
        game.FinishLevel(secondsAtEnding);

        // The level's coins are in the air, or about to start, and would cross the form.
        game.TapWhenReady("Win/Next");
        // Ends at whichever comes first. The next line then demands that it was the form, and that
        // no coin flies across it.
        game.AdvanceUntil(() => game.CanTap("Home/Play") || game.Shows(Form));
        Assert.Equal((true, false), (game.Shows(Form), game.Shows("Flying Coin")));
        game.Advance(0.8);
        Assert.False(game.Shows("Flying Coin"));
        // The shown balance must match the stored one even though the flight of the coins was cut
        // short.
        Assert.Equal(Prefs.Coins, CurrencyController.GetDisplayBalance());
        game.Tap("PrivacyConsent/Yes");
        game.TapWhenReady("Home/Play");
        game.WaitFor("Main");
    }

    /// <summary>
    /// A valid region setting overrides the device's region in either direction and in any letter
    /// case; "no" is the code of Norway here. "Iran" is not a code, so the device's DE decides. An
    /// unknown region asks nothing.
    /// </summary>
    [Theory]
    [InlineData("GB", "", true)]
    [InlineData("CH", "", true)]
    [InlineData("TR", "", false)]
    [InlineData(DeviceFacts.Unknown, "", false)]
    [InlineData("IR", "no", true)]
    [InlineData("IR", "EU", true)]
    [InlineData("IR", "uk", true)]
    [InlineData("DE", "IR", false)]
    [InlineData("DE", "Iran", true)]
    public void The_question_is_due_only_where_the_law_wants_it(string region, string setting, bool isDue)
    {
        LiveIn(region);
        _machine.Settings.With(LocalConsentService.RegionSetting, setting);
        using var game = HeadlessGame.StartEmpty(_machine);

        Assert.Equal(isDue, new LocalConsentService(game.Get<HomeQuestions>).IsFormRequired);
    }

    [Theory]
    [InlineData(nameof(IConsentService.EnableDebugLogging), "debug setup failed: broken. Continuing without debug mode.")]
    [InlineData(nameof(IConsentService.Initialize), "initialization failed: broken. Proceeding without Google consent.")]
    [InlineData(nameof(IConsentService.ShowForm), "form handling failed: broken. Proceeding without consent form.")]
    [InlineData(nameof(IConsentService.RegulationApplies), "consent check failed: broken. Defaulting to granted.")]
    public void No_failure_of_the_consent_service_keeps_the_decision_from_coming(string failsIn, string warning)
    {
        using var game = HeadlessGame.StartEmpty(_machine);
        SceneObject holder = game.App.Stage.Window.AddChild("Consent");
        var tracking = holder.Add<TrackingAuthorizationService>();
        // DebugMode is on so that the debug setup runs as well. Otherwise the row in which it
        // fails would have nothing to test.
        var consent = holder.Add(new ConsentManager(new BrokenService(failsIn), tracking) { AskOnStart = true, DebugMode = true });
        List<(bool OnMainThread, bool IsGranted)> decisions = [];
        consent.OnAuthorizationDecided += () => decisions.Add((game.App.IsMainThread, consent.IsGDPRConsentGranted()));

        consent.HandleATTAuthorization();
        game.Frame(5);

        // Exactly one decision comes, on the main thread, although the service calls back from
        // another one.
        Assert.Equal([(true, true)], decisions);
        Assert.Single(game.App.Console.Lines, line => line.Text.EndsWith($"Google UMP {warning}", StringComparison.Ordinal));
    }

    /// <summary>
    /// Replaces the whole adjustment and all device facts, so the last call wins. A running game
    /// has to be restarted to live in the new region.
    /// </summary>
    private void LiveIn(string region) => _machine.Adjust = options => options with { Device = new DeviceFacts { Region = region } };

    /// <summary>
    /// Prepare runs while a game starts, so the broken service is in place from the next start on.
    /// </summary>
    private void UseService(string failsIn) => _machine.Prepare = _ => App.Shared<TrackingSdks>().Consent = new BrokenService(failsIn);

    /// <summary>Fails in one call. Otherwise it hears a yes, and says so from another thread.</summary>
    private sealed class BrokenService(string failsIn) : IConsentService
    {
        public bool IsFormRequired => true;

        public bool RegulationApplies => Survives();

        public bool CanShowAds => true;

        public void EnableDebugLogging() => Survives();

        public void SetDebugMode(string testDeviceId, bool isOn) => Survives();

        public void SetChildDirected(bool isChildDirected) => Survives();

        /// <summary>
        /// Survives is evaluated before the thread starts, so a failure is thrown at the caller and
        /// the callback never comes. Otherwise the call returns after the callback has finished.
        /// </summary>
        public void Initialize(Action onInitialized) => OtherThread.Run(Survives() ? onInitialized : null);

        public void ShowForm(Action onAnswered) => OtherThread.Run(Survives() ? onAnswered : null);

        /// <summary>
        /// The compiler fills in the name of the calling member, for properties too, which is why
        /// tests choose the failing call with nameof.
        /// </summary>
        private bool Survives([System.Runtime.CompilerServices.CallerMemberName] string call = "") =>
            call == failsIn ? throw new InvalidOperationException("broken") : true;
    }
}
