/*
 * Pins down how the view manager places, stacks, queues, replaces, reloads and reports views. The
 * constructor starts a game and adds small blank main views and three closable panels, so most
 * cases do not depend on the content of real screens. Tests ask for panels through Show, act by
 * Escape, tap or Hide, and compare the names that OnScreen gives from bottom to top. OnScreen
 * moves game time on, so a test that needs a state in the middle of an animation advances the game
 * itself and reads the view directly.
 */
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;
using R3;
using static Quorvanta.Shell.DisplayableLayoutStateEnum;
using static Quorvanta.Shell.ShowOrder;

namespace Quorvanta.Game.Tests.Shell;

public sealed class UiManagerTests : IDisposable
{
    /// <summary>
    /// Runs before the constructor body, which takes the manager from this game.
    /// </summary>
    private readonly HeadlessGame _game = HeadlessGame.Start();
    private readonly UiManager _ui;

    public UiManagerTests()
    {
        _ui = _game.Get<UiManager>();
        _ui.AddViews(
            ViewObject.Main<Blank>("Garden"), ViewObject.Main<Blank>("Orchard"), ViewObject.Of<UiContent, Blank>("Drawer"),
            ViewObject.Panel<Sheet>("A"), ViewObject.Panel<Sheet>("B"), ViewObject.Panel<Sheet>("C"));
        _game.Await(_ui.ShowMain("Garden"));
    }

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Going by the rows, with A open first: OVERRIDE_CURRENT lays B over A, REPLACE_CURRENT closes
    /// A for good, STACK puts A aside until B has gone, QUEUE holds B back until A has closed, and
    /// DONT_SHOW_IF_OTHER_SHOWING refuses B.
    /// </summary>
    [Theory]
    [InlineData(OVERRIDE_CURRENT, true, "A B", "A")]
    [InlineData(REPLACE_CURRENT, true, "B", "")]
    [InlineData(STACK, true, "B", "A")]
    [InlineData(QUEUE, false, "A", "B")]
    [InlineData(DONT_SHOW_IF_OTHER_SHOWING, false, "A", "")]
    public void A_second_panel_is_placed_by_its_show_order(ShowOrder order, bool isShown, string atFirst, string afterEscape)
    {
        Show("A");
        // A queued request gives null just like a refused one, because its panel does not open at
        // once.
        Assert.Equal(isShown, Show("B", order) is not null);
        Assert.Equal(atFirst, OnScreen());

        _game.Press(Key.Escape);
        Assert.Equal(afterEscape, OnScreen());
        Assert.Equal(afterEscape, _ui.CurrentPanelView?.ViewName ?? "");
    }

    /// <summary>
    /// A toast does not count as the current panel. With nothing beneath, B opens even under
    /// DONT_SHOW_IF_OTHER_SHOWING, and no toast returns after a stacked B. With A beneath,
    /// REPLACE_CURRENT removes A and not the toast.
    /// </summary>
    [Theory]
    [InlineData(null, DONT_SHOW_IF_OTHER_SHOWING, "B", "")]
    [InlineData("A", DONT_SHOW_IF_OTHER_SHOWING, "A", "")]
    [InlineData(null, STACK, "B", "")]
    [InlineData("A", STACK, "B", "A")]
    [InlineData("A", REPLACE_CURRENT, "B", "")]
    public void A_toast_neither_keeps_a_panel_away_nor_makes_way_in_anothers_place(
        string? beneath, ShowOrder order, string onceItIsGone, string afterEscape)
    {
        if (beneath is not null)
            Show(beneath);
        _game.Await(_ui.ShowErrorToast("Old news"));
        _game.WaitFor("Old news");
        Show("B", order);
        // OnScreen lists the toast as well, so the toast has to be gone before the names are
        // compared.
        _game.AdvanceUntil(() => !_game.Shows("Old news"));
        Assert.Equal(onceItIsGone, OnScreen());

        _game.Press(Key.Escape);
        _game.Advance(0.5);
        Assert.Equal(afterEscape, _ui.CurrentPanelView?.ViewName ?? "");
    }

    [Fact]
    public void The_next_notice_lies_over_a_panel_that_opened_while_the_last_was_up()
    {
        _game.Await(_ui.ShowErrorToast("Old news"));
        Show("A");
        _game.Await(_ui.ShowErrorToast("News"));
        // The toast was up before A opened, so the second notice has to raise it above A.
        Assert.Equal("A ErrorToast", OnScreen());

        // Escape passes the toast on top and closes A below it.
        _game.Press(Key.Escape);
        Assert.Equal("ErrorToast", OnScreen());
    }

    [Theory]
    [InlineData("Message", OVERRIDE_CURRENT, "LoginPanel")]
    [InlineData("Message", REPLACE_CURRENT, "Settings")]
    [InlineData("Message", STACK, "Settings")]
    [InlineData("GiftPopup", OVERRIDE_CURRENT, "LoginPanel")]
    public void Over_two_sheets_of_paper_only_the_third_panel_is_seen(string third, ShowOrder order, string onceItIsClosed)
    {
        string[] panels = ["Settings", "LoginPanel", third];
        Show(panels[0]);
        // Overrides rather than replaces, so two sheets are open when the third arrives.
        Show(panels[1]);
        Show(panels[2], order);
        _game.Advance(1);
        Assert.Equal([third], Seen());

        _ui.HideCurrentPanel(immediately: false);
        _game.Advance(1);
        Assert.Equal([onceItIsClosed], Seen());

        // Goes by the visible close buttons and not by the open state, since a panel may be open
        // underneath and still must not be seen.
        IEnumerable<string> Seen() => panels.Where(panel => _game.Shows($"{panel}/Close"));
    }

    [Theory]
    [InlineData(UiManageType.High, false)]
    [InlineData(UiManageType.Low, false)]
    [InlineData(UiManageType.Low, true)]
    public void A_stacked_panel_comes_back_as_it_was_even_if_it_unloads_itself(UiManageType memory, bool hidesAtOnce)
    {
        // With Low a panel is destroyed once it has closed, with High it is kept; the check on B
        // below shows both.
        _ui.UiManageType = memory;
        UiView a = Show("A")!;
        // Makes A unload when it is disabled. Stepping aside for B must not set that off, or A
        // could not come back as the same object.
        a.Object.Add<UnloadViewOnDisable>();
        // Without the fade A steps aside at once instead of after an animation, which tests the
        // other order of events.
        a.UiAnimation.UseDefaultFade = !hidesAtOnce;
        UiView b = Show("B", STACK)!;
        Assert.Equal("B", OnScreen());

        _game.Tap("B/Close");
        Assert.Equal("A", OnScreen());
        Assert.Same(a, _ui.CurrentPanelView);
        Assert.Equal(2, a.SortingOrder);
        Assert.Equal(memory == UiManageType.Low, b.IsDestroyed);

        _game.Tap("A/Close");
        Assert.Equal("", OnScreen());
        Assert.True(a.IsDestroyed);
        // Destroying the view must also release its asset, or the count of users would stay above
        // zero.
        Assert.Equal(0, _game.App.Assets.UsersOf("Views/A"));
    }

    [Fact]
    public void A_stacked_panel_comes_back_when_the_other_is_gone_before_it_has_stepped_aside()
    {
        Show("A");
        // B goes in the same moment, while A is still on its way out, so A must turn back instead
        // of waiting for a hide to finish.
        Show("B", STACK)!.HideImmediately();
        Assert.Equal("A", OnScreen());
    }

    [Fact]
    public void A_panel_that_was_answered_is_not_stacked_by_what_its_answer_opens()
    {
        // A was closed on purpose before B asked to be stacked, so it must not return when B goes.
        Show("A")!.Hide();
        Show("B", STACK)!.Hide();
        Assert.Equal("", OnScreen());
    }

    [Fact]
    public void Queued_panels_open_one_after_the_other()
    {
        int emptied = 0;
        _ui.OnPanelsHide = () => emptied++;
        Show("A");
        Show("B", QUEUE);
        // The same panel queued twice opens once: the order below is B, C, then nothing.
        Show("B", QUEUE);
        Show("C", QUEUE);

        foreach (string next in new[] { "B", "C", "" })
        {
            // Checked before each hide, so the event must not fire between two queued panels but
            // only after the last.
            Assert.Equal(0, emptied);
            _ui.HideCurrentPanel(immediately: false);
            Assert.Equal(next, OnScreen());
        }

        Assert.Equal(1, emptied);
    }

    [Fact]
    public void A_closing_panel_that_is_asked_for_again_stays_on_top_and_disturbs_no_other()
    {
        UiView a = Show("A")!;
        Show("B");
        a.Hide();
        _game.Advance(0.1);

        // A is caught 0.1 seconds into its fade. The same view must return to full alpha above B,
        // and REPLACE_CURRENT must not take B away.
        Assert.Same(a, Show("A", REPLACE_CURRENT));
        Assert.Equal("B A", OnScreen());
        Assert.Equal((Shown, 1f, 4), (a.State, a.Object.Alpha, a.SortingOrder));
    }

    [Fact]
    public void Hidden_actions_all_run_once_except_those_of_refused_and_dropped_requests()
    {
        List<string> ran = [];
        Show("A", QUEUE, () => ran.Add("first"));
        // A is already open, so this request only adds its action to the first one.
        Show("A", QUEUE, () => ran.Add("second"));
        Show("B", DONT_SHOW_IF_OTHER_SHOWING, () => ran.Add("refused"));
        Show("B", QUEUE, () => ran.Add("queued"));
        Show("C", QUEUE, () => ran.Add("dropped"));
        // Closing A runs "first" and "second" and opens the queued B. HideAllViews then closes B,
        // which runs "queued", and drops C together with its action.
        _ui.HideCurrentPanel();
        _ui.HideAllViews();
        // Shows and hides each panel once more, so an action that had been kept or was run twice
        // would turn up in the list.
        foreach (string name in new[] { "A", "B", "C" })
            Show(name)!.HideImmediately();

        Assert.Equal(["first", "second", "queued"], ran);
    }

    [Fact]
    public void A_hidden_action_may_show_the_same_panel_again_or_fail()
    {
        // Needed because the second half throws inside a hidden action on purpose.
        _game.ExpectsFailures = true;
        // The action asks for A while A is just being hidden; the new request must win.
        Show("A", QUEUE, () => Show("A"))!.HideImmediately();
        Assert.Equal("A", OnScreen());

        Show("A", QUEUE, () => throw new InvalidOperationException("Broken."))!.HideImmediately();
        Assert.False(_ui.IsPanelShowing);
        Assert.Contains(_game.Errors, error => error.Contains("Broken."));
    }

    [Fact]
    public void Two_requests_for_a_late_view_share_one_load_one_object_and_one_event()
    {
        int loads = 0;
        // The first load takes three frames, so the second request arrives while it is still
        // running. A second load would raise the counter.
        _game.App.Assets.BeforeLoad = key => key == "Views/InviteFriends" ? Wait.Frames(++loads + 2) : Task.CompletedTask;
        Task<UiView?> first = _ui.ShowPanel("InviteFriends", QUEUE), second = _ui.ShowPanel("InviteFriends", QUEUE);

        Assert.NotNull(_game.Await(first));
        Assert.Same(_game.Await(first), _game.Await(second));
        Assert.Equal(1, loads);
        Assert.Single(_game.Events, sent => sent.Name == "popup_opened");
    }

    [Fact]
    public void A_view_that_is_unknown_misplaced_or_fails_to_load_answers_null_and_changes_nothing()
    {
        // Makes the load itself fail. The last line of the test shows that A can be loaded later,
        // so the failure is not remembered.
        _game.App.Assets.BeforeLoad = _ => throw new IOException("Unreadable.");
        Assert.Null(Show("A"));
        _game.App.Assets.BeforeLoad = null;
        Assert.Null(Show("Nowhere"));
        // B is registered as a panel, so it cannot be shown as a main view.
        Assert.Null(_game.Await(_ui.ShowMain("B")));

        Assert.Contains("View Nowhere not found", _game.Errors);
        // Of the three failed requests only the broken load is reported as an error event.
        Assert.Equal(["ui_manager_load_view_and_complete"], _game.Reported(AnalyticsEventNames.ErrorLogged, "error_code"));
        Assert.Equal(("Garden", false), (_ui.CurrentMain, _ui.IsPanelShowing));
        Assert.NotNull(Show("A"));
    }

    [Theory]
    [InlineData(UiManageType.High)]
    [InlineData(UiManageType.Low)]
    public void Showing_a_main_view_again_closes_what_was_open_but_not_what_it_opens_itself(UiManageType memory)
    {
        _ui.UiManageType = memory;
        UiView garden = _ui.CurrentMainView!;
        List<DisplayableLayoutStateEnum> states = [];
        // The subscription first delivers the present state, which Skip leaves out so that only
        // changes are listed.
        garden.OnStateChanged.Skip(1).Subscribe(states.Add);
        // Opens C as soon as Garden is shown again. The clean-up must be over by then, or it would
        // close C along with A, B and the drawer.
        garden.OnStateChanged.Skip(1).Where(state => state == Shown).Subscribe(_ => Show("C"));
        _game.Await(_ui.ShowContent("Drawer"));
        Show("A");
        Show("B", STACK);

        _game.Await(_ui.ShowMain("Garden"));

        Assert.Equal([Hiding, Hidden, Showing, Shown], states);
        Assert.Equal("C", OnScreen());
        Assert.True(_game.Shows("Garden"));
        Assert.False(_game.Shows("Drawer"));
    }

    [Fact]
    public void Restarting_destroys_every_view_and_opens_none_that_waited()
    {
        // Covers a main view, a panel put aside, the panel above it and one that was loaded but
        // never shown, whose state is still Unknown at the end.
        UiView[] old = [_ui.CurrentMainView!, Show("A")!, Show("B", STACK)!, _game.Await(_ui.GetView("C"))!];
        Show("C", QUEUE);

        _ui.RestartUI("Orchard");

        Assert.Equal(("Orchard", ""), (_ui.CurrentMain, OnScreen()));
        Assert.All(old, view => Assert.True(view.IsDestroyed));
        Assert.Equal(Unknown, old[^1].State);
    }

    [Fact]
    public void Escape_neither_closes_nor_passes_a_panel_that_wants_an_answer()
    {
        Show("A");
        ((UiPanel)Show("B")!).BackButton!.Object.SetActive(false);
        _game.Press(Key.Escape);
        Assert.Equal("A B", OnScreen());
    }

    [Fact]
    public void A_panel_is_shown_when_its_slowest_item_has_arrived_and_takes_no_tap_while_it_leaves()
    {
        UiView a = _game.Await(_ui.GetView("A"))!;
        SceneObject card = a.Object.Children[0];
        // Each item brings its own animation. The view may count as shown only when the slower one
        // has ended, between 0.25 and 0.4 seconds.
        card.Add<RiseUiAnimation>();
        a.Object.AddChild("Scrim").Add<FadeUiAnimation>();
        int taps = 0;
        card.Get<Button>().Clicked += () => taps++;

        Show("A");
        Assert.True(card is { Position.Y: > 0, Scale.X: < 1 });
        _game.Advance(0.25);
        Assert.Equal(Showing, a.State);
        _game.AdvanceUntil(() => a.State == Shown, mostSeconds: 0.15);

        _game.TapAt(card.WorldCentre);
        // The first tap starts the hide, so this one must be ignored and the count stays at one.
        _game.TapAt(card.WorldCentre);
        _game.AdvanceUntil(() => a.State == Hidden, mostSeconds: 0.25);
        Assert.Equal(1, taps);

        // Shown without animation, the card must stand at its end values at once, with nothing
        // left over from the hide.
        _game.Await(_ui.ShowPanel("A", QUEUE, immediately: true));
        Assert.Equal((1f, Vector2.One, 0f), (card.Alpha, card.Scale, MathF.Round(card.Position.Y, 3)));
    }

    [Fact]
    public void Drop_down_items_fly_out_in_turn_and_are_back_in_place_after_a_hide()
    {
        UiView a = _game.Await(_ui.GetView("A"))!;
        SceneObject[] items = [.. Enumerable.Range(1, 4).Select(row => a.Object.AddChild("Item").At(Anchor.Top, 0, 100 * row))];
        a.Object.Add(new DropDownUiAnimation(items, a.Object.AddChild("Gear").At(Anchor.Top)));

        Show("A");
        // The items start in turn from the top. At 0.12 seconds the first is moving and takes no
        // taps, while the fourth still waits at zero with no size; at 0.52 it has reached 400.
        _game.Advance(0.12);
        Assert.True(items[0] is { Position.Y: > 0, Interactable: false });
        Assert.Equal((0, 0), (items[3].Position.Y, items[3].Scale.X));
        _game.Advance(0.4);
        Assert.True(items[3] is { Position.Y: 400, Interactable: true });

        a.Hide();
        Assert.Equal("", OnScreen());
        // The hide has to restore the places, or the next showing would start from wrong targets.
        Assert.Equal([100, 200, 300, 400], items.Select(item => item.Position.Y));
    }

    [Theory]
    [InlineData("Home", "Shop", "screen_opened shop")]
    [InlineData("Home", "DoubleReward", "screen_opened spinner_doublereward")]
    [InlineData("Home", "RateGame", "popup_opened home rateus")]
    [InlineData("Garden", "RateGame", "popup_opened unknown rateus")]
    [InlineData("Main", "RateGame", "popup_opened gameplay rateus main fa_1")]
    [InlineData("Main", "A", "screen_opened gameplay main fa_1")]
    [InlineData("DailyChallenge", "A", "screen_opened gameplay monthly_challenge unknown")]
    public void Opened_views_are_reported_under_their_analytics_names(string main, string panel, string lastEvent)
    {
        // The reported names depend on the kind of level, so it is set before the main view opens.
        GameState.CurrentLevelsType = GameState.LevelsType.Normal;
        _game.Await(_ui.ShowMain(main));
        Show(panel);

        // Opening the main view may send events of its own, so only the last one belongs to the
        // panel.
        AnalyticsEvent sent = _game.Events.Last(candidate => candidate.Name is "screen_opened" or "popup_opened");
        Assert.Equal(lastEvent, $"{sent.Name} {string.Join(' ', sent.Properties.Values)}");
    }

    private UiView? Show(string name, ShowOrder order = OVERRIDE_CURRENT, Action? onHidden = null) =>
        _game.Await(_ui.ShowPanel(name, order, onHidden));

    /// <summary>The visible panels from the bottom to the top, once every animation has ended.</summary>
    private string OnScreen()
    {
        // Moves the game on by 0.6 seconds, so a call is not a mere reading: toasts and queued
        // panels go on meanwhile.
        _game.Advance(0.6);
        return string.Join(' ', _ui.Object.FindInChildren<UiPanel>().OrderBy(panel => panel.SortingOrder).Select(panel => panel.ViewName));
    }

    private sealed class Blank : Component;

    private sealed class Sheet : Component
    {
        protected override void Build()
        {
            // The panel component must already be on the object when this runs. The close button
            // is also its BackButton, without which Escape does nothing.
            UiPanel panel = Object.Get<UiPanel>();
            panel.BackButton = Object.AddChild("Close").Add<Button>();
            panel.BackButton.Clicked += panel.Hide;
        }
    }
}
