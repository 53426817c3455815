using Quorvanta.Game.Economy;
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Account;

/// <summary>
/// The view "LoadLevel": offers the progress that an account holds. A standard offer is carried out here. For a switch of accounts and
/// for a mandatory restore the offer's callbacks decide, and store the progress together with what they change.
/// </summary>
public sealed class LoadLevelPanel : Component, ILoadLevelPanel
{
    private const float TwinWidth = 376;

    private IUiManager _uiManager = null!;
    private IFlowSetter _flowSetter = null!;
    private UiView _view = null!;
    private FaceButton _close = null!;
    private Text _description = null!;
    private Text _level = null!;
    private Text _coins = null!;
    private FaceButton _yes = null!;
    private FaceButton _no = null!;
    private FaceButton _never = null!;
    private LevelToRetrieveModel? _offer;
    private GameState.LevelsType _levelsType;
    private bool _isDeciding;

    private ProgressRecoveryMode Mode => _offer?.RecoveryMode ?? ProgressRecoveryMode.Standard;

    private bool CanAnswer => _view.IsOpen && !_isDeciding;

    public void Construct(IUiManager uiManager, IFlowSetter flowSetter) => (_uiManager, _flowSetter) = (uiManager, flowSetter);

    public void SetServerStat(LevelToRetrieveModel levelToRetrieve)
    {
        _offer = levelToRetrieve is { RecoveryMode: ProgressRecoveryMode.Standard, ConfirmRequested: not null, RejectRequested: not null }
            ? levelToRetrieve with { RecoveryMode = ProgressRecoveryMode.AccountSwitch }
            : levelToRetrieve;
        _description.Localize(Mode switch
        {
            ProgressRecoveryMode.AccountSwitch => "ACCOUNT/RESTORE/DESC_SWITCH",
            ProgressRecoveryMode.MandatoryStartup => "ACCOUNT/RESTORE/DESC_MANDATORY",
            _ => "ACCOUNT/RESTORE/DESC",
        });

        int language = LanguageHandler.SupportedLanguages.ToList().IndexOf(LanguageHandler.CurrentLanguage);

        // The wallet holds the account's coins already, unless the account is another one, or has not told them.
        int coins = Mode == ProgressRecoveryMode.AccountSwitch ? _offer.Coins
            : PlayFabController.IsCoinBalanceReadyForActiveAccount ? CurrencyController.GetBalance() : -1;

        // A yes leaves the player the higher level, unless the account is another one.
        int level = _offer.Levels.ElementAtOrDefault(language);
        if (Mode != ProgressRecoveryMode.AccountSwitch)
            level = Math.Max(level, GameState.UnlockedLevel);

        // Once the last level is won, the stored level lies one past it. While a language's packs are loading there is no last level.
        int last = LevelsManager.Instance.GetLastLevelNumber();
        _level.Value = LevelName(last < 0 ? level : Math.Min(level, last));
        _coins.Value = $"{AddDividerToNumber(coins)} <sprite index=0>";
        _coins.Object.Parent!.SetActive(coins >= 0);

        _no.Object.Parent!.SetActive(Mode != ProgressRecoveryMode.MandatoryStartup);
        _never.Object.SetActive(Mode == ProgressRecoveryMode.Standard);
        _close.Object.SetActive(Mode != ProgressRecoveryMode.MandatoryStartup);
        SetDeciding(null);
        if (Mode == ProgressRecoveryMode.Standard)
            PlayFabController.GetPlayerAccountInfo();
    }

    /// <summary>Closing refuses an offered switch of accounts. A mandatory restore can be closed only after it has failed.</summary>
    public void ClosePanel()
    {
        if (Mode == ProgressRecoveryMode.AccountSwitch)
            DecideAsync(restore: false).Forget();
        else if (CanAnswer && _close.Object.ActiveSelf)
            _view.Hide();
    }

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        Object.Add<UnloadViewOnDisable>();
        Panel panel = Object.AddPanel("ACCOUNT/RESTORE/TITLE");
        _close = panel.CloseButton;
        _close.Button.ClearHandlers();
        _close.Button.AddHandler(ClosePanel);

        SceneObject column = panel.Content;
        SceneObject sign = column.AddChild("Sign").Sized(190);
        sign.AddHalo(180, Tokens.Color.Saffron);
        sign.AddMedallion(Icons.CloudOk, 170, ButtonLook.Season);
        _description = column.AddParagraph("Description", "ACCOUNT/RESTORE/DESC");

        SceneObject found = column.AddRow("Found", 190, spacing: 28);
        _level = AddFigure(found, "Level", "ACCOUNT/RESTORE/LEVEL");
        _coins = AddFigure(found, "Coins", "ACCOUNT/RESTORE/COINS");

        _yes = column.AddButton("Yes", "ACCOUNT/RESTORE/YES", ButtonLook.Primary, onTapped: OnYes);
        SceneObject refusals = column.AddRow("Refusals", 100, spacing: 28);
        _no = refusals.AddButton("No", "ACCOUNT/RESTORE/NO", ButtonLook.Quiet, onTapped: OnNo).Sized(TwinWidth, 100);
        _never = refusals.AddButton("Never", "ACCOUNT/RESTORE/NEVER", ButtonLook.Quiet, onTapped: OnNever).Sized(TwinWidth, 100);
    }

    protected override void OnEnabled()
    {
        (_levelsType, GameState.CurrentLevelsType) = (GameState.CurrentLevelsType, GameState.LevelsType.Normal);

        // The panel opens unasked, where a click may have been meant for something else.
        Object.Get<UiPanel>().IgnoreDoubleClick();
    }

    protected override void OnDisabled() => GameState.CurrentLevelsType = _levelsType;

    private static Text AddFigure(SceneObject row, string name, LocalizeKey caption)
    {
        SceneObject inset = row.AddInset(name, TwinWidth, row.Height);
        inset.AddLabel("Caption", caption, Tokens.Type.Label, Tokens.Color.InkSoft).Sized(TwinWidth - 40, 50).At(Anchor.Top, 0, 46);
        return inset.AddLabel("Value", null, Tokens.Type.Title).Sized(TwinWidth - 40, 90).At(Anchor.Bottom, 0, -68);
    }

    private void OnYes()
    {
        if (Mode != ProgressRecoveryMode.Standard)
        {
            DecideAsync(restore: true).Forget();
        }
        else if (CanAnswer && _offer is not null)
        {
            ProgressRestore.Merge(new(_offer.Levels, _offer.TotalScore, _offer.Coins));
            PlayFabController.ResolveProgressRecoveryConsent(restore: true);
            EnterRestoredGame();
        }
    }

    private void OnNo()
    {
        if (Mode != ProgressRecoveryMode.Standard)
            ClosePanel();
        else if (CanAnswer)
            RunWhileEnabled(_ => AskAgainAsync());
    }

    private void OnNever()
    {
        if (!CanAnswer)
            return;
        Prefs.SetDenyToLoadLevel(true);
        PlayFabController.ResolveProgressRecoveryConsent(restore: false);
        _view.Hide();
    }

    private async Task AskAgainAsync()
    {
        if (await _uiManager.GetView(ViewNames.Message) is not { IsOpen: false } view)
            return;

        view.Object.Get<MessagePanel>().Initialize(
            new MessageModel(
                GetLocalizedString(Message.ConfirmRestoreTitle), GetLocalizedString(Message.ConfirmRestoreDescription),
                GetLocalizedString(Common.Confirm), GetLocalizedString(Common.Cancel)),
            onSecondBtnClickedAction: OnNever);
        await _uiManager.ShowPanel(ViewNames.Message, ShowOrder.OVERRIDE_CURRENT);

        // The message's "Cancel" may appear where "No" was just clicked, and it refuses the restore for good.
        (view as UiPanel)?.IgnoreDoubleClick();
    }

    private async Task DecideAsync(bool restore)
    {
        if (!CanAnswer || (restore ? _offer?.ConfirmRequested : _offer?.RejectRequested) is not { } decide)
            return;

        SetDeciding(restore ? _yes : _no);
        bool isDone = await Callbacks.Answer(decide);
        if (isDone && restore)
        {
            _flowSetter.ClearLoadLevel();
            EnterRestoredGame();
        }
        else if (IsActiveAndEnabled)
        {
            SetDeciding(null);
            if (isDone)
                _view.Hide();
            else if (Mode == ProgressRecoveryMode.MandatoryStartup)
                LetPlayerGo();
        }
    }

    private void LetPlayerGo()
    {
        _close.Object.SetActive(true);
        _uiManager.Complain(Alert.UnavailableNetworkAlert);
    }

    private void SetDeciding(FaceButton? answer)
    {
        _isDeciding = answer is not null;
        foreach (FaceButton button in (ReadOnlySpan<FaceButton>)[_yes, _no, _never])
        {
            button.IsWaiting = button == answer;
            button.Button.Interactable = !_isDeciding;
        }
    }

    // Also when something has closed the dialog meanwhile: the progress has changed under whatever is shown.
    private void EnterRestoredGame()
    {
        if (!IsDestroyed)
            _view.HideImmediately();

        // Whoever wants this progress also wants what she will win elsewhere.
        Prefs.SetDenyToLoadLevel(false);
        PlayFabController.Account.Prompts.EnterProgress();
    }
}
