/*
 * Shows a player's avatar, name, score and id, and below them one action or note at a time. After
 * Build has made the children, a caller fills them with SetUp and picks the action with one of the
 * SetupFor methods. A click sends the request for the shown id, and success leads to the next
 * state: from remove to invite, from accept to remove, from invite to the note that it was sent.
 */
using SkiaSharp;

namespace Quorvanta.Game.Account;

/// <summary>The view "FriendProfilePanel": another player, and the one thing that can be done about the friendship.</summary>
public sealed class FriendProfileDialog : Component
{
    private IUiManager _uiManager = null!;
    private FriendController _friends = null!;
    private Image _avatar = null!;
    private Text _name = null!;
    private Text _score = null!;
    /// <summary>
    /// Not just for display: Ask reads the player's id back from this text, so it must stay the
    /// bare id.
    /// </summary>
    private Text _id = null!;
    private FaceButton _remove = null!;
    private FaceButton _invite = null!;
    private FaceButton _accept = null!;
    private SceneObject _sent = null!;

    public void Construct(IUiManager uiManager, FriendController friends) => (_uiManager, _friends) = (uiManager, friends);

    /// <summary>
    /// Does not touch the actions. Without a SetupFor call afterwards, the one offered for the
    /// previous player would remain.
    /// </summary>
    public void SetUp(SKImage? avatar, string displayName, string score, string id)
    {
        (_avatar.Picture, _name.Value, _score.Value, _id.Value) = (avatar, displayName, score, id);
        _name.Object.SetActive(displayName.Length > 0);
        // FriendProfileButton passes an empty score, which hides this label.
        _score.Object.SetActive(score.Length > 0);
    }

    public void SetupForFriend() => Offer(_remove.Object);

    public void SetupForFriendRequest() => Offer(_accept.Object);

    public void SetupForNotFriend() => Offer(_invite.Object);

    protected override void Build()
    {
        SceneObject column = Object.AddPanel("ACCOUNT/FRIEND/TITLE").Content;
        column.Get<VerticalLayout>().Spacing = Tokens.Space.S;
        SceneObject portrait = column.AddChild("Portrait").Sized(320);
        portrait.AddHalo(240, Tokens.Color.Saffron);
        _avatar = portrait.AddChild("Avatar").Sized(290).AddFramedAvatar();
        _name = column.AddLabel("Name", null, Tokens.Type.Heading);
        _score = column.AddLabel("Score", null, Tokens.Type.BodyStrong, Tokens.Color.GoldText);
        _id = column.AddLabel("Id", null, Tokens.Type.Label, Tokens.Color.InkSoft);
        _name.IsForeign = _id.IsForeign = true;

        // The four alternatives are docked or placed in this one box. Offer hides the other
        // children of it, so anything added here takes part in that choice.
        SceneObject actions = column.AddChild("Actions").Sized(700, Tokens.Size.ButtonHeight + Tokens.Space.L);
        _remove = actions.AddButton("Remove", "ACCOUNT/FRIEND/REMOVE", ButtonLook.Quiet, Icons.Trash,
            () => Ask(_remove, _friends.RemoveFriend, SetupForNotFriend)).Docked(Anchor.Bottom);
        _accept = actions.AddButton("Accept", "ACCOUNT/FRIEND/ACCEPT", ButtonLook.Positive, Icons.Check,
            () => Ask(_accept, _friends.AcceptFriendRequest, SetupForFriend)).Docked(Anchor.Bottom);
        _invite = actions.AddButton("Invite", "ACCOUNT/FRIEND/INVITE", ButtonLook.Primary, Icons.Invite,
            () => Ask(_invite, FriendController.SendFriendRequest, () => Offer(_sent))).Docked(Anchor.Bottom);
        _sent = actions.AddLabel("Sent", "ACCOUNT/FRIEND/SENT", Tokens.Type.BodyStrong, Tokens.Color.Correct).Object;
        SetupForNotFriend();
    }

    private void Ask(FaceButton button, Action<string, Action, Action<PlayFabError>> request, Action onSuccess)
    {
        // Taken at the click, because SetUp can replace the text before the answer comes. If A was
        // asked about and B is shown by then, A's success changes nothing here.
        string id = _id.Value;
        button.Ask(_uiManager, id, request, () =>
        {
            // By now the dialog may show somebody else.
            if (_id.Value != id)
                return;
            onSuccess();
            // The next button stands where the clicked one stood, so a quick second click would
            // land on it.
            Object.Get<UiPanel>().IgnoreDoubleClick();
        });
    }

    /// <summary>
    /// Finds the alternatives through the parent, so the argument must be a direct child of the
    /// "Actions" box.
    /// </summary>
    private static void Offer(SceneObject offered)
    {
        foreach (SceneObject action in offered.Parent!.Children)
            action.SetActive(action == offered);
    }
}
