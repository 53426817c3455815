namespace Quorvanta.Shell;

/// <summary>Asking the player to update the game.</summary>
public static class AppUpdate
{
    public static MessageModel Message(bool isForced) => new(
        LocalizationUtils.GetLocalizedString(LocalizeStringKey.Message.AppUpdateRequiredTitle),
        LocalizationUtils.GetLocalizedString(LocalizeStringKey.Message.AppUpdateRequiredDescription),
        LocalizationUtils.GetLocalizedString(LocalizeStringKey.Common.Update),
        isForced ? "" : LocalizationUtils.GetLocalizedString(LocalizeStringKey.Common.Later));

    /// <summary>The reward is promised now, and paid by the newer version.</summary>
    public static void OpenStore(IUiManager uiManager, UpdateConfig update)
    {
        Prefs.GameUpdateReward = update.Reward;
        Prefs.GameUpdateRewardVersion = App.Current.Version;
        uiManager.OpenLink(update.Link).Forget();
    }
}
