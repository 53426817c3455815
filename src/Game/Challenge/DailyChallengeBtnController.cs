/*
 * Draws the home screen's challenge button and decides what a tap on it does. CheckAvailability
 * turns the player's level, the remote configuration and a due update into one state, which
 * Refresh uses for the look and Open for the action. Refresh runs when the button is enabled and
 * when the app regains focus; if the challenge is open, it also starts the loading of the star
 * count. Open checks anew, so a tap follows the state of that moment and not the one last drawn.
 */
using Quorvanta.Game.Challenge.Rules;

namespace Quorvanta.Game.Challenge;

/// <summary>
/// The home screen's way into the challenge. It shows the month's stars, or stays locked and says why when it is clicked.
/// </summary>
public sealed class DailyChallengeBtnController : Component
{
    private const float SignSize = 104;
    private const float TextStart = 150;
    private const float ProgressWidth = 230;

    private IUiManager _uiManager = null!;
    private IMonthlyChallengeService _service = null!;
    private SceneObject _sign = null!;
    private SceneObject _lockOverlay = null!;
    private Text _title = null!;
    private SceneObject _progress = null!;
    private Text _progressText = null!;

    /// <summary>
    /// The reason why a tap does not lead to the calendar. None means that it does.
    /// </summary>
    private enum ErrorTypes { None, LevelIsNotReached, DailyChallengeIsNotAvailable, NeedToUpdate }

    private static RemoteConfigController Config => RemoteConfigController.Instance;

    private static int MinLevel => Config.LevelsInfoConfig.MinLevelToUnlockDailyChallenge;

    /// <summary>
    /// Null when there is no update configuration, when it sets no requirement for this version, or
    /// when the update is not yet due.
    /// </summary>
    private static UpdateConfig? DueUpdate =>
        Config.UpdateConfig is { } update && update.TryGetUpdateRequirement(App.Current.Version, out _, out bool isDue) && isDue
            ? update
            : null;

    /// <summary>
    /// Two switches must both be on: the one for the whole feature and the one of the track that
    /// the validated configuration resolves to.
    /// </summary>
    private static bool IsSwitchedOn => Config.MonthlyChallengeConfig.IsEnabled
        && RemoteConfigMonthlyChallengeConfigProvider.ResolveTrack(
            App.Shared<RemoteConfigMonthlyChallengeConfigProvider>().GetValidatedConfig()).IsEnabled;

    /// <summary>Whether the challenge is open to the player, so that a prompt may point at its button.</summary>
    public static bool CanShowDcButton() =>
        IsSwitchedOn && GameState.UnlockedLevel >= MinLevel
        && LevelsManager.Instance.IsAnyLevelAvailableForToday();

    public void Construct(IUiManager uiManager, IMonthlyChallengeService service) => (_uiManager, _service) = (uiManager, service);

    protected override void Build()
    {
        SceneObject card = Object.AddTapArea("Challenge", Outline.Rounded(Tokens.Radius.Card), onTapped: Open).Stretch().Body;
        card.Add<Painted>().Painting = Face.Card(Tokens.Radius.Card);
        // The sign and the lock share one place, and Refresh shows one of the two.
        _sign = card.AddMedallion(Icons.Calendar, SignSize, ButtonLook.Season).At(Anchor.Start, 80, -2).Object;
        _lockOverlay = card.AddMedallion(Icons.Lock, SignSize, ButtonLook.Locked).At(Anchor.Start, 80, -2).Object;
        _title = card.AddLabel("Title", "CHALLENGE/TITLE", Tokens.Type.ButtonSmall, alignment: TextAlignment.Start)
            .Stretch(TextStart, 18, ProgressWidth + Tokens.Space.L, 70);
        card.AddLabel("Invitation", "CHALLENGE/HOME/INVITATION", Tokens.Type.Label, Tokens.Color.InkSoft, TextAlignment.Start)
            .Stretch(TextStart, 80, ProgressWidth + Tokens.Space.L, 22);

        _progress = card.AddInset("Progress", ProgressWidth, 84).Pivoted(Anchor.End).At(Anchor.End, -Tokens.Space.M);
        _progress.AddPicture("star-full", 64).At(Anchor.Start, 44);
        _progressText = _progress.AddLabel("Stars", null, Tokens.Type.Number with { Size = Tokens.Type.Body.Size })
            .Stretch(start: 78, end: Tokens.Space.Xs);
    }

    // The lock is set in this very frame: hidden a frame later, it would flash at every return to the home screen.
    protected override void OnEnabled() => Refresh();

    // Another month may have begun.
    protected override void OnApplicationFocus(bool focused)
    {
        if (focused)
            Refresh();
    }

    private void Refresh()
    {
        ErrorTypes error = CheckAvailability();
        // A due update does not count as locked: the card keeps its open look without the star
        // count, and a tap offers the update.
        bool isLocked = error is ErrorTypes.LevelIsNotReached or ErrorTypes.DailyChallengeIsNotAvailable;
        _lockOverlay.SetActive(isLocked);
        _sign.SetActive(!isLocked);
        _title.Color = isLocked ? Tokens.Color.InkSoft : Tokens.Color.Ink;
        _progress.SetActive(error == ErrorTypes.None);
        // The service is asked for the month only when the challenge is open.
        if (error == ErrorTypes.None)
            RunWhileEnabled(UpdateButtonViewAsync);
    }

    /// <summary>
    /// The first match decides, so a player below the level is told about the level even when the
    /// challenge is switched off. CanShowDcButton repeats the first two checks, so at the end it
    /// can fail only because no level is available for today, which also counts as not available.
    /// </summary>
    private static ErrorTypes CheckAvailability() =>
        GameState.UnlockedLevel < MinLevel ? ErrorTypes.LevelIsNotReached
        : !IsSwitchedOn ? ErrorTypes.DailyChallengeIsNotAvailable
        : DueUpdate is not null ? ErrorTypes.NeedToUpdate
        : CanShowDcButton() ? ErrorTypes.None
        : ErrorTypes.DailyChallengeIsNotAvailable;

    /// <summary>
    /// Shows the month's stars. Asking the service for them also ends and pays an attempt that a closed game left running.
    /// </summary>
    private async Task UpdateButtonViewAsync(CancellationToken disabled)
    {
        // The saved record is read a frame later, so that it does not delay the home screen's first frame.
        await Wait.NextFrame(disabled);
        // A failure costs the star count alone: it is logged and the inset is hidden, while the
        // button still opens the calendar.
        Guard.Run(
            () =>
            {
                MonthlyChallengePanelModel month = _service.GetPanelModel(0);
                _progressText.Localize(LocalizeStringKey.Common.ProgressFormat, month.StarCount, month.MaxStars);
            },
            failure =>
            {
                MyDebug.LogError($"Monthly challenge button progress failed: {failure}", "UpdateButtonView");
                _progress.SetActive(false);
            });
    }

    /// <summary>
    /// The toast names the level before the required one: with a minimum of 10 it speaks of level
    /// 9. DueUpdate is read a second time for the offer, and the NeedToUpdate case is what vouches
    /// for its not being null.
    /// </summary>
    private void Open() => (CheckAvailability() switch
    {
        ErrorTypes.LevelIsNotReached => _uiManager.ShowErrorToast(
            LocalizationUtils.GetLocalizedStringWithParameters(
                LocalizeStringKey.Alert.DailyChallengeReachLevelAlert, LocalizationUtils.LevelName(MinLevel - 1))),
        ErrorTypes.DailyChallengeIsNotAvailable => _uiManager.ShowErrorToast(
            LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.DailyChallengeNotAvailableAlert)),
        ErrorTypes.NeedToUpdate => OfferUpdateAsync(DueUpdate!),
        _ => _uiManager.OpenAsync(ViewNames.DailyStreak),
    }).Forget();

    private async Task OfferUpdateAsync(UpdateConfig update)
    {
        // Without a view there is nothing to fill, and the offer is dropped silently.
        UiView? message = await _uiManager.ShowPanel(ViewNames.Message, ShowOrder.OVERRIDE_CURRENT);
        message?.Object.Get<MessagePanel>()
            .Initialize(AppUpdate.Message(isForced: false), () => AppUpdate.OpenStore(_uiManager, update), exitButtonExist: true);
    }
}
