/*
 * Builds the settings as four sections and shows either the three for players or the one for
 * developers, as Prefs.IsDeveloper says. Build makes them once and registers Show, which brings
 * them up to date at each showing. The sound and music switches feed DeveloperGesture, which turns
 * developer mode on, and repeated taps on the leave button turn it off. As a flow phase the panel
 * can also open the login panel above itself.
 */
using Quorvanta.Game.Developer;

namespace Quorvanta.Game.Options;

/// <summary>The view "Settings". In developer mode the developers' switches take the place of the player's.</summary>
public sealed class SettingPanel : Component, IFlowPhase
{
    private const int TapsToLeaveDeveloperMode = 5;
    private const float SwapSeconds = 0.5f;

    private readonly DeveloperGesture _gesture = new();
    private IUiManager _uiManager = null!;
    private SceneObject _choices = null!;
    private SceneObject _account = null!;
    private ContactLinks _contacts = null!;
    private SceneObject _developerTools = null!;
    /// <summary>
    /// Taps still needed to leave developer mode. Show does not refill it, so taps add up over
    /// several showings of the panel.
    /// </summary>
    private int _developmentTapCount = TapsToLeaveDeveloperMode;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void ChangePhase(string phaseName)
    {
        // Other phase names are ignored.
        if (phaseName == "login")
            RunWhileAlive(OpenLoginAsync);
    }

    /// <summary>
    /// Does nothing, so the values passed in leave the panel's layer and order as they are.
    /// </summary>
    public void SetLayerSetting(string phaseName, int layer, int order)
    {
    }

    protected override void Build()
    {
        SceneObject content = Object.AddPanel("SETTINGS/TITLE").Content;
        content.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        _choices = AddChoices(content);
        _account = content.AddChild("Section-Account").Add<SaveGameEntry>().Object;
        _contacts = content.AddChild("Section-Social").Add<ContactLinks>();
        _developerTools = AddDeveloperTools(content);

        content.AddLabel("Version", null, Tokens.Type.Small, Tokens.Color.InkSoft)
            .Localize(LocalizeStringKey.Popup.Version, App.Current.Version);

        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Showing, Show);
    }

    private void Show()
    {
        // Taps from an earlier showing must not count towards the gesture.
        _gesture.Reset();
        _contacts.Refresh();
        CheckDeveloperMode(animate: false);
    }

    // The flow sets its phase before the settings are shown. The login panel waits for them, so that it lies on top.
    private async Task OpenLoginAsync(CancellationToken destroyed)
    {
        // The token ends the wait if the panel is destroyed before it has opened.
        await Wait.Until(() => Object.Get<UiView>().IsOpen, destroyed);
        await _uiManager.ShowPanel(ViewNames.LoginPanel, ShowOrder.OVERRIDE_CURRENT);
    }

    private SceneObject AddChoices(SceneObject content)
    {
        SettingRows rows = content.AddChild("Section-Choices").Add<SettingRows>();
        // Every change of the switch counts as a tap, whichever way it goes. Seven sound taps and
        // four music taps do not complete the gesture; the next sound tap then starts the count
        // anew.
        rows.AddSwitch<ButtonSoundToggle>("Sound", Icons.Sound, "SETTINGS/SOUND").ValueChanged += _ => _gesture.TapSound();
        rows.AddSwitch<ButtonMusicToggle>("Music", Icons.Music, "SETTINGS/MUSIC").ValueChanged += _ =>
        {
            if (_gesture.TapMusic())
                SetDeveloperMode(true);
        };

        // Tested once, in Build: without a vibrator service the switch is not made at all.
        if (App.Current.Services?.GetService(typeof(IVibrator)) is not null)
            rows.AddSwitch<ButtonHapticToggle>("Vibration", Icons.Vibration, "SETTINGS/VIBRATION");

        // The comparison with true also turns away a missing HomeConfig.
        if (RemoteConfigController.Instance.HomeConfig?.Languages.IsButtonEnable == true)
        {
            FaceButton language = rows.AddButton("Language", Icons.Language, "SETTINGS/LANGUAGE", Icons.CaretDown);
            // Falls back to CurrentLanguage itself when no model is found for it.
            language.Label.Localize(() =>
                LanguageHandler.GetLanguageModelByLanguage(LanguageHandler.CurrentLanguage)?.Name ?? LanguageHandler.CurrentLanguage);
            language.Object.Add(new ButtonOpenPanel(ViewNames.SelectLanguage));
        }

        return rows.Object;
    }

    private SceneObject AddDeveloperTools(SceneObject content)
    {
        SettingRows rows = content.AddChild("Section-Developer").Add<SettingRows>();
        rows.AddSwitch<VerboseLogTBtn>("VerboseLog", Icons.Document, "SETTINGS/DEVELOPER/VERBOSE_LOG");
        rows.AddSwitch<SpinnerDevToggle>("SpinnerInDevMode", Icons.Wheel, "SETTINGS/DEVELOPER/WHEEL");
        AddTool("Console", Icons.Eye, "SETTINGS/DEVELOPER/CONSOLE", Icons.CaretNext,
            () => DebuggerController.Instance.ToggleShowConsoleStatus());
        AddTool("Development", Icons.SignOut, "SETTINGS/DEVELOPER/LEAVE", Icons.Tap, OnDevelopmentTapped);
        return rows.Object;

        void AddTool(string name, Icon sign, LocalizeKey title, Icon icon, Action onTapped) =>
            rows.AddButton(name, sign, title, icon, onTapped).Sized(Tokens.Size.ToggleWidth, Tokens.Size.ToggleHeight);
    }

    private void OnDevelopmentTapped()
    {
        // From a full count of five, four taps return here with 4, 3, 2 and 1 left, and the fifth
        // goes on.
        if (--_developmentTapCount > 0)
            return;
        _developmentTapCount = TapsToLeaveDeveloperMode;
        SetDeveloperMode(false);
    }

    private void SetDeveloperMode(bool isOn)
    {
        // Without this return, the sections would be animated into the state they are already in.
        if (Prefs.IsDeveloper == isOn)
            return;
        Prefs.IsDeveloper = isOn;
        CheckDeveloperMode(animate: true);
    }

    private void CheckDeveloperMode(bool animate)
    {
        bool isDeveloper = Prefs.IsDeveloper;
        SetSectionActive(_developerTools, isDeveloper, animate);
        SetSectionActive(_choices, !isDeveloper, animate);
        SetSectionActive(_account, !isDeveloper, animate);
        SetSectionActive(_contacts.Object, !isDeveloper, animate);
    }

    /// <summary>Animated, what leaves shrinks at once, and what comes bounces in after it.</summary>
    private void SetSectionActive(SceneObject section, bool active, bool animate)
    {
        // A tween left from an earlier swap would go on changing the scale, and its completion
        // could hide a section that has just been shown.
        section.KillTweens();
        if (!animate)
        {
            // A section that left with an animation still has a width scale of 0, so it must be
            // made whole before it is shown again.
            section.Scale = Vector2.One;
            section.SetActive(active);
        }
        else if (active)
        {
            // The wait is as long as the shrinking of the leaving sections, so the swap takes 0.5
            // seconds for each half and one second in all.
            Timer.Schedule(this, SwapSeconds, () =>
            {
                // Flattened before it is activated, so that the section does not appear at full
                // width for a moment.
                section.Scale = new Vector2(0, 1);
                section.SetActive(true);
                section.ScaleXTo(1, SwapSeconds, Ease.OutBounce).BoundTo(WhileEnabled);
            });
        }
        else
        {
            // Deactivated only at the end, because an inactive section could not be seen
            // shrinking.
            section.ScaleXTo(0, SwapSeconds, Ease.InBack).BoundTo(WhileEnabled).OnComplete(() => section.SetActive(false));
        }
    }
}
