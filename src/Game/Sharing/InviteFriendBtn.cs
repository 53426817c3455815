/*
 * Answers a click according to the ShareAction given at construction. OpenInviteDialog leaves the
 * click to the base class, while the two share actions trigger the haptics themselves and have
 * ShareController share a screenshot.
 */
namespace Quorvanta.Game.Sharing;

/// <summary>What an invitation button does: open the invitation panel, or share the screen as it stands.</summary>
public sealed class InviteFriendBtn(InviteFriendBtn.ShareAction shareAction) : ButtonOpenPanel(ViewNames.InviteFriends)
{
    public enum ShareAction
    {
        OpenInviteDialog,
        ShareLeaderBoard,
        ShareForAskFriends,
    }

    public override void OnButtonClick()
    {
        switch (shareAction)
        {
            case ShareAction.OpenInviteDialog:
                base.OnButtonClick();
                break;
            case ShareAction.ShareLeaderBoard or ShareAction.ShareForAskFriends:
                HapticController.Button();
                // The token keeps a late share sheet from opening once this button is no longer
                // enabled.
                ShareController.Instance.ShareWithScreenShot(WhileEnabled);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(shareAction), shareAction, null);
        }
    }
}
