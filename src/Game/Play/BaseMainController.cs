using Quorvanta.Game.Account;

namespace Quorvanta.Game.Play;

/// <summary>What every play screen does: start a run, load its level, time it, celebrate its end, and leave on Escape.</summary>
public abstract class BaseMainController : BaseController, IKeyTarget
{
    protected const float LeaveDelay = 0.1f;

    private const float ParticleDelay = 0.8f;
    private const float EndingPanelDelay = 0.95f;

    /// <summary>Seconds of play. They stand still while a panel is open.</summary>
    public float TimeOfFinishLevel { get; protected set; }

    public bool IsGameComplete { get; protected set; }

    /// <summary>Null when the level could not be loaded.</summary>
    public GameLevel? GameLevel { get; private set; }

    protected GameplaySession Session { get; private set; } = null!;
    protected PlayBoard Board { get; private set; } = null!;

    /// <summary>The run as analytics sees it; null when there is no level.</summary>
    protected ProgressionAttempt? Attempt { get; set; }

    public void Construct(GameplaySession session) => Session = session;

    /// <summary>True while swipes and hints must be ignored.</summary>
    public abstract bool IsGameFreezing();

    public abstract void BackButtonClicked();

    public void AbandonProgressionAttempt(string reason) => Attempt?.Abandon(TimeOfFinishLevel, reason);

    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape || UiManager.IsPanelShowing || !Object.Interactable)
            return false;
        BackButtonClicked();
        return true;
    }

    /// <summary>Ends the level once its last answer is in the grid. Runs once per level run.</summary>
    public virtual void OnComplete()
    {
        if (IsGameComplete)
            return;
        IsGameComplete = true;
        Session.LineDrawer?.CancelCurrentGesture();
        Board.Grid.IsLoaded = Object.Interactable = false;
        CalculateScore();
        RunWhileEnabled(CelebrateAsync);
    }

    protected abstract PlayBoard BuildBoard();

    protected abstract GameLevel? GetCurrentLevel();

    protected virtual void ShowHowToPlay()
    {
    }

    protected abstract void CalculateScore();

    protected abstract void OnLevelFinished();

    protected virtual void SendStatsToPlayfab()
    {
    }

    protected override void Build() => Board = BuildBoard();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        (Object.Interactable, Object.Alpha) = (true, 1);
        Scenery.Show(Garden.Play);
        PlayFabController.OnProgressEntered += LeaveToOtherProgress;
    }

    protected override void Update()
    {
        if (!UiManager.IsPanelShowing)
            TimeOfFinishLevel += App.Current.Time.Delta;
    }

    protected override void OnDisabled()
    {
        PlayFabController.OnProgressEntered -= LeaveToOtherProgress;
        Session.Deactivate(this);
        base.OnDisabled();
    }

    protected void BaseInitialize()
    {
        Session.Activate(this);
        TimeOfFinishLevel = 0;
        IsGameComplete = false;
        ShowHowToPlay();
        Music.Instance.Play(Music.Type.InGame);
        Music.Instance.FadeVolume();
    }

    protected virtual void HandleCurrentLevel()
    {
        int number = GameState.CurrentLevel + 1;
        GameLevel? level = GetCurrentLevel();
        if (TryLoadLevel(level, number, out string error))
            return;

        if (level is null)
        {
            MyDebug.LogException(
                new InvalidDataException("BaseMainController.HandleCurrentLevel received null gameLevel"),
                $"HandleCurrentLevel failed - gameLevel is null. Current scene: {UiManager.CurrentMain}, "
                + $"Current level: {GameState.CurrentLevel}, Levels type: {GameState.CurrentLevelsType}");
        }
        else
        {
            // The context goes into the exception's message too: passed on its own, it reaches only the crash report, not the log.
            string context = $"Level {number} was rejected before load. {error}";
            MyDebug.LogException(new InvalidDataException($"Gameplay level data validation failed. {context}"), context);
        }

        LeaveWithProblem(ViewNames.Home, LeaveDelay);
    }

    /// <summary>Puts the level on the board, if it can be played to its end.</summary>
    protected bool TryLoadLevel(GameLevel? level, int? expectedNumber, out string error)
    {
        GameLevel = null;
        if (!GameplayDataValidator.TryValidateLevelData(level, LanguageHandler.CurrentLanguage, expectedNumber, out error))
            return false;

        GameLevel = level;
        Board.Wheel.Load(level);
        Board.Grid.Load(level);
        return true;
    }

    /// <summary>
    /// Opens the ending panel and fades the play screen out. If the panel cannot open, the screen and its back button stay.
    /// </summary>
    protected async Task ShowEndingAsync(string viewName, ShowOrder showOrder, CancellationToken disabled)
    {
        UiView? ending = null;
        try
        {
            ending = await UiManager.ShowPanel(viewName, showOrder);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            MyDebug.LogException(e);
        }

        if (ending is null)
            MyDebug.LogError(">>>>>>>>>>>>>>>>>>> Level not Finished Error by Dialog");
        else
            _ = Object.FadeTo(0, Tokens.Motion.SceneFade.Seconds, Tokens.Motion.SceneFade.Ease).BoundTo(disabled);
    }

    protected void ResetTimeOfLevel() => TimeOfFinishLevel = 0;

    protected void LeaveWithProblem(string mainView, float afterSeconds) => RunWhileEnabled(async disabled =>
    {
        await Wait.Seconds(afterSeconds, disabled);

        // In this order: opening a screen closes every panel, and the player would never read the toast.
        await UiManager.LeaveFor(mainView);
        await UiManager.ShowErrorToast(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.GeneralProblemAlert));
    });

    private async Task CelebrateAsync(CancellationToken disabled)
    {
        Task ending = Wait.Seconds(ParticleDelay + EndingPanelDelay, disabled);
        await Wait.Seconds(ParticleDelay, disabled);
        Board.Fireworks.Play();
        Music.Instance.PlayWinSound(afterSeconds: EndingPanelDelay);
        await ending;

        OnLevelFinished();
        Guard.Run(SendStatsToPlayfab, _ => MyDebug.LogError(">>>>>>>>>>>>>>>>>>> Level not Finished Error by PlayFab"));
        ResetTimeOfLevel();
        Object.Interactable = true;
    }

    private void LeaveToOtherProgress() => AbandonProgressionAttempt("back_to_menu");
}
