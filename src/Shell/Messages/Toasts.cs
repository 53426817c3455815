namespace Quorvanta.Shell;

/// <summary>Shows a notice that is in the player's language already. The tasks end once the toast has been asked for.</summary>
public static class Toasts
{
    extension(IUiManager uiManager)
    {
        public Task ShowErrorToast(string error) => ShowAsync(uiManager, toast => toast.ShowErrorMessage(error));

        /// <summary>The error toast with an entry of the text tables, for callers that do not wait for it.</summary>
        public void Complain(LocalizeKey notice) => uiManager.ShowErrorToast(LocalizationUtils.GetLocalizedString(notice)).Forget();

        /// <summary>Good news, on green.</summary>
        /// <param name="isForeign">It is shown as it was written, with its own digits.</param>
        public Task ShowAlertToast(string alert, bool isForeign = false) =>
            ShowAsync(uiManager, toast => toast.ShowAlertMessage(alert, isForeign));
    }

    // The text comes first, so that a toast never appears with that of the one before.
    private static async Task ShowAsync(IUiManager uiManager, Action<ErrorToast> write)
    {
        if (await uiManager.GetView(ViewNames.ErrorToast) is not { } view)
            return;

        write(view.Object.Get<ErrorToast>());

        // Never in another order: a panel that steps aside is hidden, and loses its sale or its typed text.
        uiManager.ShowPanel(view.ViewName, ShowOrder.OVERRIDE_CURRENT).Forget();
    }
}
