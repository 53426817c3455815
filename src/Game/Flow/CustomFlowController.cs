/*
 * Turns pushes, prizes, gifts, bundles and recoverable levels into panels, and connects their
 * buttons to payment, links or callbacks. Plain messages pass through ShowMessage, which fills the
 * shared message panel once it is shown. Panels with their own component are first fetched through
 * ScreenOf, set up, and only then shown. Loading takes time, so the gift and bundle paths compare
 * the main view before and after it and give up if it has changed. Coins are granted through Pay,
 * except for prizes that bring their own Claim.
 */
using System.Runtime.CompilerServices;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Sharing;
using static Quorvanta.Core.Localization.LocalizationUtils;

namespace Quorvanta.Game.Flow;

/// <summary>Shows the prompts whose content comes from elsewhere: push messages, prizes, gifts, offers and progress recovery.</summary>
internal sealed class CustomFlowController(IUiManager uiManager, ICoinGrantFlow coinGrantFlow)
{
    public async Task ShowPushNotification(PushNotificationFlowModel push)
    {
        try
        {
            // The switch only picks which message to show. An unknown type throws inside the try,
            // so it ends up in the log like any other failure, whereas cancellation passes on to
            // the caller.
            await (push.Type switch
            {
                PushNotificationType.Prize =>
                    ShowPrizeMessage(
                        push.Message, () => Pay(push.PrizeValue, "Notification"), onUnclaimed: null, canDismiss: true, isForeign: true),
                PushNotificationType.OpenUrl =>
                    ShowPushMessage(push, "external_url", "open_url", () => uiManager.OpenLink(push.Link).Forget()),
                PushNotificationType.Invite =>
                    ShowPushMessage(
                        push, "invitefriends", "invite",
                        () => ShareController.Instance.ShareWithPosterImage(uiManager.CurrentMainView!.WhileEnabled)),
                _ => throw new ArgumentOutOfRangeException(nameof(push)),
            });
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            MyDebug.LogError($"ShowPushNotification : {e.Message}");
        }
    }

    public async Task ShowNotificationPrize(NotificationPrizeFlowModel prize)
    {
        // A prize of less than one coin is never shown, but its sender still hears that the
        // presentation failed.
        if (prize.PrizeValue < 1)
        {
            prize.ReportPresentationFailed();
            return;
        }

        try
        {
            // ReportPresentationFailed also runs when the dialog was shown and then hidden without
            // a claim.
            await ShowPrizeMessage(prize.Message, prize.Claim, prize.ReportPresentationFailed, prize.CanDismiss);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            prize.ReportPresentationFailed();
            MyDebug.LogError($"ShowNotificationPrize : {e.Message}");
        }
    }

    /// <param name="onEnded">Runs with true when the dialog has closed, or with false at once when it cannot be shown.</param>
    public async Task ShowLoadLevelDialog(LevelToRetrieveModel levelToRetrieve, Action<bool> onEnded)
    {
        try
        {
            if (await ScreenOf<ILoadLevelPanel>(ViewNames.LoadLevel) is { } panel)
            {
                panel.SetServerStat(levelToRetrieve);
                // From here on onHidden owns the answer, and the return keeps onEnded(false) from
                // running too. A missing view, a null result or a logged exception falls through
                // to false; cancellation calls onEnded not at all.
                if (await uiManager.ShowPanel(ViewNames.LoadLevel, ShowOrder.STACK, onHidden: () => onEnded(true)) is not null)
                    return;
            }
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            MyDebug.LogError($"ShowLoadLevelDialog : {e.Message}");
        }

        onEnded(false);
    }

    /// <summary>Closing the dialog pays nothing and keeps the reward for the next time.</summary>
    public async Task UpdateGift(Action onClaimed)
    {
        // Read once, so that the sum in the text and the sum paid are the same.
        int coins = Prefs.GameUpdateReward;
        var message = new MessageModel(
            GetLocalizedString(LocalizeStringKey.Message.AppUpdateSuccessfulTitle),
            GetLocalizedStringWithParameters(LocalizeStringKey.Message.AppUpdateSuccessfulDescription, coins),
            GetLocalizedString(LocalizeStringKey.Common.ClaimReward));
        await ShowMessage(message, ShowOrder.OVERRIDE_CURRENT, () =>
        {
            Pay(coins, "GameUpdateReward");
            // Cleared only on a claim, after the payment.
            Prefs.GameUpdateReward = 0;
            onClaimed();
        });
    }

    public async Task ShowGiftPopup(GiftModel gift, Action onHidden)
    {
        UiView? screen = uiManager.CurrentMainView;
        // When the popup cannot be loaded or the player has changed screens, the gift is dropped
        // and onHidden does not run.
        if (await ScreenOf<IGiftPopup>(ViewNames.GiftPopup) is not { } popup || uiManager.CurrentMainView != screen)
            return;
        popup.SetupGift(gift.Coin, gift.GiftId, gift.TitleKey, gift.CoverKey);
        await uiManager.ShowPanel(ViewNames.GiftPopup, ShowOrder.QUEUE, onHidden);
    }

    /// <summary>
    /// Bundles need a cover and so take the longer way through ShowBundlePopup. Other types are
    /// marked as seen at once, before their own panel is requested.
    /// </summary>
    public Task ShowBundle(LiveOpsModel liveOps)
    {
        if (liveOps.LiveOpsType == LiveOpsType.Bundle)
            return ShowBundlePopup(liveOps);
        Prefs.SetSeenLiveOpsPopup(liveOps.Uuid);
        return uiManager.ShowPanel(liveOps.PanelName, ShowOrder.QUEUE);
    }

    private async Task ShowBundlePopup(LiveOpsModel liveOps)
    {
        UiView? screen = uiManager.CurrentMainView;
        if (await ScreenOf<ILiveOpsBundlePopup>(ViewNames.BundlePopup) is not { } popup)
            return;
        await popup.Initialize(liveOps);

        // The player has gone elsewhere while the cover was loading. The offer has not been seen, so it comes another time.
        if (uiManager.CurrentMainView != screen)
            return;
        // Marked only after the check above, but before the panel is queued, so seen means handed
        // over for showing.
        Prefs.SetSeenLiveOpsPopup(liveOps.Uuid);
        await uiManager.ShowPanel(ViewNames.BundlePopup, ShowOrder.QUEUE);
    }

    /// <summary>
    /// Makes sure onUnclaimed hears of a prize that was not taken. ReportUnclaimed serves two
    /// cases: ShowMessage returning false, and the dialog being hidden. After a claim the hiding
    /// still calls it, but isClaimed makes it do nothing.
    /// </summary>
    private async Task ShowPrizeMessage(string text, Action onClaim, Action? onUnclaimed, bool canDismiss, bool isForeign = false)
    {
        var message = new MessageModel(
            GetLocalizedString(LocalizeStringKey.Message.RewardTitle), text, GetLocalizedString(LocalizeStringKey.Common.ClaimReward));
        bool isClaimed = false;
        if (!await ShowMessage(message, ShowOrder.STACK, Claim, canDismiss, ReportUnclaimed, isForeign))
            ReportUnclaimed();

        void Claim()
        {
            // Set before onClaim, so that a hiding caused by the claim itself does not count as
            // unclaimed.
            isClaimed = true;
            onClaim();
        }

        void ReportUnclaimed()
        {
            if (!isClaimed)
                onUnclaimed?.Invoke();
        }
    }

    private Task<bool> ShowPushMessage(PushNotificationFlowModel push, string linkTarget, string notificationType, Action open) =>
        ShowMessage(new MessageModel(push.Title, push.Message, push.ButtonText), ShowOrder.REPLACE_CURRENT, isForeign: true, action: () =>
        {
            ProductAnalytics.TrackDeepLinkOpened(linkTarget, "notification", notificationType, "firebase");
            open();
        });

    /// <summary>
    /// Returns false if the panel could not be shown. True means only that it is showing and filled
    /// in, not that the player has answered.
    /// </summary>
    private async Task<bool> ShowMessage(
        MessageModel message, ShowOrder order, Action action, bool canDismiss = true, Action? onHidden = null, bool isForeign = false)
    {
        if (await uiManager.ShowPanel(ViewNames.Message, order, onHidden) is not { } view)
            return false;
        view.Object.Get<MessagePanel>().Initialize(message, action, exitButtonExist: canDismiss, isForeign: isForeign);
        return true;
    }

    /// <param name="operation">The errors are counted under its name.</param>
    private async Task<T?> ScreenOf<T>(string viewName, [CallerMemberName] string operation = "") where T : class
    {
        // A missing view and a view without the wanted component both give null, each with its own
        // log entry. Callers therefore only test for null.
        if (await uiManager.GetView(viewName) is not { } view)
        {
            MyDebug.LogError($"{viewName}{(viewName == ViewNames.LoadLevel ? " view" : "")} could not be loaded.", operation);
            return null;
        }

        T? screen = view.Object.Find<T>();
        if (screen is null)
            MyDebug.LogError($"{viewName} view does not contain a {typeof(T).Name[1..]} component.", operation);
        return screen;
    }

    private void Pay(int coins, string source) =>
        coinGrantFlow.Grant(coins, origin: null, "Reward", source, animate: true, showToast: true);
}
