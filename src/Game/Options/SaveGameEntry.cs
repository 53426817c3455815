/*
 * Shows the account section of the settings, whose one button opens the login panel. Refresh sets
 * the button's look, label and availability from the link state, the network and the online
 * session. While the entry is enabled, Refresh runs on a change of the link, on a login result and
 * on each connectivity status.
 */
using Quorvanta.Game.Account;
using R3;

namespace Quorvanta.Game.Options;

/// <summary>The settings' way to the account: an invitation to keep one's progress, or the news that it is kept.</summary>
internal sealed class SaveGameEntry : Component
{
    private IInternetConnectivityService _connectivity = null!;
    private FaceButton _button = null!;

    public void Construct(IInternetConnectivityService connectivity) => _connectivity = connectivity;

    protected override void Build()
    {
        SceneObject inset = Object.Sized(SettingRows.Width, 240).AddInset("Inset", SettingRows.Width, 240);
        inset.AddIcon(Icons.CloudSave, 72).At(Anchor.TopStart, 76, 62);
        inset.AddLabel("Title", "SETTINGS/ACCOUNT/TITLE", Tokens.Type.ButtonSmall, alignment: TextAlignment.Start).Sized(610, 60)
            .Docked(Anchor.TopStart, 130, 32);
        _button = inset.AddButton("SaveGame", null, ButtonLook.Positive).Sized(700, 96).At(Anchor.Bottom, 0, -76);
        _button.Object.Add(new ButtonOpenPanel(ViewNames.LoginPanel));
    }

    protected override void OnEnabled()
    {
        PlayFabController.OnGoogleOidcLinkStateChanged += OnAccountChanged;
        PlayFabController.OnLoginResultRecieved += OnAccountChanged;
        // This method does not call Refresh itself: the button is first set by a value from Status
        // or by one of the two events above.
        _connectivity.Status.Subscribe(_ => Refresh()).RegisterTo(WhileEnabled);
    }

    protected override void OnDisabled()
    {
        // Both events are static, so without this removal a second opening would refresh twice for
        // each change.
        PlayFabController.OnGoogleOidcLinkStateChanged -= OnAccountChanged;
        PlayFabController.OnLoginResultRecieved -= OnAccountChanged;
    }

    /// <summary>
    /// Serves two events whose flags mean different things, so the flag is ignored and Refresh
    /// reads the state itself.
    /// </summary>
    private void OnAccountChanged(bool isLinkedOrLoggedIn) => Refresh();

    private void Refresh()
    {
        // Without a linked account the button is always enabled: the login panel itself explains a missing network.
        bool isLinked = PlayFabController.IsGoogleOidcAccountLinked;
        // With a linked account, both the network and the session are needed: online but not
        // logged in, the button stays locked.
        bool interactable = !isLinked || (GoogleAccountUi.HasGoogleInternet(_connectivity) && PlayFabController.IsLogin);
        MyDebug.Info($"[GoogleOIDC] Settings save entry: saved={isLinked}, interactable={interactable}, "
            + $"legacyCloudLinked={Prefs.IsLinkedToCloud}, oidcLinked={Prefs.IsGoogleOidcLinked}, "
            + $"hasSilentId={Prefs.HasGoogleOidcSilentLoginId}, onlineSession={PlayFabController.IsLogin}.");

        _button.Button.Interactable = interactable;
        (_button.Look, _button.Icon) = isLinked ? (ButtonLook.Quiet, Icons.CloudOk) : (ButtonLook.Positive, Icons.Google);
        _button.Label.Localize(isLinked ? "SETTINGS/ACCOUNT/SAVED" : "SETTINGS/ACCOUNT/SIGN_IN");
    }
}
