/*
 * Lets the player edit name and avatar, copy the player code and go on to two other views.
 * OnEnabled notes in _untouched what is shown, and the save methods skip what still equals it.
 * Sending runs through the ProfileEdit objects of PlayerProfile, which outlive this panel, so Save
 * can hide the view without waiting for an answer. The name can also be saved alone, by its own
 * check mark or Enter. Failures of either way end in ShowError.
 */
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Account;

/// <summary>The view "Profile": name, avatar and player code. Save closes it at once; toasts tell how the saving ended.</summary>
public sealed class ProfilePanel : Component
{
    private const int ShortestName = 4;
    private const int LongestName = 24;
    private const float Width = 826;
    private const float AvatarSize = 236;
    private const float FieldWidth = Width - AvatarSize - 26;
    private const float CopyWidth = 204;
    private const float SmallButtonHeight = 84;
    private const float CopiedHoldSeconds = 2;

    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private AvatarInUISettings _preview = null!;
    private NameField _name = null!;
    private Text _codeText = null!;
    private SceneObject _copied = null!;
    private AvatarsSection _avatars = null!;
    private FaceButton _save = null!;
    private string _code = "";

    /// <summary>What the panel showed as it opened. Null for what was still being saved then, or has been sent since.</summary>
    private (string? Name, string? Avatar) _untouched;

    private static PlayerProfile Profile => PlayFabController.Account.Profile;

    public void Construct(IUiManager uiManager, IInternetConnectivityService connectivity) =>
        (_uiManager, _connectivity) = (uiManager, connectivity);

    protected override void Build()
    {
        SceneObject column = Object.AddPanel("ACCOUNT/PROFILE/TITLE").Content;
        column.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        // Creates _preview, to which the avatars are tied below, so the header has to come first.
        AddHeader(column.AddChild("Header").Sized(Width, AvatarSize));
        column.AddPicture("divider", 200, 72);
        _avatars = column.AddChild("Avatars").Add<AvatarsSection>();
        _avatars.OnSelect += _preview.UpdateAvatar;

        SceneObject foot = column.AddChild("Foot").Sized(Width, 292);
        _save = foot.AddButton("Save", "ACCOUNT/PROFILE/SAVE", ButtonLook.Primary, onTapped: () => SaveAsync().Forget())
            .Sized(520, Tokens.Size.ButtonHeight).Docked(Anchor.Top, 0, 28);
        AddWay(foot, "Invite", "ACCOUNT/INVITE/TITLE", Icons.Invite, ViewNames.InviteFriends).Docked(Anchor.BottomStart);
        AddWay(foot, "EnterCode", "ACCOUNT/CODE/OPEN", Icons.Gift, ViewNames.ReferralCode).Docked(Anchor.BottomEnd);
    }

    protected override void OnEnabled()
    {
        _copied.KillTweens();
        _copied.Alpha = 0;
        _name.Show(Profile.Name.Value);
        // The name is read back from the field, which trims it, so blanks around a stored name do
        // not look like a change. Null equals no entry: what is still being saved goes to
        // ProfileEdit again, which joins a running save of the same value.
        _untouched = (Profile.Name.IsUnderWay ? null : _name.Value, Profile.Avatar.IsUnderWay ? null : Prefs.UserAvatar);
        // A save from an earlier opening may still be running and have left the button waiting.
        _save.IsWaiting = false;
        // Shows the code known so far at once; the refreshed one replaces it when it comes.
        ShowCode(PlayFabController.ActiveInviteCode);
        PlayFabController.RefreshActiveInviteCode(code =>
        {
            // The answer may come after the panel was closed.
            if (IsActiveAndEnabled)
                ShowCode(code);
        });
    }

    /// <summary>
    /// Lengths from 4 to 24 are sent; 3 or 25 fail here without a call. The field takes up to 40
    /// characters, so a name that is too long does get this far.
    /// </summary>
    private static Task<ErrorType> SendNameAsync(string name) => name.Length is < ShortestName or > LongestName
        ? Task.FromResult(ErrorType.LengthProblem)
        : Profile.UpdateDisplayNameAsync(name);

    private static async Task<ErrorType> SendAvatarAsync(string avatar) =>
        await Profile.UpdateAvatarAsync(avatar) ? ErrorType.None : ErrorType.PlayfabProblem;

    private static FaceButton AddWay(SceneObject parent, string name, LocalizeKey label, Icon icon, string viewName)
    {
        FaceButton button = parent.AddButton(name, label, ButtonLook.Quiet, icon).Sized(400, 96);
        button.Object.Add(new ButtonOpenPanel(viewName));
        return button;
    }

    private void AddHeader(SceneObject header)
    {
        _preview = header.AddChild("Preview").Sized(AvatarSize).Add<AvatarInUISettings>().Docked(Anchor.Start);
        _name = header.AddChild("Name").Sized(FieldWidth, 100).Add<NameField>().Docked(Anchor.TopEnd, 0, 16);
        _name.Accepted += () => SaveNameAsync().Forget();

        SceneObject row = header.AddChild("CodeRow").Sized(FieldWidth, SmallButtonHeight)
            .Pivoted(Anchor.BottomEnd).At(Anchor.BottomEnd, 0, -16);
        _codeText = row.AddLabel("Code", null, Tokens.Type.Label, Tokens.Color.InkSoft, TextAlignment.Start)
            .Stretch(start: 4, end: CopyWidth + Tokens.Space.S);
        _codeText.IsForeign = true;
        FaceButton copy = row.AddButton("Copy", "ACCOUNT/PROFILE/COPY", ButtonLook.Quiet, Icons.Copy, CopyCode)
            .Sized(CopyWidth, SmallButtonHeight).Docked(Anchor.End);
        copy.Style = Tokens.Type.Label;
        _copied = copy.Body.AddPainted("Copied", Face.Flat(Tokens.Color.Correct, Outline.Rounded(Tokens.Radius.ButtonSmall)))
            .Stretch().Object;
        _copied.AddLabel("Text", "ACCOUNT/PROFILE/COPIED", Tokens.Type.Label, Tokens.Color.White).Stretch(12, 0, 12, 0);
    }

    private void ShowCode(string code)
    {
        _code = code;

        // Without the left-to-right mark, a first digit would join the Persian words and end up behind the code's letters.
        _codeText.Localize(Popup.PlayerCodeLabel, "\u200E" + code);
    }

    private void CopyCode()
    {
        App.Current.Platform.ClipboardText = _code;
        // Stops the fade of an earlier tap, which would otherwise go on hiding the sign. Each copy
        // then shows it for 2 seconds and fades it for 1.
        _copied.KillTweens();
        _copied.Alpha = 1;
        _copied.FadeTo(0, seconds: 1).Delayed(CopiedHoldSeconds).BoundTo(WhileEnabled);
    }

    private async Task SaveAsync()
    {
        UiView view = Object.Get<UiView>();
        if (!view.IsOpen)
            return;

        _name.StopEditing();
        // Both read their values from the panel before their first wait, so hiding the view cannot
        // change what is sent. Neither save waits for the other.
        Task<bool> name = SaveNameAsync(), avatar = SaveAvatarAsync();
        view.Hide();
        // The single & awaits the avatar even when the name has failed. Unchanged values count as
        // saved, so an untouched panel gets the success toast too.
        if (await name & await avatar)
            await _uiManager.ShowAlertToast(GetLocalizedString(Alert.DataSaveSuccessfulAlert));
    }

    private Task<bool> SaveNameAsync()
    {
        if (_name.Value == _untouched.Name)
            return Task.FromResult(true);
        // From here on even the old name must be sent. If "Ana" is changed to "Bo" and back before
        // the answer comes, a match with the old note would skip the correction and leave "Bo" in
        // the account.
        _untouched.Name = null;
        return Profile.Name.SaveAsync(_name.Value, SendNameAsync, ShowError);
    }

    private async Task<bool> SaveAvatarAsync()
    {
        if (_avatars.Selected == _untouched.Avatar)
            return true;

        _save.IsWaiting = true;
        bool isSaved = await Profile.Avatar.SaveAsync(_avatars.Selected, SendAvatarAsync, ShowError);
        // The panel may have been destroyed during the wait, for instance by a change of language.
        if (!IsDestroyed)
            _save.IsWaiting = false;
        return isSaved;
    }

    /// <summary>
    /// A wrong length is named even when offline. For the rest, connectivity decides and not
    /// ErrorType.NoInternet, because SendAvatarAsync reports every failure as PlayfabProblem.
    /// </summary>
    private void ShowError(ErrorType error) => _uiManager.ShowErrorToast(GetLocalizedString(error switch
    {
        ErrorType.LengthProblem => Alert.NameLengthMinAlert,
        _ when _connectivity.IsOffline => Alert.UnavailableNetworkAlert,
        _ => Alert.GeneralProblemAlert,
    })).Forget();
}
