/*
 * Takes a friend's invitation code, sends it to PlayFabController and reports the outcome.
 * Submitting the field and tapping the button both lead to Redeem, which tidies the code and
 * either turns it down at once or starts a numbered request. The answer returns to OnRedeemed or
 * OnRefused with that number. Comparing it with _requestVersion tells them whether the panel still
 * waits for this answer; analytics are tracked either way.
 */
using Quorvanta.Game.Account;
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Sharing;

/// <summary>The view "ReferralCode": takes the code of the friend who invited the player.</summary>
public sealed class InvitationCodePanel : Component
{
    private const string Screen = "referral";

    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private UiView _view = null!;
    private TextInput _input = null!;
    private FaceButton _redeem = null!;
    /// <summary>
    /// The number of the latest request. Closing the panel raises it too, so an answer to request 3
    /// then finds 4 here and leaves the view alone.
    /// </summary>
    private int _requestVersion;

    public void Construct(IUiManager uiManager, IInternetConnectivityService connectivity) =>
        (_uiManager, _connectivity) = (uiManager, connectivity);

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        Object.Add<UnloadViewOnDisable>();
        SceneObject column = Object.AddPanel("ACCOUNT/CODE/TITLE").Content;
        SceneObject picture = column.AddChild("Picture").Sized(260);
        picture.AddHalo(200, Tokens.Color.Saffron);
        picture.AddPicture("gift-red-closed", 260);
        column.AddParagraph("Description", null).Localize("ACCOUNT/CODE/DESC", InviteFriendPanel.Reward);

        _input = column.AddField("Code", "ACCOUNT/CODE/FIELD", Tokens.Type.BodyStrong with { Size = 48 }).Sized(620, 116);
        _input.Text.Direction = TextDirection.LeftToRight;
        _input.MaxLength = 32;
        // The lambda reads _redeem only when the field is submitted, so it can be attached before
        // the button exists.
        _input.Submitted += _ => _redeem.Button.Click();
        _redeem = column.AddButton("Redeem", "ACCOUNT/CODE/REDEEM", ButtonLook.Primary, onTapped: Redeem);

        // The waiting state must be cleared here as well: if the panel closes during a request,
        // the late answer returns before it would reset the button.
        _view.When(DisplayableLayoutStateEnum.Showing, () => (_input.Value, _redeem.IsWaiting) = ("", false));
        _view.When(DisplayableLayoutStateEnum.Shown, _input.Focus);
    }

    protected override void OnDisabled() => _requestVersion++;

    private void Redeem()
    {
        if (!_view.IsOpen)
            return;

        // Trimming comes before the length test, so a field of nothing but spaces counts as empty
        // and sends no request.
        string code = _input.Value.Trim().PersianToEnglish().ToUpperInvariant();
        if (code.Length == 0)
        {
            _uiManager.Complain(Alert.FeedbackFailedAlert);
        }
        else if (PlayFabController.WasReferralBadgeFound)
        {
            RefuseSecondCode();
        }
        else
        {
            int request = ++_requestVersion;
            _redeem.IsWaiting = true;
            PlayFabController.RedeemReferralCode(code, () => OnRedeemed(request), error => OnRefused(request, error));
        }
    }

    /// <summary>
    /// Reached both before a request and after a refused one. The code is recorded as entered,
    /// although this one was not accepted, because an earlier one was.
    /// </summary>
    private void RefuseSecondCode()
    {
        Prefs.IsReferralCodeEntered = true;
        _view.Hide();
        _uiManager.Complain(Alert.ReferralHaveReferredAlert);
    }

    private void OnRedeemed(int request)
    {
        // Stored before the version check: the code has been redeemed even if the panel was closed
        // in the meantime.
        Prefs.IsReferralCodeEntered = true;
        ProductAnalytics.TrackReferralSubmitted(Screen, "success");
        if (request != _requestVersion)
            return;
        _view.Hide();
        _uiManager.ShowAlertToast(GetLocalizedString(Alert.ReferralCodeSubmittedAlert)).Forget();
    }

    private void OnRefused(int request, PlayFabErrorCode error)
    {
        (string result, string errorCode, string errorType, LocalizeKey message) = error switch
        {
            PlayFabErrorCode.InvalidBuyerInfo => ("self_blocked", "referral_submit_selfblocked", "backend", Alert.ReferralSelfInviteAlert),
            PlayFabErrorCode.InvalidParams or PlayFabErrorCode.AccountNotFound =>
                ("invalid", "referral_submit_invalid", "backend", Alert.ReferralCodeInvalidAlert),
            _ => ("fail", "network_unavailable", "network", Explain(error)),
        };
        ProductAnalytics.TrackReferralSubmitted(Screen, result);
        ProductAnalytics.TrackError(errorCode, errorType, "warning", "referral_submitted", userVisible: true, Screen);
        if (request != _requestVersion)
            return;
        _redeem.IsWaiting = false;
        // Asked again, because the badge may have been found while the request was running.
        if (PlayFabController.WasReferralBadgeFound)
            RefuseSecondCode();
        else
            _uiManager.Complain(message);
    }

    /// <summary>
    /// The order of the arms decides. A signed-out player is told so even when offline, while a
    /// blocked progress upload is blamed only when the connection is there.
    /// </summary>
    private LocalizeKey Explain(PlayFabErrorCode error) => error switch
    {
        PlayFabErrorCode.NotAuthorized when PlayFabController.IsSignedOut => Alert.AccountSignedOutAlert,
        _ when _connectivity.IsOffline => Alert.UnavailableNetworkAlert,
        PlayFabErrorCode.NotAuthorized when PlayFabController.IsPlayerProgressUploadBlocked => Alert.SlowNetworkAlert,
        PlayFabErrorCode.UnkownError => Alert.ServerUnAvailableAlert,
        _ when new PlayFabError(error, "").Reason == GoogleCloudLinkFailureReason.Network => Alert.ServerUnAvailableAlert,
        _ => Alert.GeneralProblemAlert,
    };
}
