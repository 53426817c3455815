namespace Quorvanta.Game.Play;

/// <summary>What every play screen does: start a run, load its level, time it, celebrate its end, and leave on Escape.</summary>
public abstract class BaseMainController : BaseController, IKeyTarget
{
    private const float ParticleDelay = 0.8f;
    private const float EndingPanelDelay = 0.95f;
    private const float LeaveDelay = 0.1f;

    /// <summary>Seconds of play. They stand still while a panel is open.</summary>
    public float TimeOfFinishLevel { get; protected set; }

    public bool IsGameComplete { get; private set; }

    /// <summary>Null when the level could not be loaded.</summary>
    public GameLevel? GameLevel { get; private set; }

    protected GameplaySession Session { get; private set; } = null!;
    protected PlayBoard Board { get; private set; } = null!;

    public void Construct(GameplaySession session) => Session = session;

    /// <summary>True while swipes and hints must be ignored.</summary>
    public abstract bool IsGameFreezing();

    public abstract void BackButtonClicked();

    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape || UiManager.IsPanelShowing || !Object.Interactable)
            return false;
        BackButtonClicked();
        return true;
    }

    /// <summary>The last answer stands. Runs once per level run.</summary>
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

    protected abstract void ShowHowToPlay();

    protected abstract void CalculateScore();

    protected abstract void OnLevelFinished();

    protected abstract void SendStatsToPlayfab();

    protected override void Build() => Board = BuildBoard();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        (Object.Interactable, Object.Alpha) = (true, 1);
        Scenery.Show(Garden.Play);
    }

    protected override void Update()
    {
        if (!UiManager.IsPanelShowing)
            TimeOfFinishLevel += App.Current.Time.Delta;
    }

    protected override void OnDisabled()
    {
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
        if (GameplayDataValidator.TryValidateLevelData(level, LanguageHandler.CurrentLanguage, number, out string error))
        {
            GameLevel = level;
            Board.Wheel.Load(level);
            Board.Grid.Load(level);
            return;
        }

        GameLevel = null;
        if (level is null)
        {
            MyDebug.LogException(
                new InvalidDataException("BaseMainController.HandleCurrentLevel received null gameLevel"),
                $"HandleCurrentLevel failed - gameLevel is null. Current scene: {UiManager.CurrentMain}, "
                + $"Current level: {GameState.CurrentLevel}, Levels type: {GameState.CurrentLevelsType}");
        }
        else
        {
            // In the exception too: the context alone only reaches the crash report, not the log.
            string context = $"Level {number} was rejected before load. {error}";
            MyDebug.LogException(new InvalidDataException($"Gameplay level data validation failed. {context}"), context);
        }

        RunWhileEnabled(LeaveWithProblemAsync);
    }

    /// <summary>The ending stands in the bare garden. Should it not open, the screen stays, with its way back.</summary>
    protected async Task ShowEndingAsync(string viewName, CancellationToken disabled)
    {
        UiView? ending = null;
        try
        {
            ending = await UiManager.ShowPanel(viewName, ShowOrder.STACK);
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

    protected void ResetTimeOfLevel() => Prefs.LevelTimeProgress = TimeOfFinishLevel = 0;

    private async Task LeaveWithProblemAsync(CancellationToken disabled)
    {
        await Wait.Seconds(LeaveDelay, disabled);

        // In this order: opening a screen closes every panel, and the player would never read the toast.
        await UiManager.ShowMain(ViewNames.Home);
        await UiManager.ShowErrorToast(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.GeneralProblemAlert), ShowOrder.STACK);
    }

    private async Task CelebrateAsync(CancellationToken disabled)
    {
        Task ending = Wait.Seconds(ParticleDelay + EndingPanelDelay, disabled);
        await Wait.Seconds(ParticleDelay, disabled);
        Board.Fireworks.Play();
        await ending;

        OnLevelFinished();
        Guard.Run(SendStatsToPlayfab, _ => MyDebug.LogError(">>>>>>>>>>>>>>>>>>> Level not Finished Error by PlayFab"));
        Music.Instance.PlayWinSound();
        ResetTimeOfLevel();
        Object.Interactable = true;
    }
}
