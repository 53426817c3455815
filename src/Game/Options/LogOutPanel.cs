/*
 * Asks for confirmation before a Google sign-out and carries it out. LogOut checks the network,
 * locks the panel through SetBusy and hands the work to PlayFabController. The result comes back
 * to OnAnswer, which closes the panel in either case and then tells the player how it went.
 * Construct must have supplied both services before a button is tapped.
 */
using Quorvanta.Game.Account;
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Options;

/// <summary>The view "AccountSignOutPanel": asks once more before the player leaves the Google account.</summary>
public sealed class LogOutPanel : Component
{
    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private Button[] _buttons = [];
    private SceneObject _sign = null!;
    private SceneObject _waiting = null!;

    public void Construct(IUiManager uiManager, IInternetConnectivityService connectivity) =>
        (_uiManager, _connectivity) = (uiManager, connectivity);

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        Panel panel = Object.AddPanel(Popup.SignOut);
        // Any handler that the close button already has must go first, or it would run along with
        // Cancel.
        panel.CloseButton.Button.ClearHandlers();
        panel.CloseButton.Button.AddHandler(Cancel);

        SceneObject picture = panel.Content.AddChild("Picture").Sized(170);
        _sign = picture.AddMedallion(Icons.SignOut, 170).Object;
        _waiting = picture.AddWaitingSign(size: 130).Object;
        panel.Content.AddParagraph("Text", Popup.SignOutDescription);

        SceneObject answers = panel.Content.AddAnswerRow();
        // The three ways to answer are kept together, so that SetBusy can lock them all while the
        // request runs.
        _buttons =
        [
            answers.AddAnswer("SignOut", Popup.SignOut, ButtonLook.Danger, LogOut).Button,
            answers.AddAnswer("Cancel", Common.Cancel, ButtonLook.Quiet, Cancel).Button,
            panel.CloseButton.Button,
        ];
    }

    /// <summary>
    /// OnAnswer closes the panel without unlocking it, so the busy state of an earlier sign-out is
    /// cleared here.
    /// </summary>
    protected override void OnEnabled() => SetBusy(false);

    private void SetBusy(bool isBusy)
    {
        Array.ForEach(_buttons, button => button.Interactable = !isBusy);
        _sign.SetActive(!isBusy);
        _waiting.SetActive(isBusy);
    }

    private void LogOut()
    {
        // Checked before SetBusy, so that without a network the account is left untouched and the
        // player gets the answer at once.
        if (!GoogleAccountUi.HasGoogleInternet(_connectivity))
        {
            MyDebug.LogWarning("[GoogleOIDC] Sign-out blocked: Google internet is unavailable.");
            OnAnswer(succeeded: false, GoogleCloudLinkFailureReason.Network);
            return;
        }

        SetBusy(true);
        MyDebug.Info("[GoogleOIDC] Confirmed Google sign-out; restoring the legacy PlayFab account.");
        PlayFabController.UnlinkGoogleOidcAccount(OnAnswer);
    }

    private void OnAnswer(bool succeeded, GoogleCloudLinkFailureReason reason)
    {
        Close();
        if (succeeded)
        {
            // The login panel goes only after a success. After a failure it is left as it was.
            _uiManager.HideViewPanel(ViewNames.LoginPanel, immediately: true);
            _uiManager.ShowAlertToast(GetLocalizedString(Alert.AccountSignedOutAlert)).Forget();
            return;
        }

        // The network is tested again, and ahead of the reason, so any failure met while offline
        // is reported as an unavailable network. With a network, Busy and Network give the
        // slow-network text, and the other reasons the general one.
        _uiManager.Complain(reason switch
        {
            _ when !GoogleAccountUi.HasGoogleInternet(_connectivity) => Alert.UnavailableNetworkAlert,
            GoogleCloudLinkFailureReason.Busy or GoogleCloudLinkFailureReason.Network => Alert.SlowNetworkAlert,
            _ => Alert.GeneralProblemAlert,
        });
    }

    private void Cancel()
    {
        MyDebug.Info("[AccountLogin] Google sign-out canceled.");
        Close();
    }

    // Closed through the view's name, because the current panel may be a toast above this one.
    private void Close() => _uiManager.HideViewPanel(ViewNames.AccountSignOutPanel, immediately: true);
}
