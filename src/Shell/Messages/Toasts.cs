namespace Quorvanta.Shell;

/// <summary>Shows a notice that is in the player's language already. The tasks end once the toast has been asked for.</summary>
public static class Toasts
{
    extension(IUiManager uiManager)
    {
        public Task ShowErrorToast(string error, ShowOrder showOrder = ShowOrder.OVERRIDE_CURRENT) =>
            ShowAsync(uiManager, toast => toast.ShowErrorMessage(error), showOrder);

        /// <summary>The error toast with an entry of the text tables, for callers that do not wait for it.</summary>
        public void Complain(LocalizeKey notice, ShowOrder showOrder = ShowOrder.OVERRIDE_CURRENT) =>
            uiManager.ShowErrorToast(LocalizationUtils.GetLocalizedString(notice), showOrder).Forget();

        /// <summary>Good news, on green.</summary>
        /// <param name="isForeign">It is shown as it was written, with its own digits.</param>
        public Task ShowAlertToast(string alert, ShowOrder showOrder = ShowOrder.OVERRIDE_CURRENT, bool isForeign = false) =>
            ShowAsync(uiManager, toast => toast.ShowAlertMessage(alert, isForeign), showOrder);
    }

    // The text comes first, so that a toast never appears with that of the one before.
    private static async Task ShowAsync(IUiManager uiManager, Action<ErrorToast> write, ShowOrder showOrder)
    {
        if (await uiManager.GetView(ViewNames.ErrorToast) is not { } view)
            return;

        write(view.Object.Get<ErrorToast>());
        uiManager.ShowPanel(view.ViewName, showOrder).Forget();
    }
}
