/*
 * Shows one player as a list row with icon buttons, and hands a click on one of them to
 * FriendController through the button's Ask. Build must have run before SetUp, which fills the
 * children it made; SetupForFriend or SetupForFriendRequest then picks the visible buttons. The
 * row keeps its player in _friend, which the requests and the dialog read when they start. A
 * successful removal or decline raises OnButtonDestroyed, while an accepted request turns the row
 * into a friend's row.
 */
namespace Quorvanta.Game.Account;

/// <summary>One row of a list of friends or of requests. A click on it opens the player's profile.</summary>
public sealed class FriendProfileButton : Component
{
    private const float Height = 140;
    private const float ActionSize = 88;

    private IUiManager _uiManager = null!;
    private FriendController _friends = null!;
    private Image _avatar = null!;
    private Text _name = null!;
    private FaceButton _remove = null!;
    private FaceButton _accept = null!;
    private FaceButton _decline = null!;
    private FriendInfo _friend = new("", "", "");

    /// <summary>The player has been removed or declined, so the list may drop the row.</summary>
    public event Action<FriendInfo>? OnButtonDestroyed;

    public void Construct(IUiManager uiManager, FriendController friends) => (_uiManager, _friends) = (uiManager, friends);

    /// <summary>
    /// Leaves the visible buttons as they were, so a row that is reused for the other kind of list
    /// needs one of the two calls below as well.
    /// </summary>
    public void SetUp(FriendInfo friend) =>
        (_friend, _avatar.Picture, _name.Value) = (friend, ImageKeeper.Instance.GetAvatarImageByName(friend.Avatar), friend.DisplayName);

    public void SetupForFriend() => ShowActions(isRequest: false);

    public void SetupForFriendRequest() => ShowActions(isRequest: true);

    /// <summary>
    /// Compares the id alone, so a player who changed name or avatar still matches the row.
    /// </summary>
    public bool IsEqual(FriendInfo friend) => friend.PlayFabId == _friend.PlayFabId;

    protected override void Build()
    {
        Object.Sized(780, Height).AddInset("Row", 780, Height);
        // The tap area stops 2 * 88 = 176 plus Space.Xl short of the end, which keeps the action
        // buttons out of it.
        SceneObject player = Object.AddTapArea("OpenProfile", Outline.Rounded(Tokens.Radius.Card), () => RunWhileAlive(_ => OpenAsync()))
            .Stretch(end: 2 * ActionSize + Tokens.Space.Xl).Body;
        _avatar = player.AddChild("Avatar").Sized(112).At(Anchor.Start, Height / 2, 0).AddFramedAvatar();
        _name = player.AddLabel("Name", null, Tokens.Type.BodyStrong, alignment: TextAlignment.Start)
            .Stretch(start: Height + Tokens.Space.S);
        _name.IsForeign = true;

        // Remove and Decline share place 0, since ShowActions shows just one of them at a time.
        // Accept stands beside Decline in place 1.
        _remove = AddAction("Remove", Icons.Trash, ButtonLook.White, 0, () => Ask(_remove, _friends.RemoveFriend, Drop));
        _decline = AddAction("Decline", Icons.Close, ButtonLook.White, 0, () => Ask(_decline, _friends.DeclineFriendRequest, Drop));
        _accept = AddAction(
            "Accept", Icons.Check, ButtonLook.Positive, 1, () => Ask(_accept, _friends.AcceptFriendRequest, SetupForFriend));
        SetupForFriend();
    }

    /// <summary>
    /// Place 1 lies one button and one gap, 88 + Space.S, further in than place 0.
    /// </summary>
    private FaceButton AddAction(string name, Icon icon, ButtonLook look, int placeFromEnd, Action onTapped) =>
        Object.AddIconButton(name, icon, look, ActionSize, onTapped)
            .Docked(Anchor.End, -Tokens.Space.M - placeFromEnd * (ActionSize + Tokens.Space.S));

    private void Ask(FaceButton button, Action<string, Action, Action<PlayFabError>> request, Action onSuccess) =>
        button.Ask(_uiManager, _friend.PlayFabId, request, onSuccess);

    private void ShowActions(bool isRequest)
    {
        _remove.Object.SetActive(!isRequest);
        _accept.Object.SetActive(isRequest);
        _decline.Object.SetActive(isRequest);
    }

    private void Drop() => OnButtonDestroyed?.Invoke(_friend);

    private async Task OpenAsync()
    {
        if (await _uiManager.GetView(ViewNames.FriendProfilePanel) is not { } view)
            return;

        FriendProfileDialog dialog = view.Object.Get<FriendProfileDialog>();
        dialog.SetUp(_avatar.Picture, _friend.DisplayName, score: "", _friend.PlayFabId);
        // A pending request is tested first, so it decides what is offered if the player also
        // counts as a friend.
        if (_friends.IsPendingRequest(_friend.PlayFabId))
            dialog.SetupForFriendRequest();
        else if (_friends.IsFriend(_friend.PlayFabId))
            dialog.SetupForFriend();
        else
            dialog.SetupForNotFriend();
        await _uiManager.ShowPanel(ViewNames.FriendProfilePanel, ShowOrder.REPLACE_CURRENT);
    }
}
