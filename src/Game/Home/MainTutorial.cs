namespace Quorvanta.Game.Home;

/// <summary>
/// The view "HomeTutorial": a few words about one button, which stands above the scrim meanwhile. A tap anywhere ends it.
/// </summary>
public sealed class MainTutorial : Component, IFlowPhase
{
    // Over the letter plate, clear of the grid in which the button lies.
    private const float RewardHintBoxPosition = 450;

    private IUiManager _uiManager = null!;
    private SceneObject _lesson = null!;
    private SpeechCard _card = null!;
    private SceneObject? _spot;

    private HomeMenu? Menu => _uiManager.CurrentMainView?.Object.Find<HomeMenu>();

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void ChangePhase(string phaseName)
    {
        switch (phaseName)
        {
            case "MonthlyChallenge":
                Say(LocalizeStringKey.Tutorial.HomeDailyChallengeTutorial);

                // This button is nearly as wide as the stage, so it gets only a ring: a pointing hand would find no room beside it.
                PointAt(Menu?.ChallengePlace)?.AddRing(Outline.Rounded(Tokens.Radius.Card));
                Prefs.SeenHomeDailyChallengeTutorial = true;
                break;
            case "Profile":
                Say(LocalizeStringKey.Tutorial.HomeProfileButtonTutorial);
                PointAt(Menu?.ProfilePlace)?.Add(new Spotlight(Outline.Pill));
                Prefs.SeenHomeProfileButtonTutorial = true;
                break;
            case "RvHint":
                Say(LocalizeStringKey.Tutorial.UnlockLetterButtonDescription, RewardHintBoxPosition);
                Prefs.SeenRewardAdHintTutorial = true;
                break;
        }
    }

    /// <summary>Lifts the home button that the phase points at. The button of "RvHint" lifts itself.</summary>
    public void SetLayerSetting(string phaseName, int layer, int order) => _card.Target?.Sorting = new Sorting(layer, order);

    public void HideTutorial() => Object.Get<UiView>().Hide();

    protected override void Build()
    {
        var view = Object.Get<UiPanel>();
        view.BackButton = Object.AddScrim().Add(new Button { TakesFocus = false }).OnTapped(HideTutorial);
        view.IgnoreDoubleClickWhenShowing();

        _lesson = Object.AddChild("Lesson").Stretch();
        _lesson.Add<FadeUiAnimation>();
        _card = Object.AddSpeechCard("Card");
        _card.Message.Color = Tokens.Color.Ink;
        _card.Message.Font = Tokens.Font.Bold;
        _card.Message.Size = Tokens.Type.ButtonSmall.Size;
        _card.Object.Add<RiseUiAnimation>();
    }

    // The button may still be sliding in.
    protected override void LateUpdate() => FollowButton();

    protected override void OnDisabled() => StopPointing();

    private void Say(LocalizeKey message, float y = 0)
    {
        StopPointing();
        _card.Message.Localize(message);
        _card.Object.Position = new Vector2(0, y);
    }

    /// <summary>
    /// Points the card at a button. Returns an object of the button's size that lies behind it, to hold a
    /// highlight; null when the button is missing or hidden.
    /// </summary>
    private SceneObject? PointAt(SceneObject? button)
    {
        if (button is not { ActiveInHierarchy: true })
            return null;

        _card.Target = button;
        _spot = _lesson.AddChild("Spot");
        FollowButton();
        return _spot;
    }

    private void FollowButton()
    {
        if (_spot is not null && _card.Target is { IsDestroyed: false } button)
            (_spot.Size, _spot.WorldPosition) = (button.Size, button.WorldCentre);
    }

    private void StopPointing()
    {
        _card.Target?.Sorting = null;
        _card.Target = null;
        _spot?.Destroy();
        _spot = null;
    }
}
