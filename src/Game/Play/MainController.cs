using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play.Ending;
using Quorvanta.Game.Play.Extras;
using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Hints;
using Quorvanta.Game.Play.Tutorials;

namespace Quorvanta.Game.Play;

/// <summary>The view "Main": one run through a numbered level, and the bookkeeping before and after it.</summary>
public sealed class MainController : BaseMainController
{
    private ICoinGrantFlow _coinGrantFlow = null!;
    private UiButtons _uiButtons = null!;
    private HandTutorial _handTutorial = null!;
    private int _level;
    private bool _keepsProgress;

    public void Construct(ICoinGrantFlow coinGrantFlow) => _coinGrantFlow = coinGrantFlow;

    public override bool IsGameFreezing() => false;

    public override void OnComplete()
    {
        if (IsGameComplete)
            return;
        Attempt?.Complete(TimeOfFinishLevel);
        Prefs.HintsUsed = 0;
        LevelUnlocker.CheckUnlock();
        base.OnComplete();

        // Now, not only when the ending opens: a game closed before that must not hand this level's time to the next.
        Prefs.LevelTimeProgress = 0;
        Prefs.CompletedLevel = true;
        FlowDirector.SetGate(GateState.GameEnd);
        UiManager.CurrentPanelView?.Object.Find<GameplayTutorial>()?.ChangePhase(Phase.None);
    }

    public override void BackButtonClicked()
    {
        Leave("back_to_menu");
        _uiButtons.PlayOutro();
        Sound.Instance.PlayButton();
        UiManager.ShowMain(ViewNames.Home).Forget();
    }

    /// <summary>Keeps the time played, and reports the run as given up. The screen stays.</summary>
    public void Leave(string reason)
    {
        if (IsGameComplete)
            return;
        Prefs.LevelTimeProgress = TimeOfFinishLevel;
        AbandonProgressionAttempt(reason);
    }

    protected override PlayBoard BuildBoard() => PlayBoard.AddTo(Object, voices => new MainWordRegion(voices));

    protected override void Build()
    {
        base.Build();
        Object.Add<RewardAdHintHandler>();
        Object.AddBand("LevelTitle", null, height: 92).At(Anchor.Top, 0, UiButtons.TopLine).Object.Add<LevelContentController>();
        _uiButtons = Object.AddChild("Buttons").Stretch().Add(new UiButtons(BackButtonClicked));
        Object.Add(new MainExtraWord(_uiButtons.ExtraWordButton));
        _handTutorial = Object.AddChild("HandTutorial").Stretch().Add<HandTutorial>();
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Shown, Initialize);
    }

    protected override GameLevel? GetCurrentLevel() => LevelsManager.Instance.GetMainLevel(_level);

    protected override void ShowHowToPlay() => _handTutorial.Initialize();

    protected override void CalculateScore()
    {
        ScoreHandler.FinalizeNormalGameplayScore();
        ScoreHandler.AddCurrentScoreToTotal();
        if (_keepsProgress)
            ScoreHandler.ResetLastLevelScore();
    }

    protected override void OnLevelFinished() => RunWhileEnabled(disabled => ShowEndingAsync(ViewNames.Win, ShowOrder.STACK, disabled));

    protected override void SendStatsToPlayfab() => PlayFabController.UpdatePlayerLevel();

    protected override void OnApplicationQuit() => Leave("app_closed");

    private void Initialize()
    {
        GameState.CurrentLevelsType = GameState.LevelsType.Normal;
        PayOwedPrize();
        BaseInitialize();
        TimeOfFinishLevel = Prefs.LevelTimeProgress;
        _level = GameState.CurrentLevel;
        _keepsProgress = LevelInPlay.KeepsProgress;
        Prefs.CompletedLevel = false;

        HandleCurrentLevel();
        Prefs.LastPlayedLevel = _level;
        Attempt = GameLevel is null ? null
            : new ProgressionAttempt(LanguageHandler.GetAnalyticsMainLevel(GameLevel.LevelNumber), GameLevel, TimeOfFinishLevel);
        _uiButtons.PlayIntro();
        FlowDirector.SetGate(GateState.GameStart);
        Prefs.SetPlayedGame();

        // Last: saved letters may complete the level, and everything above must have happened before it ends.
        Board.Grid.CheckGameComplete();
    }

    /// <summary>Pays a level's prize if the game was closed between its last answer and the ending panel, which normally pays it.</summary>
    private void PayOwedPrize() => LevelPrize.PayIfOwed(_coinGrantFlow, origin: null, showLater: false);
}
