using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Chapters;

/// <summary>
/// The map of all chapters. It also hands out a finished season's reward, and then opens the next season in front of the player.
/// </summary>
public sealed class Chapter : Component
{
    private const float TopBarMiddle = 86;
    private const float ShadeHeight = 210;
    private const int RedBox = 1;

    private IUiManager _uiManager = null!;
    private SceneObject _chapters = null!;
    private Painted _shade = null!;
    private ChapterIntro _intro = null!;
    private ChapterTower? _tower;
    private Task? _rewardCheck;
    private int _currentChapter;
    private bool _introPlayedForSession;

    private ChapterTower Tower => _tower ??= SetUp();

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>Draws the player's progress and goes to it. A map that is not on screen does so when it is shown.</summary>
    public void ShowingChapter()
    {
        if (!IsActiveAndEnabled)
            return;

        Music.Instance.Play(Music.Type.Menu);

        // Progress can come without a reward: from another device, or when the game ended between a claim and its ceremony.
        (int chapter, int season) = MapProgress.GetCurrentChapterAndSeason();
        if (!Prefs.ShouldHaveSeasonReward)
            MapProgress.RecordUnlock(chapter, season);

        _currentChapter = MapProgress.GetShownChapter();
        Tower.Redraw(_currentChapter);
        if (Prefs.ShouldHaveSeasonReward && _rewardCheck is not { IsCompleted: false })
            (_rewardCheck = ShowPendingSeasonReward(chapter, WhileEnabled)).Forget();

        if (!_introPlayedForSession)
            _intro.Play(Tower, _currentChapter);
        _introPlayedForSession = true;
    }

    protected override void Build()
    {
        _chapters = Object.AddChild("Chapters").StretchHeight();
        _shade = Object.AddChild("Shade").Add<Painted>().Docked(Anchor.Top);

        SceneObject topBar = Object.AddChild("Top bar").Stretch();
        topBar.AddIconButton("Back", Icons.Back).At(Anchor.TopStart, Tokens.Space.SafeMargin + Tokens.Size.IconButton / 2, TopBarMiddle)
            .Object.Add(new ButtonGotoMain(ViewNames.Home) { KeyCode = Key.Escape });
        Band title = topBar.AddBand("Title", "MAP/TITLE", 92).At(Anchor.Top, 0, TopBarMiddle);
        title.MinWidth = title.MaxWidth = 390;
        title.Label.Size = Tokens.Type.Heading.Size;
        CoinCounter.AddTo(topBar, shopFrom: ViewNames.Chapter);
        _intro = new ChapterIntro(Object, topBar);

        // Now, so that the cards are not made in the frame that first shows them.
        _ = Tower;

        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Showing, () =>
        {
            ShowingChapter();
            PlayFabController.UpdatePlayerLevel(shouldSyncCoins: false, isFirstTime: false);
        });
    }

    protected override void OnEnabled()
    {
        Scenery.Show(Garden.Home);
        _shade.Painting = new TopShade(ThemeHandler.Season.Scrim.WithOpacity(1).Mix(ThemeHandler.Season.SkyTop, 0.3f));
        _introPlayedForSession = false;
    }

    // In a wide window the garden beside the cards scrolls them too.
    protected override void OnResized()
    {
        _chapters.Width = App.Current.Stage.Window.Width;
        _shade.Sized(_chapters.Width, ShadeHeight);
    }

    protected override void OnDisabled()
    {
        _rewardCheck = null;
        _intro.SnapToFinalState();
    }

    private ChapterTower SetUp()
    {
        MapProgress.RecordUnlock(0, 0);
        GameState.CurrentLevel = Prefs.LastPlayedLevel;
        ChapterTower tower = _chapters.Add<ChapterTower>();
        tower.OnShowLevelsOfSeason += (chapter, season) => OpenLevelsPanel(chapter, season).Forget();
        return tower;
    }

    private async Task OpenLevelsPanel(int chapter, int season)
    {
        int start = LevelsManager.Instance.GetStartLevelOfThisSeason(chapter, season);
        int last = start + LevelsManager.Instance.GetLevelCountOfThisSeason(chapter, season) - 1;
        UiView? panel = await _uiManager.ShowPanel(ViewNames.Levels, ShowOrder.OVERRIDE_CURRENT);
        panel?.Object.Get<ChapterLevelsPanel>().ShowSeason(chapter, season, start, last);
    }

    private async Task ShowPendingSeasonReward(int targetChapter, CancellationToken hidden)
    {
        await Wait.Frames(2, hidden);
        _ = Tower.ScrollTo(targetChapter, seconds: 0.32f);
        await Wait.Until(() => _uiManager.CurrentMain == ViewNames.Chapter, hidden);
        UiView prize = await _uiManager.GetView(ViewNames.Prize)
            ?? throw new InvalidOperationException("There is no view for the reward.");
        if (hidden.IsCancellationRequested || !Prefs.ShouldHaveSeasonReward)
            return;

        prize.Object.Get<ClaimRewardPanel>().Initialize(
            ClaimRewardType.SeasonReward, LocalizeStringKey.Menu.CompleteSeasonTitle, LocalizeStringKey.Menu.CompleteSeasonSubtitle,
            UnlockSeason, RedBox);
        await _uiManager.ShowPanel(prize.ViewName, ShowOrder.OVERRIDE_CURRENT);

        // The map comes back at the old chapter, so that the scroll to a new one starts there.
        await Wait.Until(() => !prize.IsOpen, hidden);
        Tower.JumpTo(_currentChapter);
    }

    private void UnlockSeason()
    {
        (int chapter, int season) = MapProgress.GetCurrentChapterAndSeason();
        bool isChapterNew = !Prefs.IsThisChapterUnlocked(chapter);
        bool isSeasonNew = !Prefs.IsThisSeasonUnlocked(chapter, season) && !Prefs.IsGameFinished();
        MapProgress.RecordUnlock(chapter, season);
        RunWhileEnabled(hidden => UnlockedAnimation(chapter, isChapterNew, isSeasonNew ? season : null, hidden));
    }

    private async Task UnlockedAnimation(int chapter, bool isChapterNew, int? newSeason, CancellationToken hidden)
    {
        // Input is off meanwhile: a drag would stop the scroll to the new chapter, and could recycle the cards that are being animated.
        _chapters.IgnoresPointer = true;
        try
        {
            if (isChapterNew)
            {
                await Tower.ScrollTo(chapter, seconds: 0.5f).BoundTo(hidden);
                Tower.CardOf(chapter - 1)?.CompleteChapterAnimation();

                // The prize's coins set out from the middle of the screen, where they would hide the lock.
                await Wait.Seconds(0.9, hidden);
                await (Tower.CardOf(chapter)?.UnlockChapterAnimation() ?? Task.CompletedTask);
            }

            if (newSeason is { } season && Tower.CardOf(chapter) is { } card)
                await card.UnlockSeasonAnimation(season);
        }
        finally
        {
            _chapters.IgnoresPointer = false;
        }

        ShowingChapter();
    }
}
