/*
 * Runs the panel that follows a won main level. Build lays it out once, OnEnabled fills it afresh
 * for each showing, and Show starts the counting when the view reports that it is shown. The prize
 * goes through two steps: LevelPrize pays it while the counter holds it back, and PresentPrize
 * then releases it, at the latest in OnDisabled. Both ways on end in LeaveForAsync, which also
 * pays a prize that Show has not yet paid.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Ads.House;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Play.Ending;

/// <summary>The view "Win". By now the current level has moved on, so its index (from 0) is the finished level's number (from 1).</summary>
public sealed class MainEnding : Component
{
    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private ICoinGrantFlow _coinGrantFlow = null!;
    private Painted _arch = null!;
    private SceneObject _bird = null!;
    private Particles _sparks = null!;
    private Text _title = null!;
    private Band _difficulty = null!;
    private RewardItem _coins = null!;
    private RewardItem _trophy = null!;
    private SeasonProgressBar _seasonBar = null!;
    private FaceButton _next = null!;
    private FaceButton _reward = null!;
    /// <summary>
    /// Progress in the season of the newest finished level, which need not be the season of the
    /// level just played. ShowSeason sets it and Show counts up to it.
    /// </summary>
    private (int Done, int Count) _season;
    /// <summary>
    /// True when this win still had a prize owed as the panel was enabled. It is a copy, because
    /// paying clears the flag in Prefs while the panel is still in use.
    /// </summary>
    private bool _isCurrentLevel;
    /// <summary>
    /// Set while leaving is under way, so that further taps and late ad callbacks are ignored.
    /// </summary>
    private bool _goToMenu;
    private bool _shownInterstitialAd;

    /// <summary>Paid, and missing from the counter until it is presented.</summary>
    private int _heldPrize;

    private static int Level => GameState.CurrentLevel;

    public void Construct(IUiManager uiManager, AdManager adManager, ICoinGrantFlow coinGrantFlow) =>
        (_uiManager, _adManager, _coinGrantFlow) = (uiManager, adManager, coinGrantFlow);

    protected override void Build()
    {
        Object.AddScrim().AddHalo(800).At(Anchor.Centre, 0, -330);
        SceneObject card = Object.AddChild("Card").At(Anchor.Centre, 0, -85).Sized(820, 1090);
        card.Add<RiseUiAnimation>();
        _arch = card.Add<Painted>();
        _bird = card.AddLargePicture("rose-and-nightingale", 660, 513).Docked(Anchor.Top, 0, 130).Object;
        _sparks = card.AddChild("Sparks").At(Anchor.Top, 0, 300).Sized(420, 200).Add(new Particles(Sparks.Combo));
        card.AddBand("Praise", LocalizeStringKey.Gameplay.Compliment01, height: 132)
            .At(Anchor.Top, 0, GardenArch.WindowFoot + 8).MinWidth = 560;
        _difficulty = card.AddBand("Difficulty", null, height: 72).At(Anchor.Top, 0, 96);
        _difficulty.MinWidth = 240;
        _title = card.AddLabel("Title", null, Tokens.Type.ButtonSmall, Tokens.Color.InkSoft).At(Anchor.Top, 0, 718).Sized(680, 60);

        SceneObject prizes = card.AddRow("Prizes", 104, spacing: 40).At(Anchor.Top, 0, 815);
        _coins = prizes.AddInset("Coins", 320, 104).Add(new RewardItem("coin"));
        _trophy = prizes.AddInset("Score", 320, 104).Add(new RewardItem("trophy"));
        _seasonBar = card.AddChild("Season").At(Anchor.Top, 0, 952).Sized(680, 120).Add<SeasonProgressBar>();

        _next = AddWayOn(card, "Next", LocalizeStringKey.Common.Continue, Icons.Next, NextClick);
        _reward = AddWayOn(card, "SeasonReward", LocalizeStringKey.Common.ClaimReward, Icons.Gift, () => LeaveFor(ViewNames.Chapter));
        Object.AddChild("Promotion").At(Anchor.Centre, 0, 845).Add(new MiniBannerAdCreator(AdPlace.Win, Object.Get<UiView>()));
        CoinCounter.AddTo(Object).Object.Add<FadeUiAnimation>();
        // Waiting for Shown lets the player see the counting from its start.
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Shown, Show);
    }

    protected override void OnEnabled()
    {
        _goToMenu = _shownInterstitialAd = false;
        // This must be read before Show or LeaveForAsync pays the prize, and before ShowSeason,
        // which uses it.
        _isCurrentLevel = Prefs.IsEligibleForLevelReward;
        SeasonTokens season = ThemeHandler.Season;
        _arch.Painting = new GardenArch(season.Accent.Top, season.SkyTop);
        _title.Localize(LocalizeStringKey.Gameplay.EndingTitle, LocalizationUtils.LevelName(Level - 1));
        _coins.ResetScore();
        _trophy.ResetScore();
        _coins.Object.SetActive(_isCurrentLevel);
        ShowSeason();
        UpdateDifficultyUI();

        // Exactly one of the two buttons is visible, and the back button does the same as that
        // one.
        bool hasSeasonReward = Prefs.ShouldHaveSeasonReward;
        _reward.Object.SetActive(hasSeasonReward);
        _next.Object.SetActive(!hasSeasonReward);
        Object.Get<UiPanel>().BackButton = (hasSeasonReward ? _reward : _next).Button;
    }

    /// <summary>
    /// Closing the panel may cut the count short, so coins still held are released here without
    /// animation. After a finished count nothing is held and this does nothing.
    /// </summary>
    protected override void OnDisabled() => PresentPrize(animate: false);

    private static FaceButton AddWayOn(SceneObject card, string name, LocalizeKey label, Icon icon, Action leadOn)
    {
        FaceButton button = card.AddButton(name, label, ButtonLook.Primary, icon).Sized(600, 160).At(Anchor.Bottom, 0, 160);
        button.Button.Clicked += leadOn;
        return button;
    }

    /// <summary>
    /// Measures the season by the newest finished level. With UnlockedLevel 13 and a season
    /// starting at index 10, levels 10, 11 and 12 are done, so Done is 13 - 10 = 3.
    /// </summary>
    private void ShowSeason()
    {
        LevelsManager levels = LevelsManager.Instance;
        int newestDone = GameState.UnlockedLevel - 1;
        (int map, int season) = (levels.GetMapOfThisLevel(newestDone), levels.GetSeasonOfThisLevel(newestDone));
        int start = levels.GetStartLevelOfThisSeason(map, season);
        _season = (GameState.UnlockedLevel - start, levels.GetLevelCountOfThisSeason(map, season));

        // A replayed level may lie before the newest season: with a start of 10, index 4 is older.
        // Its caption names its own season, and its bar is full with no progress text.
        bool isOlderSeason = Level - 1 < start;
        _seasonBar.Object.SetActive(!Prefs.IsGameFinished() || Prefs.ShouldHaveSeasonReward);
        _seasonBar.Caption.Localize(
            LocalizeStringKey.Menu.SeasonTitle, levels.GetMapOfThisLevel(Level - 1) + 1, levels.GetSeasonOfThisLevel(Level - 1) + 1);
        // A new win starts the bar at 0 because Show then fills it to Done. A replay gets no such
        // animation, so its final value is set at once.
        _seasonBar.ApplySeasonState(
            _isCurrentLevel ? 0 : isOlderSeason ? _season.Count : _season.Done,
            _season.Count,
            SeasonRewardVisualStateResolver.Resolve(!isOlderSeason, _season.Done, _season.Count, Prefs.ShouldHaveSeasonReward),
            clearProgressText: isOlderSeason);
    }

    /// <summary>
    /// The band is for Hard and above, which relies on the order of the enum. Whatever is not
    /// exactly Hard gets the "very hard" look; for easier levels that is set too, but the band is
    /// hidden.
    /// </summary>
    private void UpdateDifficultyUI()
    {
        Difficulty difficulty = LevelsManager.GetDifficultyOfLevel(Level - 1);
        _difficulty.Object.SetActive(difficulty >= Difficulty.Hard);
        _difficulty.Glaze = difficulty == Difficulty.Hard ? Tokens.Button.Lapis : Tokens.Button.Danger;
        _difficulty.Label.Localize(difficulty == Difficulty.Hard ? LocalizeStringKey.Common.Hard : LocalizeStringKey.Common.VeryHard);
    }

    private void Show()
    {
        HapticController.LevelComplete();
        _sparks.Play();
        _bird.PunchScale(0.06f, 0.5f, vibrato: 1);
        // A replay owes nothing, so this gives 0 and the coins are neither counted nor presented.
        _heldPrize = LevelPrize.PayIfOwed(_coinGrantFlow, _coins.RewardPosition, showLater: true);
        if (_heldPrize > 0)
            _coins.SetScoreWithPositiveFeedback(_heldPrize).OnComplete(() => PresentPrize(animate: true));
        _trophy.SetScoreWithPositiveFeedback(ScoreHandler.GetCurrentLevelScore());
        if (_isCurrentLevel)
            _seasonBar.SetProgressBarWithPositiveFeedback(_season.Done, _season.Count);
    }

    /// <summary>
    /// Clearing the held amount makes a second call harmless, whether the count or the disabling
    /// comes first.
    /// </summary>
    private void PresentPrize(bool animate)
    {
        if (_heldPrize > 0)
            _coinGrantFlow.Present(_heldPrize, _coins.RewardPosition, animate, showToast: false);
        _heldPrize = 0;
    }

    /// <summary>
    /// Shows at most one interstitial per showing of the panel. A tap after that, or when no ad can
    /// be shown, leads straight on.
    /// </summary>
    private void NextClick()
    {
        if (_shownInterstitialAd || !_adManager.CanShowInterstitialAd)
        {
            NextLevel();
            return;
        }

        _shownInterstitialAd = true;
        // NextLevel is passed for all three callbacks, so any of them leads on. If a second one
        // comes while the first is leaving, _goToMenu stops it.
        _adManager.ShowInterstitialAd(NextLevel, NextLevel, NextLevel, forceToShow: true);
    }

    private void NextLevel() => LeaveFor(ViewNames.Home);

    private void LeaveFor(string mainView)
    {
        if (!_goToMenu)
            LeaveForAsync(mainView).Forget();
    }

    /// <summary>
    /// The flag is set before the first await, so a second tap cannot slip in. If Show has already
    /// paid, PayIfOwed finds nothing owed and returns 0.
    /// </summary>
    private async Task LeaveForAsync(string mainView)
    {
        _goToMenu = true;

        // The prize is paid when the panel has finished opening, so a player who leaves sooner is paid here.
        LevelPrize.PayIfOwed(_coinGrantFlow, _coins.RewardPosition, showLater: false);
        Sound.Instance.PlayButton();
        // A null result means that no screen was opened; the flag drops again so that the player
        // can retry.
        _goToMenu = await _uiManager.LeaveFor(mainView) is not null;
    }
}
