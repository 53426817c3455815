/*
 * Teaches one button of the play screen at a time by laying a clickable copy of it, with a speech
 * card, over a dimmed screen. ChangePhase ends the lesson in progress, builds the next with
 * TryShowLesson, reports both to analytics and marks the new phase as seen. A click on the copy or
 * on the scrim goes through CloseTutorial back to ChangePhase with None, which hides the view.
 * OnViewState reads _currentPhase when the view opens, so the phase has to be set before then.
 */
using Quorvanta.Game.Economy;
using R3;

namespace Quorvanta.Game.Play.Tutorials;

/// <summary>The view "TutorialPanel": it dims the play screen and explains one button, once per installation.</summary>
public sealed class GameplayTutorial : Component, IFlowPhase
{
    private const string TutorialName = "gameplay";

    private IUiManager _uiManager = null!;
    private GameplaySession _session = null!;
    private UiPanel _view = null!;
    private SceneObject _lesson = null!;
    private SpeechCard _card = null!;
    private Phase _currentPhase;

    /// <summary>
    /// Analytics gets the phase in lower case, as in "specialreward", while the seen flag is stored
    /// under the name as declared, "SpecialReward".
    /// </summary>
    private string Step => _currentPhase.ToString().ToLowerInvariant();

    public void Construct(IUiManager uiManager, GameplaySession session) => (_uiManager, _session) = (uiManager, session);

    public void ChangePhase(string phaseName)
    {
        // A failed parse leaves phase at None, so an unknown name still runs on and closes
        // whatever lesson is open.
        if (!Enum.TryParse(phaseName, ignoreCase: true, out Phase phase))
            MyDebug.LogWarning($"Unknown gameplay tutorial phase '{phaseName}'.");
        ChangePhase(phase);
    }

    public void ChangePhase(Phase phase)
    {
        // Reported before _currentPhase is overwritten, because Step is derived from it.
        if (_currentPhase != Phase.None)
            ProductAnalytics.TrackTutorialCompleted(TutorialName, Step, LevelInPlay.AnalyticsType, LevelInPlay.AnalyticsId);
        // The seen check stands before TryShowLesson, so a seen phase builds nothing. A phase
        // without a lesson, such as AskFriends, falls back to None and is not marked as seen.
        _currentPhase = phase != Phase.None && !Prefs.GetSeenTutorial(phase.ToString()) && TryShowLesson(phase) ? phase : Phase.None;
        if (_currentPhase == Phase.None)
        {
            if (_view.IsOpen)
                _view.Hide();
            return;
        }

        ProductAnalytics.TrackTutorialStarted(TutorialName, Step, LevelInPlay.AnalyticsType, LevelInPlay.AnalyticsId);
        // Stored when the lesson is shown, not when it is closed, so leaving it midway does not
        // bring it back.
        Prefs.SetSeenTutorial(phase.ToString());
    }

    /// <summary>Nothing needs lifting: the panel has its own copy of the button.</summary>
    public void SetLayerSetting(string phaseName, int layer, int order)
    {
    }

    protected override void Build()
    {
        _view = Object.Get<UiPanel>();
        // Added before the lesson and the card, so that it lies behind them and the copied button
        // gets its own clicks.
        SceneObject scrim = Object.AddScrim();
        scrim.Name = "Button-FullScreen-Close";
        _view.BackButton = scrim.Add(new Button { TakesFocus = false });
        _view.BackButton.Clicked += CloseTutorial;
        _lesson = Object.AddChild("Lesson").Stretch();
        _lesson.Add<FadeUiAnimation>();
        _card = Object.AddSpeechCard("Card");
        _card.Object.Add(new FadeUiAnimation { DelayToShow = 0.15f });
        _view.IgnoreDoubleClickWhenShowing();
        _view.OnStateChanged.Subscribe(OnViewState).RegisterTo(WhileAlive);
    }

    private void OnViewState(DisplayableLayoutStateEnum state)
    {
        // Opened for a lesson that has been seen: there would be a dim screen with nothing on it.
        if (state == DisplayableLayoutStateEnum.Showing && _currentPhase == Phase.None)
            _view.HideImmediately();

        // The video button's lesson is the last that a level brings, so from that level on the view is unloaded after use.
        bool isLastLesson = GameState.CurrentLevel + 1 >= RemoteConfigController.Instance.AdsConfig.LevelToShowRewardedVideo;
        // With the setting at 10, isLastLesson holds from CurrentLevel 9 on.
        if (state == DisplayableLayoutStateEnum.Hidden && isLastLesson)
            RunWhileAlive(UnloadAsync);
    }

    private async Task UnloadAsync(CancellationToken destroyed)
    {
        // The view may be opened again during this frame, so its state is checked once more before
        // it is unloaded.
        await Wait.NextFrame(destroyed);
        if (!_view.IsOpen)
            _uiManager.UnloadView(_view.ViewName);
    }

    /// <summary>False for the phases whose buttons the play screen does not have.</summary>
    private bool TryShowLesson(Phase phase)
    {
        _lesson.DestroyChildren();
        (TapArea? copy, LocalizeKey title, LocalizeKey message) = phase switch
        {
            Phase.Shuffle => Lesson(_lesson.AddShuffleButton(), "TUTORIAL/SHUFFLE/TITLE", "TUTORIAL/SHUFFLE/DESC"),
            Phase.ExtraWord =>
                Lesson(_lesson.AddExtraWordButton(), "GAMEPLAY/EXTRA/TITLE", LocalizeStringKey.Tutorial.ExtraWordButtonDescription),
            Phase.Hint => Lesson(_lesson.AddHintButton(), "TUTORIAL/HINT/TITLE", "TUTORIAL/HINT/DESC"),
            Phase.SpecialReward => Lesson(_lesson.AddSpecialRewardButton(), "TUTORIAL/VIDEO/TITLE", "TUTORIAL/VIDEO/DESC"),
            Phase.Shop => Lesson(CoinCounter.AddTo(_lesson), "TUTORIAL/SHOP/TITLE", "TUTORIAL/SHOP/DESC"),
            _ => default,
        };
        if (copy is null)
            return false;

        if (copy is Chip chip)
            chip.ShowsPlus = chip.IsButton = true;
        if (phase == Phase.Hint && Prefs.FreeRewardHint > 0)
            copy.Body.AddPill("Price").Label.Localize(LocalizeStringKey.Common.Free);
        // The copied shuffle button really shuffles. This handler is added before CloseTutorial
        // and so runs first.
        if (phase == Phase.Shuffle)
            copy.Button.Clicked += () => _session.Pan?.Shuffle();
        copy.Button.Clicked += CloseTutorial;
        copy.Object.Add(new Spotlight(copy is Chip ? Outline.Pill : Outline.Scalloped));
        _card.Title.Localize(title);
        _card.Message.Localize(message);
        _card.Target = copy.Object;
        return true;

        static (TapArea?, LocalizeKey, LocalizeKey) Lesson(TapArea copy, LocalizeKey title, LocalizeKey message) => (copy, title, message);
    }

    private void CloseTutorial()
    {
        Sound.Instance.PlayButton();
        ChangePhase(Phase.None);
    }
}
