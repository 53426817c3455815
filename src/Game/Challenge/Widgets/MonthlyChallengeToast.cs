namespace Quorvanta.Game.Challenge.Widgets;

public static class MonthlyChallengeToast
{
    public static void Show(IUiManager uiManager, LocalizeKey message) =>
        uiManager.ShowErrorToast(LocalizationUtils.GetLocalizedString(message)).Forget();
}
