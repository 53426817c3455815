/*
 * Passes a localized message on to the UI manager's Complain.
 */
namespace Quorvanta.Game.Challenge.Widgets;

public static class MonthlyChallengeToast
{
    public static void Show(IUiManager uiManager, LocalizeKey message) =>
        uiManager.Complain(message);
}
