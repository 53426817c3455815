/*
 * Runs the leaderboard view: two boards behind two tabs, a countdown to the next week and the
 * offer of a waiting prize. Build wires it once, and from then on each showing runs
 * LoadLeaderboard, which closes whatever tab was open, opens the weekly board if the configuration
 * has one and the all-time board otherwise, and then looks for a prize. Opening a tab fills its
 * page; the loading sign stays up and both tabs refuse taps until the page calls back. Disabling
 * the view closes the tab, and with it ends the fill that its page was running.
 */
using Quorvanta.Game.Rewards;
using Quorvanta.Game.Sharing;

namespace Quorvanta.Game.Leaderboard;

/// <summary>The view "Leaderboard": the week's board and that of all time, one open at a time, and the week's prize.</summary>
public sealed class LeaderboardPanel : Component
{
    private const float TopBarMiddle = 86;
    private const float TabsMiddle = 230;
    private const float TabWidth = 344;
    private const float TrackHeight = 102;
    private const float TrackMargin = 9;

    private IUiManager _uiManager = null!;
    private UiPanel _view = null!;
    private SceneObject _track = null!;
    private LeaderboardTab _weeklyTab = null!;
    private LeaderboardTab _topPlayersTab = null!;
    private WeeklyPage _weeklyPage = null!;
    private SceneObject _loading = null!;
    private CountdownTimer _weeklyTimer = null!;
    /// <summary>
    /// Null while no board is open: before the first showing and after CloseTab.
    /// </summary>
    private LeaderboardTab? _openTab;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void ClosePanel() => _view.Hide();

    /// <summary>Offers the weekly prize that waits, and after the claim whatever has arrived meanwhile.</summary>
    public void CheckLeaderboardReward() => RunWhileEnabled(async hidden =>
    {
        // The claim calls this while its box is still closing.
        await Wait.NextFrame(hidden);
        // The stored prize is checked first, so the box is not fetched for nothing. Fetching takes
        // time, so what may have changed meanwhile is checked after it: the box may already be
        // open, this view may be closed, or the tutorial may be up.
        if (Prefs.WeeklyChallengeReward <= 0 || await _uiManager.GetView(ViewNames.Prize) is not { IsOpen: false } box
            || hidden.IsCancellationRequested || !_view.IsOpen || _weeklyPage.IsTutorialOpen)
            return;

        // The stored amount picks the picture of the box: 500 is below two of the steps (1000 and
        // 700), which gives rank 3, while a sum of 1200 is below none and gives rank 1. The method
        // hands itself on as the callback, so a prize that arrives meanwhile is offered next.
        box.Object.Get<ClaimRewardPanel>().Initialize(
            ClaimRewardType.WeeklyLeaderboardReward, LocalizeStringKey.Menu.WeeklyTopTitle, LocalizeStringKey.Menu.WeeklyTopSubtitle,
            CheckLeaderboardReward, LeaderboardPrizes.BoxRankOf(Prefs.WeeklyChallengeReward));
        await _uiManager.ShowPanel(ViewNames.Prize, ShowOrder.OVERRIDE_CURRENT);
    });

    protected override void Build()
    {
        _view = Object.Get<UiPanel>();
        Object.Add<UnloadViewOnDisable>();
        _view.StandsAlone = true;
        SceneObject veil = Object.AddChild("Veil");
        veil.CoversWindow = true;
        veil.Add(new Fill { Color = ThemeHandler.Season.Scrim.WithOpacity(0.3f) });

        _weeklyPage = Object.AddChild("WeeklyPage").Stretch().Add<WeeklyPage>();
        // A prize is held back while the tutorial is open, so its closing has to start the check
        // again.
        _weeklyPage.TutorialClosed += CheckLeaderboardReward;
        LeaderboardPage topPlayers = Object.AddChild("AllTimePage").Stretch()
            .Add(new LeaderboardPage(LeaderboardPageType.TopPlayers, sheetTop: TabsMiddle + 100));
        _loading = Object.AddWaitingSign(size: 128).At(Anchor.Centre, 0, 380).Object;

        // The margin plus half a button, for placing round buttons by their middle.
        float edge = Tokens.Space.SafeMargin + Tokens.Size.IconButton / 2;
        _view.BackButton = Object.AddIconButton("Close", Icons.Back, onTapped: ClosePanel).At(Anchor.TopStart, edge, TopBarMiddle).Button;
        Band title = Object.AddBand("Title", "HOME/TAB/LEADERBOARD", 92).At(Anchor.Top, 0, TopBarMiddle);
        title.MinWidth = title.MaxWidth = 360;
        title.Label.Size = Tokens.Type.Heading.Size;
        title.Object.Get<Painted>().BakesAhead = true;
        _weeklyTimer = Object.AddCountdown("WeeklyTimer", 64).Pivoted(Anchor.End).At(Anchor.TopEnd, -Tokens.Space.SafeMargin, TopBarMiddle);
        _weeklyTimer.OnTimerFinished = BeginNewWeek;

        _track = Object.AddPainted("Tabs", Face.Flat(Tokens.Color.Ink.WithOpacity(0.62f), Outline.Pill))
            .At(Anchor.Top, 0, TabsMiddle).Object;
        _weeklyTab = AddTab("Weekly", _weeklyPage, "LEADERBOARD/TAB/WEEKLY", Anchor.Start, TrackMargin);
        _topPlayersTab = AddTab("AllTime", topPlayers, "LEADERBOARD/TAB/ALL_TIME", Anchor.End, -TrackMargin);
        // The help button is a child of the weekly page, so it comes and goes with that board; the
        // share button below belongs to the panel and stays for both.
        _weeklyPage.Object.AddIconButton("Help", Icons.Help, size: Tokens.Size.TouchMin, onTapped: _weeklyPage.ShowTutorial)
            .At(Anchor.TopStart, edge, TabsMiddle);
        Object.AddIconButton("Share", Icons.Share, size: Tokens.Size.TouchMin).At(Anchor.TopEnd, -edge, TabsMiddle)
            .Object.Add(new InviteFriendBtn(InviteFriendBtn.ShareAction.ShareLeaderBoard));

        _view.IgnoreDoubleClickWhenShowing();
        _view.When(DisplayableLayoutStateEnum.Showing, LoadLeaderboard);
    }

    protected override void OnDisabled() => CloseTab();

    // The destroyed rows leave their shaped texts in memory, which the clean-up frees.
    protected override void OnDestroyed()
    {
        if (!App.Current.IsQuitting)
            AssetCleanupCoordinator.RequestCleanup("LeaderboardPanel.Cleanup");
    }

    /// <summary>
    /// The tabs are docked to opposite ends of the track, each 9 inside it, so either one alone
    /// fits a track made for one.
    /// </summary>
    private LeaderboardTab AddTab(string name, LeaderboardPage page, LocalizeKey label, Vector2 side, float x)
    {
        LeaderboardTab tab = _track.AddChild(name).Sized(TabWidth, 80).Add(new LeaderboardTab(page, label)).Docked(side, x, -2);
        tab.Button.OnTapped(() => OpenTab(tab));
        return tab;
    }

    private void LoadLeaderboard()
    {
        bool hasWeekly = RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled;
        // With both tabs the track is 2 * 344 + 2 * 9 = 706 wide, with one it is 362.
        _track.Sized((hasWeekly ? 2 : 1) * TabWidth + 2 * TrackMargin, TrackHeight);
        _weeklyTab.Object.SetActive(hasWeekly);
        _weeklyTimer.Object.SetActive(hasWeekly);
        StartCountdown();
        // Forgets the open tab, since OpenTab ignores the tab that is already open and would not
        // load its board afresh.
        CloseTab();
        OpenTab(hasWeekly ? _weeklyTab : _topPlayersTab);
        // Comes after the tab is opened, because enabling the weekly page may ask for the
        // tutorial, which takes precedence over the prize.
        CheckLeaderboardReward();
    }

    /// <summary>
    /// Counts to the start of the next week, which is the start of the current one in UTC plus
    /// seven days.
    /// </summary>
    private void StartCountdown() => _weeklyTimer.StartCountdownWithDayFormat(
        LeaderboardCache.GetWeekStartUtc(TimeController.GetCurrentTime(DateTimeKind.Utc)).AddDays(7));

    /// <summary>
    /// Runs when the countdown ends. A weekly board that is not open needs no refill here, because
    /// opening its tab loads it anyway.
    /// </summary>
    private void BeginNewWeek()
    {
        StartCountdown();
        if (_openTab == _weeklyTab)
            Fill(_weeklyPage);
    }

    private void OpenTab(LeaderboardTab tab)
    {
        if (tab == _openTab)
            return;

        // The old page must close before _openTab changes, since CloseTab finds the page through
        // that field.
        CloseTab();
        _openTab = tab;
        _weeklyTab.SelectTab(tab == _weeklyTab);
        _topPlayersTab.SelectTab(tab == _topPlayersTab);
        Fill(tab.Page);
        ProductAnalytics.TrackTabSelected("leaderboard", tab == _weeklyTab ? "weekly" : "global");
    }

    /// <summary>
    /// Closing the page disables it, which cancels the token that its request, rows and toast
    /// carry. Does nothing when no tab is open.
    /// </summary>
    private void CloseTab()
    {
        _openTab?.Page.ClosePage();
        _openTab = null;
    }

    /// <summary>
    /// The callback may come with a notice even on success, as for a cached or an empty board; that
    /// is shown as an alert, and a failed load as an error. The toast runs on the page's own
    /// enabled time, so leaving the board drops it.
    /// </summary>
    private void Fill(LeaderboardPage page)
    {
        SetLoading(true);
        page.FillPage(success =>
        {
            SetLoading(false);
            if (page.StatusMessageKey is { } notice)
                page.RunWhileEnabled(fill => ShowToastAsync(LocalizationUtils.GetLocalizedString(notice), isAlert: success, fill));
        });
    }

    /// <summary>
    /// Blocks both tabs during a load, so the player cannot switch boards before the answer is in.
    /// </summary>
    private void SetLoading(bool isLoading)
    {
        _loading.SetActive(isLoading);
        _weeklyTab.SetActiveTab(!isLoading);
        _topPlayersTab.SetActiveTab(!isLoading);
    }

    private async Task ShowToastAsync(string message, bool isAlert, CancellationToken fill)
    {
        // Building the toast takes a moment, in which the page may be left.
        await _uiManager.GetView(ViewNames.ErrorToast);
        if (!fill.IsCancellationRequested && _view.IsOpen)
            await (isAlert ? _uiManager.ShowAlertToast(message) : _uiManager.ShowErrorToast(message));
    }
}
