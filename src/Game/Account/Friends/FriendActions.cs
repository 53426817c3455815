using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Account;

/// <summary>What the buttons of a friend's row and dialog have in common: each waits for its answer, and a failure gets a toast.</summary>
internal static class FriendActions
{
    public static void Ask(
        this FaceButton button, IUiManager uiManager, string friendId,
        Action<string, Action, Action<PlayFabError>> request, Action onSuccess)
    {
        button.IsWaiting = true;
        request(friendId, () => Answered(onSuccess), error => Answered(() => Tell(uiManager, error)));

        void Answered(Action then)
        {
            if (button.IsDestroyed)
                return;
            button.IsWaiting = false;
            then();
        }
    }

    private static void Tell(IUiManager uiManager, PlayFabError error) => uiManager.ShowErrorToast(GetLocalizedString(
        error.Reason == GoogleCloudLinkFailureReason.Network ? Alert.UnavailableNetworkAlert : Alert.GeneralProblemAlert)).Forget();
}
