/*
 * Shows what an invitation earns and starts the sharing of the poster. A tap runs Share, which has
 * ShareController prepare the picture and open its sheet. When that sheet closes, SheetClosed
 * leads to Leave, which hides this view and releases the poster. Coming back to the application
 * after a pause leads to Leave as well.
 */
namespace Quorvanta.Game.Sharing;

/// <summary>The view "InviteFriends": what an invitation earns, and the way to send one.</summary>
public sealed class InviteFriendPanel : Component
{
    /// <summary>What the account service pays for a friend.</summary>
    public const int Reward = 300;

    private ShareController _share = null!;

    public void Construct(ShareController share) => _share = share;

    protected override void Build()
    {
        SceneObject column = Object.AddPanel("ACCOUNT/INVITE/TITLE").Content;
        SceneObject picture = column.AddChild("Picture").Sized(600, 360);
        picture.AddHalo(260, Tokens.Color.Saffron);
        picture.AddPicture("avatar-02-nightingale", 170).At(Anchor.Centre, -235, 40);
        picture.AddPicture("avatar-10-fox", 170).At(Anchor.Centre, 235, 40);
        picture.AddPicture("coins-3", 320);
        column.AddParagraph("Description", null).Localize(LocalizeStringKey.Popup.InviteFriendPopupDescription, Reward);
        column.AddButton("Share", "ACCOUNT/INVITE/SHARE", ButtonLook.Primary, Icons.Share, Share).Sized(680, Tokens.Size.ButtonHeight);
    }

    /// <summary>
    /// Listens only while enabled, because the controller raises SheetClosed for shares begun
    /// elsewhere too, such as a screenshot from InviteFriendBtn.
    /// </summary>
    protected override void OnEnabled() => _share.SheetClosed += Leave;

    protected override void OnDisabled() => _share.SheetClosed -= Leave;

    protected override void OnApplicationPause(bool paused)
    {
        if (!paused)
            Leave();
    }

    private void Share()
    {
        Object.Get<UiPanel>().IgnoreDoubleClick();
        _share.ShareWithPosterImage(WhileEnabled);
        ProductAnalytics.TrackInviteShared("native_share");
    }

    private void Leave()
    {
        Object.Get<UiView>().Hide();
        _share.ReleaseSprite();
    }
}
