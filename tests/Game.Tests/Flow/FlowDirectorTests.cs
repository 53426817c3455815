/*
 * Checks which prompt GameFlowDirector shows at each gate of the game and what it remembers
 * afterwards. A test hands its flows to Direct, which registers them and creates a director, and
 * then calls Pass to set a gate, let half a second go by and read the phase of the open prompt.
 * Flow gives each prompt its id as phase, so the answer names the flow that won. Calling Direct
 * again acts as a new run: stored state stays, the director's own memory does not. The small
 * components at the end record what the director passes to a view.
 */
using Microsoft.Extensions.DependencyInjection;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;
using static Quorvanta.Shell.GateState;

namespace Quorvanta.Game.Tests.Flow;

public sealed class FlowDirectorTests : IDisposable
{
    /// <summary>
    /// Without ads no reward video is available, which the flow "needs a video" relies on to stay
    /// hidden.
    /// </summary>
    private readonly TestMachine _machine = new TestMachine().WithoutAds();
    private readonly HeadlessGame _game;
    private readonly UiManager _ui;
    /// <summary>
    /// Set by Direct or taken from the game's services; a test must do one of these before it calls
    /// Pass.
    /// </summary>
    private GameFlowDirector _director = null!;

    public FlowDirectorTests()
    {
        _game = HeadlessGame.Start(_machine);
        _ui = _game.Get<UiManager>();
        // The panel carries a Prompt component, from which Pass reads the phase. Garden is the
        // main view on which the panels open.
        _ui.AddViews(ViewObject.Main<Prompt>("Garden"), ViewObject.Panel<Prompt>("Prompt"));
        _game.Await(_ui.ShowMain("Garden"));
    }

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void Each_visit_shows_one_prompt_by_rank_and_priority_until_the_limits_of_the_run_are_reached()
    {
        // The showings are recorded under a clock that is a year ahead, which matters when it is
        // put right below.
        _machine.Clock.Ahead = TimeSpan.FromDays(365);
        // A new player is at level 1, so a minimum of 2 and a maximum of 0 both exclude him. The
        // iOS flow and the one that needs a video are ruled out as well, whatever their rank.
        Direct(
            Optional("second offer", FlowRank.Sell), Optional("offer", FlowRank.Sell) with { PriorityOrder = 9 },
            Flow("for later levels") with { MinLevelToShow = 2 }, Flow("for earlier levels") with { MaxLevelToShow = 0 },
            Flow("elsewhere") with { TargetOS = OsType.iOS },
            Flow("needs a video") with { Precondition = ConfigPrecondition.CheckUnRemoveAds | ConfigPrecondition.CheckRewardVideo },
            Flow("tutorial") with { Precondition = ConfigPrecondition.CheckUnRemoveAds | ConfigPrecondition.Check48HourWithOutPurchase },
            Optional("rate", FlowRank.Ask) with { WhenCompletedLevel = true },
            Optional("survey", FlowRank.Ask) with { WhenCompletedLevel = true },
            Flow("required offer") with { Rank = FlowRank.Sell, PriorityOrder = -1, WhenCompletedLevel = true });

        // The required tutorial comes first, then the offer with priority 9. "second offer" has
        // the same rank but is held back, since the optional share of that rank is used up.
        Assert.Equal(["tutorial", "offer", ""], [Pass(HomeStart), Pass(HomeStart), Pass(HomeStart)]);
        // "required offer" ranks as Sell too, yet it still appears, because the limit applies to
        // optional prompts. "survey" has to wait after "rate".
        Assert.Equal(["rate", "required offer", ""], [AfterLevel(), AfterLevel(), AfterLevel()]);

        // A window that stays open overnight has its share again, and a clock that is put right does not take it away.
        _machine.Clock.Ahead = TimeSpan.Zero;
        Assert.Equal("", AfterLevel());
        // The records now lie a year in the future. A day's advance must still count as a new day
        // and free the share for "survey".
        _machine.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal("survey", AfterLevel());

        // Prompts marked WhenCompletedLevel need a finished level before the home screen. Joining
        // both answers also catches a prompt that comes up too early, at GameEnd.
        string AfterLevel() => Pass(GameEnd) + Pass(HomeStart);
    }

    /// <summary>
    /// The number is the first day on which the prompt returns. For a week, seven days later is
    /// still too soon and the eighth shows it; for a day, the first check falls on the same day.
    /// </summary>
    [Theory]
    [InlineData(FlowShowRule.OncePerDay, 1)]
    [InlineData(FlowShowRule.OncePerWeek, 8)]
    [InlineData(FlowShowRule.OncePerMonth, 31)]
    public void A_recurring_prompt_comes_back_on_its_day_and_no_sooner(FlowShowRule rule, int days)
    {
        Direct(Flow("wheel") with { ShowRule = rule });
        Assert.Equal("wheel", Pass(HomeStart));
        _game.Machine.Clock.Advance(TimeSpan.FromDays(days - 1));
        Assert.Equal("", Pass(HomeStart));
        _game.Machine.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal("wheel", Pass(HomeStart));
    }

    [Theory]
    [InlineData(FlowShowRule.Once, false, "")]
    [InlineData(FlowShowRule.OncePerRunApp, true, "question")]
    [InlineData(FlowShowRule.ShowToClaimed, true, "")]
    [InlineData(FlowShowRule.ShowToClaimed, false, "question")]
    public void The_next_run_remembers_by_the_rule(FlowShowRule rule, bool wasClosed, string nextRun)
    {
        FlowItemConfig flow = Flow("question") with { ShowRule = rule };
        Direct(flow);
        Assert.Equal("question", Pass(HomeStart, close: wasClosed));
        // Within one run a closed prompt stays away under each of the rules tested here.
        if (wasClosed)
            Assert.Equal("", Pass(HomeStart));

        // Wiped rather than closed: closing is what counts as an answer.
        Direct(flow);
        // Pass reads the phase from the view, so one left over from the earlier run would look
        // like a new showing. Hiding the panel instead would count as the player's answer and
        // change what is tested.
        _game.Await(_ui.GetView("Prompt"))!.Object.Get<Prompt>().ChangePhase("");
        Assert.Equal(nextRun, Pass(HomeStart));
    }

    [Fact]
    public void In_game_prompts_wait_for_the_opening_one_and_lift_what_they_point_at()
    {
        Direct(Flow("shuffle", GameStart), Flow("shop", InGame));
        // Left open on purpose: while the opening prompt stands, a reported in-game flow is turned
        // down but not used up, as "shop" succeeds later.
        Assert.Equal("shuffle", Pass(GameStart, close: false));
        Assert.False(_director.ReportFlow("shop"));

        _ui.HideCurrentPanel();
        _game.Frame();
        Assert.False(_director.ReportFlow("unheard of"));
        // Plays the part of the control that the prompt points at; it need not be in any view,
        // since it merely records the layer it is given.
        var button = new Prompt();
        _game.Await(_director.ReportFlow("shop", button));

        Prompt prompt = _ui.CurrentPanelView!.Object.Get<Prompt>();
        Assert.Equal(("shop", new Sorting(SortingLayers.Panel, 3)), (prompt.Phase, prompt.Lifted));
        // The button gets the same layer and order as the prompt, so it is drawn above the panel's
        // ordinary content.
        Assert.Equal(prompt.Lifted, button.Lifted);
        // The flow has had its showing, so a second report is refused.
        Assert.False(_director.ReportFlow("shop"));
    }

    /// <summary>
    /// Three ways to fail: no such view, a view without IFlowPhase, and a view that throws when
    /// given its phase. Each has to leave its own text in the log.
    /// </summary>
    [Theory]
    [InlineData("Nowhere", "shuffle", "view could not be loaded")]
    [InlineData("Message", "shuffle", "view does not implement IFlowPhase")]
    [InlineData("Prompt", Prompt.BrokenPhase, Prompt.BrokenPhase)]
    public void A_prompt_that_fails_is_not_seen_and_does_not_hold_up_the_level(string view, string phase, string error)
    {
        _game.ExpectsFailures = true;
        Direct(Flow("shuffle", GameStart) with { ViewName = view, Phase = phase });

        Assert.Equal("", Pass(GameStart));
        // The gate has moved on from GameStart, so the level begins although its opening prompt
        // failed.
        Assert.Equal(InGame, _director.Gate);
        Assert.Contains(_game.Errors, line => line.Contains(error));
        // No date is stored under the flow's id, so the failure does not count as a showing.
        Assert.False(PlayerPrefsUtility.TryGetDate("shuffle", out _));
    }

    [Fact]
    public void A_prompt_whose_screen_is_left_before_it_appears_waits_for_the_next_time()
    {
        Direct(Flow("shuffle", GameStart));
        _director.SetGate(GameStart);
        // The screen changes directly after the gate is set, before the prompt has come up. It
        // must not appear on the new screen, nor lose its turn.
        _game.ShowEmptyScreen();
        _game.Advance(0.5);
        Assert.False(_ui.IsPanelShowing);

        Assert.Equal("shuffle", Pass(GameStart));
    }

    /// <summary>
    /// Settings opens either at once or after 20 frames. In the second case the prompt could slip
    /// in during the loading, so the request alone has to hold it back.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    public void A_prompt_gives_way_to_a_panel_that_the_player_opens_first_and_keeps_its_turn(int framesToLoad)
    {
        Direct(Flow("wheel"));
        _game.App.Assets.BeforeLoad = key => key == "Views/Settings" ? Wait.Frames(framesToLoad) : Task.CompletedTask;
        _director.SetGate(HomeStart);
        _game.Await(_ui.ShowPanel(ViewNames.Settings, ShowOrder.OVERRIDE_CURRENT));
        _game.Advance(0.5);
        Assert.False(_ui.IsPanelOpen("Prompt"));

        _ui.HideAllViews();
        // The wheel was not seen during the first visit, so it is still due.
        Assert.Equal("wheel", Pass(HomeStart));
    }

    [Fact]
    public void What_arrives_before_the_flows_are_loaded_is_kept()
    {
        // Holds the flows back for three frames, so the calls after Direct reach a director that
        // has no flows yet.
        _game.App.Assets.BeforeLoad = key => key == FlowAssets.FlowsAddress ? Wait.Frames(3) : Task.CompletedTask;
        Direct(
            Flow("hint") with { MinLevelToShow = 1 }, Flow("special_reward_tutorial") with { MinLevelToShow = 1 },
            Flow("offers") with { Rank = FlowRank.Sell, ExternalFlowType = ExternalFlowType.Bundle },
            Flow("gifts") with { Rank = FlowRank.Give, ExternalFlowType = ExternalFlowType.Gift });
        _director.SyncData();
        _director.SetLiveOpsFlow(new LiveOpsModel("sale", "Prompt", LiveOpsType.Basic));
        // The same offer is handed over twice, as repeated news of one event would do.
        _director.SetLiveOpsFlow(new LiveOpsModel("sale", "Prompt", LiveOpsType.Basic));
        Assert.Equal("", Pass(HomeStart));

        Assert.Equal("special_reward_tutorial", Pass(HomeStart));
        Pass(HomeStart, close: false);
        // Here an open panel is the evidence, not its phase. That is why this visit leaves the
        // panel open and hides it by hand afterwards.
        Assert.True(_ui.IsPanelShowing);
        _ui.HideAllViews();
        Assert.Equal("", Pass(HomeStart));
    }

    [Fact]
    public void Who_takes_over_progress_still_meets_what_comes_at_later_levels_and_the_request_to_sign_in()
    {
        Direct(
            Flow("passed") with { MinLevelToShow = 5 }, Flow("ahead") with { MinLevelToShow = 6 },
            Flow("reward_ad_hint_tutorial") with { MinLevelToShow = 1 }, Flow("settings_login") with { MinLevelToShow = 5 });
        // MaxUnlockedLevel 4 puts the player at level 5, so SyncData treats "passed" as seen.
        // Raising it to 5 afterwards opens level 6, where "ahead" is due.
        Prefs.MaxUnlockedLevel = 4;
        _director.SyncData();
        Prefs.MaxUnlockedLevel = 5;

        // "reward_ad_hint_tutorial" and "settings_login" also start at levels already reached, yet
        // SyncData leaves them to be shown.
        Assert.Equal(
            ["ahead", "reward_ad_hint_tutorial", "settings_login", ""],
            [Pass(HomeStart), Pass(HomeStart), Pass(HomeStart), Pass(HomeStart)]);
    }

    [Fact]
    public void Neither_a_recovery_that_cannot_be_shown_nor_an_unknown_gift_blocks_the_prompts()
    {
        Direct(Flow("tutorial"));
        _game.App.Assets.BeforeLoad = key => key == "Views/LoadLevel" ? throw new IOException("Unreadable.") : Task.CompletedTask;
        _director.SetLoadLevel(new LevelToRetrieveModel { ForceSync = true });
        _director.SetForcedGift("birthday_gift");

        // The first visit goes to the recovery that fails to load. The gift id matches no known
        // gift and takes no visit, so the tutorial follows on the second.
        Assert.Equal(["", "tutorial"], [Pass(HomeStart), Pass(HomeStart)]);
    }

    [Theory]
    [InlineData("LoadLevel", "load_level_dialog", "LoadLevel view", "LoadLevelPanel")]
    [InlineData("GiftPopup", "gift_popup", "GiftPopup", "GiftPopup")]
    [InlineData("BundlePopup", "bundle_popup", "BundlePopup", "LiveOpsBundlePopup")]
    public void A_popup_that_cannot_be_filled_is_logged_under_the_step_that_failed(string view, string step, string named, string component)
    {
        Direct(
            Flow("offers") with { Rank = FlowRank.Sell, ExternalFlowType = ExternalFlowType.Bundle },
            Flow("gifts") with { Rank = FlowRank.Give, ExternalFlowType = ExternalFlowType.Gift });
        // The loading callback captures this variable, so flipping it later lets the second offer
        // get past the step at which the first one failed.
        bool isReadable = false;
        _game.App.Assets.BeforeLoad = _ => isReadable ? Task.CompletedTask : throw new IOException("Unreadable.");
        Offer();
        isReadable = true;
        // The view now loads but holds a plain Screen, so the failure moves on to the missing
        // component.
        _game.App.Assets.RegisterTemplate($"Views/{view}", ViewObject.Panel<Screen>(view).Template);
        Offer();

        // Cuts off the prefix up to the last "] " and keeps lines that end in a full stop, which
        // leaves the director's two messages, in order.
        Assert.Equal(
            [$"{named} could not be loaded.", $"{view} view does not contain a {component} component."],
            _game.Errors.Select(line => line.Split("] ")[^1]).Where(line => line.EndsWith('.')));
        string[] codes = _game.Reported(AnalyticsEventNames.ErrorLogged, "error_code");
        Assert.Equal(2, codes.Count(code => code == $"custom_flow_controller_show_{step}"));

        // Hands the item over afresh each time, so the second visit does not depend on whether a
        // failed one is kept.
        void Offer()
        {
            if (view == "LoadLevel")
                _director.SetLoadLevel(new LevelToRetrieveModel { ForceSync = true });
            else if (view == "GiftPopup")
                _director.SetRemoteGift(new GiftModel { GiftId = "spring", Coin = 40 });
            else
                _director.SetLiveOpsFlow(new LiveOpsModel("sale", "", LiveOpsType.Bundle));
            Pass(HomeStart);
        }
    }

    /// <summary>
    /// The items are handed over as update gift, push, reminder, and come up in the opposite order,
    /// ahead of the tutorial. The order is therefore the director's own and not that of arrival.
    /// </summary>
    [Fact]
    public void Waiting_items_come_one_per_visit_in_their_order_and_pay_once()
    {
        Direct(Flow("tutorial"));
        List<string> answers = [];
        int before = CurrencyController.GetBalance();
        Prefs.GameUpdateReward = 70;
        _director.SetForcedGift(IFlowSetter.UpdateGiftId);
        _director.SetPushNotification(new(PushNotificationType.Prize, "From a push", PrizeValue: 50));
        _director.SetNotificationPrize(
            new("n1", "From a reminder", 20, () => answers.Add("claimed"), () => answers.Add("failed"), canDismiss: false));

        ClaimAtHome("From a reminder", canDismiss: false);
        Assert.Equal(["claimed"], answers);
        ClaimAtHome("From a push", canDismiss: true);
        // The reminder's 20 coins are missing from this sum: that prize is reported through its
        // callback, while the 50 of the push are paid here.
        Assert.Equal(before + 50, CurrencyController.GetBalance());

        // Closed unclaimed, the update reward is offered again.
        Pass(HomeStart);
        ClaimAtHome(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Message.AppUpdateSuccessfulTitle), canDismiss: true);
        // 50 from the push and 70 for the update make 120. The stored reward falls to 0, so it
        // cannot be claimed a second time.
        Assert.Equal((before + 120, 0), (CurrencyController.GetBalance(), Prefs.GameUpdateReward));
        Assert.Equal("tutorial", Pass(HomeStart));

        void ClaimAtHome(string text, bool canDismiss)
        {
            Pass(HomeStart, close: false);
            Assert.Contains(text, _game.ShownTexts);
            Assert.Equal(canDismiss, _game.Shows("Message/Close"));
            // Taken before the first tap, because the button may be gone by the second. Both taps
            // hit the same point, and the sums above show that they pay once.
            Vector2 claim = _game.Find(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Common.ClaimReward)).WorldCentre;
            _game.TapAt(claim);
            _game.TapAt(claim);
            // The panel has to be gone before the next visit, or the following item could not
            // open.
            _game.AdvanceUntil(() => !_ui.IsPanelShowing);
        }
    }

    [Fact]
    public void A_gift_and_a_bundle_are_filled_in_before_they_show_and_do_not_come_back_once_closed()
    {
        _game.App.Assets.RegisterTemplate("Views/GiftPopup", ViewObject.Panel<Offer>("GiftPopup").Template);
        _game.App.Assets.RegisterTemplate("Views/BundlePopup", ViewObject.Panel<Offer>("BundlePopup").Template);
        Direct(
            Flow("offers") with { Rank = FlowRank.Sell, ExternalFlowType = ExternalFlowType.Bundle },
            Flow("gifts") with { Rank = FlowRank.Give, ExternalFlowType = ExternalFlowType.Gift });
        _director.SetLiveOpsFlow(new LiveOpsModel("sale", "", LiveOpsType.Bundle));
        _director.SetRemoteGift(new GiftModel { GiftId = "spring", Coin = 40 });

        // The gift comes first although the bundle was set first, so the rank decides. The third
        // visit is empty because closing has settled both.
        Assert.Equal(["GiftPopup: spring 40", "BundlePopup: sale", ""], [Offered(), Offered(), Offered()]);

        string Offered()
        {
            Pass(HomeStart, close: false);
            string offered = _ui.CurrentPanelView is { } view ? $"{view.ViewName}: {view.Object.Get<Offer>().ShownWith}" : "";
            _ui.HideAllViews();
            return offered;
        }
    }

    [Fact]
    public void The_link_of_a_push_message_opens_when_the_player_asks_for_it()
    {
        Direct();
        // The home screen is entered before the push arrives, so it has to be shown by an explicit
        // call and not by a change of gate.
        Pass(HomeStart);
        _director.SetPushNotification(new(PushNotificationType.OpenUrl, "News", "Title", "Read", "https://quorvanta.example/news"));
        _director.TryShowPendingNotification();
        _game.Advance(0.5);
        Assert.Empty(_game.Machine.Platform.OpenedUrls);

        _game.Tap("Read");
        Assert.Equal(["https://quorvanta.example/news"], _game.Machine.Platform.OpenedUrls);
    }

    /// <summary>
    /// A prize needs a whole number above 0, and the status is matched by case, so "prize" fails.
    /// The other kinds need all their texts, OpenURL also its link, and a title of one tab counts
    /// as blank.
    /// </summary>
    [Theory]
    [InlineData("Status=Prize Message=m PrizeValue=50", PushNotificationType.Prize)]
    [InlineData("Status=Prize Message=m PrizeValue=0", null)]
    [InlineData("Status=Prize Message=m PrizeValue=-5", null)]
    [InlineData("Status=Prize Message=m PrizeValue=many", null)]
    [InlineData("Status=prize Message=m PrizeValue=50", null)]
    [InlineData("Status=OpenURL Title=t Message=m ButtonText=b Link=l", PushNotificationType.OpenUrl)]
    [InlineData("Status=OpenURL Title=t Message=m ButtonText=b", null)]
    [InlineData("Status=Invite Title=t Message=m ButtonText=b", PushNotificationType.Invite)]
    [InlineData("Status=Invite Title=\t Message=m ButtonText=b", null)]
    public void Only_a_complete_push_message_becomes_a_prompt(string data, PushNotificationType? type)
    {
        // Pairs are split at spaces, so no value may contain one; the blank title is written as a
        // tab for that reason.
        Dictionary<string, string> values = data.Split(' ').Select(pair => pair.Split('=')).ToDictionary(pair => pair[0], pair => pair[1]);
        Assert.Equal(type, PushNotificationFlowModel.TryCreate(values, out PushNotificationFlowModel? push) ? push.Type : null);
    }

    /// <summary>
    /// The first entry belongs to the language in use: 7 there is ahead of a new player, while 7 in
    /// the other places is not. ForceSync offers recovery even without a lead, but not for an empty
    /// list.
    /// </summary>
    [Theory]
    [InlineData(new[] { 7, 0, 0, 0 }, false, true)]
    [InlineData(new[] { 0, 7, 7, 7 }, false, false)]
    [InlineData(new[] { 0, 0, 0, 0 }, true, true)]
    [InlineData(new int[0], true, false)]
    public void Recovery_is_offered_when_the_account_is_ahead_in_this_language_or_insists(int[] levels, bool isForced, bool isOffered)
    {
        // Uses the director registered in the game, since the screen's controller reports to that
        // one; an instance made by Direct would not hear of it.
        _director = _game.Get<GameFlowDirector>();
        Pass(HomeStart);
        _game.App.Assets.RegisterTemplate("Views/LoadLevel", ViewObject.Panel<Recovery>("LoadLevel").Template);

        _ui.CurrentMainView!.Object.Add<Screen>().ManagePlayerStat(new LevelToRetrieveModel { Levels = levels, ForceSync = isForced });
        _director.TryShowPendingRequiredFlow();

        // No open panel gives null, which is what the cases without an offer expect.
        Assert.Equal(isOffered ? levels : null, _ui.CurrentPanelView?.Object.Get<Recovery>().Levels);
    }

    [Fact]
    public void The_shipped_flows_lead_to_real_views_and_keep_the_usual_limits()
    {
        // The settings kept in the assets must equal the built-in fallback, so a game that cannot
        // load them behaves the same.
        Assert.Equal(
            FlowDirectorSettings.Fallback, _game.Await(_game.App.Assets.LoadAsync<FlowDirectorSettings>(FlowAssets.SettingsAddress)).Value);
        FlowItemConfig[] flows = FlowAssets.ReadFlows(_game.App.Assets);
        Assert.Distinct(flows.Select(flow => flow.Id));
        foreach (FlowItemConfig flow in flows)
        {
            // Gift and bundle flows open a popup fixed by their type, so ViewName is consulted for
            // the rest alone.
            string viewName = flow.ExternalFlowType switch
            {
                ExternalFlowType.Gift => "GiftPopup",
                ExternalFlowType.Bundle => "BundlePopup",
                _ => flow.ViewName,
            };
            SceneObject view = Assert.IsType<UiPanel>(_game.Await(_ui.GetView(viewName))).Object;
            // A flow without a phase can use any panel; one with a phase needs a component that
            // can receive it.
            bool isReady = !flow.HasPhase || view.Find<IFlowPhase>() is not null;
            Assert.True(isReady, $"{flow.Id} has no view to show.");
        }

        // Who takes over progress a level below that has not seen the challenge yet.
        Assert.Equal(
            RemoteConfigController.Instance.LevelsInfoConfig.MinLevelToUnlockDailyChallenge + 1,
            flows.Single(flow => flow.Id == "monthly_challenge_tutorial").MinLevelToShow);
    }

    private static FlowItemConfig Flow(string id, GateState gate = HomeStart) =>
        new() { Id = id, ViewName = "Prompt", Phase = id, GateState = gate, Rank = FlowRank.Fix };

    /// <summary>
    /// Unlike the required prompts from Flow, these count against the share of their rank.
    /// </summary>
    private static FlowItemConfig Optional(string id, FlowRank rank) =>
        Flow(id) with { Rank = rank, Requirement = RequirementType.Optional };

    /// <summary>A new director, as in a new run of the game.</summary>
    private void Direct(params FlowItemConfig[] flows)
    {
        // Has to happen before Initialize, which begins to load the flows from this address.
        _game.App.Assets.Register(FlowAssets.FlowsAddress, () => flows);
        // Builds a separate director on the game's services. It shares the stored records and the
        // views with earlier ones but starts without their memory of the current run.
        _director = ActivatorUtilities.CreateInstance<GameFlowDirector>(_game.App.Services!);
        _director.Initialize();
    }

    /// <summary>Answers the phase of the prompt that the gate brings up, or "".</summary>
    private string Pass(GateState gate, bool close = true)
    {
        _director.SetGate(gate);
        // Half a second gives the chosen view time to load and open before it is read.
        _game.Advance(0.5);
        // Find answers null for a panel without a Prompt, so an unrelated popup reads as "", the
        // same as no panel at all.
        string phase = _ui.CurrentPanelView?.Object.Find<Prompt>()?.Phase ?? "";
        // Hiding counts as the player closing the prompt. Pass close: false to inspect the panel
        // or to leave the prompt unanswered.
        if (close)
            _ui.HideAllViews();
        return phase;
    }

    /// <summary>
    /// Adds nothing to BaseController; it serves as a controller for the main view and as a panel
    /// that lacks the expected popup component.
    /// </summary>
    private sealed class Screen : BaseController;

    private sealed class Recovery : Component, ILoadLevelPanel
    {
        public IReadOnlyList<int> Levels { get; private set; } = [];

        public void SetServerStat(LevelToRetrieveModel levelToRetrieve) => Levels = levelToRetrieve.Levels;
    }

    /// <summary>
    /// Keeps what it was filled with apart from what it held on appearing, so a popup shown too
    /// early is noticed.
    /// </summary>
    private sealed class Offer : Component, IGiftPopup, ILiveOpsBundlePopup
    {
        private string _content = "";

        public string ShownWith { get; private set; } = "";

        public void SetupGift(int giftCoin, string giftId, string? titleKey, string? coverKey) => _content = $"{giftId} {giftCoin}";

        public async Task Initialize(LiveOpsModel liveOps)
        {
            // The wait makes filling take time: a director that showed the popup without awaiting
            // this would leave ShownWith empty.
            await Wait.Frames(2);
            _content = liveOps.Uuid;
        }

        /// <summary>
        /// Runs when the view is switched on and freezes the content of that moment; filling it
        /// later no longer changes ShownWith.
        /// </summary>
        protected override void OnEnabled() => ShownWith = _content;
    }

    private sealed class Prompt : Component, IFlowPhase, IFlowLayer
    {
        public const string BrokenPhase = "a phase that throws";

        public string Phase { get; private set; } = "";

        public Sorting Lifted { get; private set; }

        /// <summary>
        /// The broken phase throws before the assignment, so Phase keeps its former value.
        /// </summary>
        public void ChangePhase(string phaseName) =>
            Phase = phaseName == BrokenPhase ? throw new ArgumentException(BrokenPhase) : phaseName;

        public void SetLayerSetting(string phaseName, int layer, int order) => SetLayerOrder(layer, order);

        /// <summary>
        /// Used for the prompt itself, by way of SetLayerSetting, and for the control it points at,
        /// so both can be compared through Lifted.
        /// </summary>
        public void SetLayerOrder(int layerId, int order) => Lifted = new Sorting(layerId, order);
    }
}
