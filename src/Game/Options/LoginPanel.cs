/*
 * Shows one of three sections, the invitation, the saved state or the wait, above a single Google
 * button. With a linked account the button opens the sign-out question; otherwise it starts a link
 * request whose result comes to OnLinkResult. From there the way leads to a toast or to
 * QueueRecovery, which hands the progress found to the flow classes, with callbacks that return to
 * Resolve. Refresh derives what is visible from _requestInProgress and from the link state that
 * PlayFabController holds.
 */
using Quorvanta.Game.Account;
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Options;

/// <summary>The view "LoginPanel": keeps the player's progress under a Google account, or leads to signing out of it.</summary>
public sealed class LoginPanel : Component
{
    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private IFlowSetter _flowSetter = null!;
    private IFlowDirector _flowDirector = null!;
    private SceneObject _signIn = null!;
    private SceneObject _saved = null!;
    private SceneObject _waiting = null!;
    private FaceButton _google = null!;
    /// <summary>
    /// True from just before the link request until its result arrives. Closing the panel does not
    /// clear it, so a panel opened again in the meantime still shows the wait.
    /// </summary>
    private bool _requestInProgress;

    public void Construct(
        IUiManager uiManager, IInternetConnectivityService connectivity, IFlowSetter flowSetter, IFlowDirector flowDirector) =>
        (_uiManager, _connectivity, _flowSetter, _flowDirector) = (uiManager, connectivity, flowSetter, flowDirector);

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        SceneObject column = Object.AddPanel("SIGN_IN/TITLE").Content;
        _signIn = AddSection(column, "Section-SignIn", "SIGN_IN/INVITATION", sign => sign.AddMedallion(Icons.CloudSave, 190));
        _saved = AddSection(column, "Section-Saved", "SIGN_IN/SAVED",
            sign => sign.AddMedallion(Icons.CloudOk, 190, ButtonLook.Positive));
        _waiting = AddSection(column, "Section-Waiting", "SIGN_IN/WAITING", sign => sign.AddWaitingSign(size: 130));
        _google = column.AddButton("Google", null, ButtonLook.Positive, onTapped: OnGoogleButton).Sized(720, Tokens.Size.ButtonHeight);
    }

    protected override void OnEnabled()
    {
        // The direct Refresh after subscribing catches up with changes made while the panel was
        // disabled.
        PlayFabController.OnGoogleOidcLinkStateChanged += OnLinkStateChanged;
        Refresh();
    }

    protected override void OnDisabled()
    {
        // The event is static. Left subscribed, it would go on calling a closed panel, and each
        // new opening would add one more call.
        PlayFabController.OnGoogleOidcLinkStateChanged -= OnLinkStateChanged;

        // This ends only the wait for the browser. What is already on its way to the account service goes on.
        AuthenticateController.Instance.CancelSignIn();
    }

    // All sections have one height, so that the panel keeps its size when one replaces another.
    private static SceneObject AddSection(SceneObject column, string name, LocalizeKey text, Action<SceneObject> addSign)
    {
        SceneObject section = column.AddChild(name).Sized(780, 420);
        SceneObject sign = section.AddChild("Sign").At(Anchor.Top, 0, 110);
        sign.AddHalo(190, Tokens.Color.Saffron);
        addSign(sign);
        section.AddParagraph("Text", text).Stretch(top: 240);
        return section;
    }

    private void OnLinkStateChanged(bool isLinked)
    {
        // A change during the request is passed over, because Refresh would turn the button to
        // sign-out while the wait still shows. OnLinkResult refreshes once the request is over.
        if (!_requestInProgress)
            Refresh();
    }

    private void Refresh()
    {
        // Just one section is active at a time: a running request wins, and otherwise isLinked
        // decides between the other two. The button's look and label follow isLinked alone.
        bool isLinked = PlayFabController.IsGoogleOidcAccountLinked;
        _waiting.SetActive(_requestInProgress);
        _saved.SetActive(!_requestInProgress && isLinked);
        _signIn.SetActive(!_requestInProgress && !isLinked);
        (_google.Look, _google.Icon) = isLinked ? (ButtonLook.Quiet, Icons.SignOut) : (ButtonLook.Positive, Icons.Google);
        _google.Label.Localize(isLinked ? Popup.SignOut : Popup.GoogleSignIn);
        _google.Button.Interactable = !_requestInProgress;
        MyDebug.Info($"[AccountLogin] Login panel refreshed. google={isLinked}, "
            + $"gameCenter={PlayFabController.IsGameCenterAccountLinked}, busy={_requestInProgress}.");
    }

    private void OnGoogleButton()
    {
        // Judged before the network, so the sign-out question opens offline too. LogOutPanel makes
        // its own network check when the player confirms.
        if (PlayFabController.IsGoogleOidcAccountLinked)
        {
            MyDebug.Info("[GoogleOIDC] Google sign-out confirmation requested from Settings.");
            _uiManager.ShowPanel(ViewNames.AccountSignOutPanel, ShowOrder.OVERRIDE_CURRENT).Forget();
        }
        else if (!GoogleAccountUi.HasGoogleInternet(_connectivity))
        {
            MyDebug.LogWarning("[GoogleOIDC] Settings sign-in blocked: Google internet is unavailable.");
            ShowFailure(GoogleCloudLinkFailureReason.Network);
        }
        else
        {
            MyDebug.Info("[GoogleOIDC] Google sign-in button clicked in Settings.");
            // Set before the call. If the result came back at once, a flag set afterwards would
            // stay true and keep the button locked.
            _requestInProgress = true;
            Refresh();
            PlayFabController.LinkToCloudWithRecovery(OnLinkResult);
        }
    }

    // May come after the panel has closed; the player is told all the same.
    private void OnLinkResult(GoogleCloudLinkResult result)
    {
        _requestInProgress = false;
        // A closed panel needs no refresh here, since OnEnabled does it at the next opening.
        if (IsActiveAndEnabled)
            Refresh();
        MyDebug.Info($"[GoogleOIDC] Settings link flow completed. state={result.State}, failure={result.FailureReason}.");

        if (result.State == GoogleCloudLinkState.Linked)
        {
            ShowSaved();
            _uiManager.HideViewPanel(ViewNames.LoginPanel);
        }
        else if (result.State == GoogleCloudLinkState.RecoveryAvailable)
        {
            QueueRecovery(result.RecoveryData);
        }
        else
        {
            ShowFailure(result.FailureReason);
        }
    }

    /// <summary>The chosen account holds progress already. The restore dialog asks which of the two the player wants.</summary>
    private void QueueRecovery(LevelToRetrieveModel? recovery)
    {
        // Missing data, a missing level list and an empty one all end here. There is nothing to
        // offer the player then, so the pending recovery is resolved without restoring and
        // reported as a failure.
        if (recovery is not { Levels.Count: > 0 })
        {
            PlayFabController.ResolvePendingGoogleRecovery(restore: false, null);
            ShowFailure(GoogleCloudLinkFailureReason.PlayFab);
            return;
        }

        // The flow gets a copy of the data with both answers attached: confirming leads to Resolve
        // with restore true, rejecting with false. This is done before the director is asked to
        // show what is pending.
        _flowSetter.SetLoadLevel(recovery with
        {
            RecoveryMode = ProgressRecoveryMode.AccountSwitch,
            ConfirmRequested = onDone => Resolve(restore: true, onDone),
            RejectRequested = onDone => Resolve(restore: false, onDone),
        });
        _uiManager.HideViewPanel(ViewNames.LoginPanel, immediately: true);
        _flowDirector.TryShowPendingRequiredFlow();
    }

    /// <summary>
    /// Carries out either answer to the restore question. The dialog hears the outcome first
    /// through onDone, and the toast follows: saved after a restore, none after a successful
    /// rejection, an error after a failure.
    /// </summary>
    private void Resolve(bool restore, Action<bool> onDone) => PlayFabController.ResolvePendingGoogleRecovery(restore, succeeded =>
    {
        onDone(succeeded);
        if (!succeeded)
        {
            // Where no answer can help any more, the question ends, and the player may sign in anew.
            if (!PlayFabController.HasPendingGoogleRecovery)
                _uiManager.HideViewPanel(ViewNames.LoadLevel);
            // Shown whether or not the question was closed above. While a recovery is still
            // pending, the view is not hidden here.
            ShowFailure(GoogleCloudLinkFailureReason.PlayFab);
        }
        else if (restore)
        {
            ShowSaved();
        }
    });

    private void ShowSaved() => _uiManager.ShowAlertToast(GetLocalizedString(Alert.AccountSaveSuccessfulAlert)).Forget();

    private void ShowFailure(GoogleCloudLinkFailureReason reason)
    {
        if (reason == GoogleCloudLinkFailureReason.Canceled)
        {
            MyDebug.Info("[AccountLogin] Account chooser was canceled; no error toast shown.");
            return;
        }

        // The arms are tried from the top. AlreadyRegistered stands before the network test, so it
        // keeps its own message even offline, and IsSignedOut chooses between its two texts. Other
        // reasons give the unavailable-network text while offline. With a network, PlayFab, for
        // example, falls through to the general sign-in failure.
        _uiManager.ShowErrorToast(GetLocalizedString(reason switch
        {
            GoogleCloudLinkFailureReason.AlreadyRegistered when PlayFabController.IsSignedOut => Alert.AccountOtherIdentityAlert,
            GoogleCloudLinkFailureReason.AlreadyRegistered => Alert.AccountAlreadyRegisteredAlert,
            _ when !GoogleAccountUi.HasGoogleInternet(_connectivity) => Alert.UnavailableNetworkAlert,
            GoogleCloudLinkFailureReason.Busy or GoogleCloudLinkFailureReason.Network => Alert.SlowNetworkAlert,
            _ => Alert.AccountSignInFailedAlert,
        })).Forget();
    }
}
