using Quorvanta.Game.Economy;
using static Quorvanta.Game.Notifications.NotificationRecords;

namespace Quorvanta.Game.Notifications;

/// <summary>The coins of opened notifications, offered one after the other. Each is kept, over any exit, until paid once.</summary>
internal sealed class CoinPrizes(IFlowSetter flowSetter, IFlowDirector flowDirector, ICoinGrantFlow coinGrantFlow)
{
    private readonly List<LocalNotificationPayload> _waiting = [];

    /// <summary>Takes up what an earlier run left unclaimed.</summary>
    public void Resume()
    {
        _waiting.AddRange(WaitingPrizes);
        HandOverNext();
    }

    /// <summary>False when the notification is worth nothing.</summary>
    public bool QueueScheduledReward(LocalNotificationPayload payload)
    {
        int reward = Plain.GetInt(GetScheduledRewardKey(payload.Type, payload.ConfigIndex), payload.PrizeValue);
        if (reward <= 0)
            return false;
        if (_waiting.Exists(prize => prize.Id == payload.Id))
            return true;

        _waiting.Add(payload with { PrizeValue = reward, Message = GetCoinRewardMessage(payload, reward) });
        WaitingPrizes = _waiting;
        if (_waiting.Count == 1)
            HandOverNext();
        return true;
    }

    /// <summary>On the home screen at once; elsewhere the prize waits for the player's return there.</summary>
    public void ShowWaiting()
    {
        if (_waiting.Count > 0)
            flowDirector.TryShowPendingNotification();
    }

    private static string GetCoinRewardMessage(LocalNotificationPayload payload, int reward)
    {
        if (!string.IsNullOrWhiteSpace(payload.Message))
            return payload.Message;
        if (RemoteConfigController.Instance.Notifications.CoinNotification.ElementAtOrDefault(payload.ConfigIndex) is { } entry
            && NotificationText.Of(entry, reward) is { } text)
            return text.Body;

        MyDebug.LogError($"Coin notification '{payload.Id}' has no localized reward message");
        return $"{reward}";
    }

    /// <summary>
    /// Gives the flow director the first waiting prize, or clears the director's prize when none waits. This also runs when a prize's
    /// dialog goes away unclaimed, so that the prize is offered again. That dialog may only have been pushed aside, and still come back and
    /// pay: the clearing then keeps the director from offering the paid prize.
    /// </summary>
    private void HandOverNext()
    {
        if (_waiting is [var prize, ..])
        {
            flowSetter.SetNotificationPrize(new NotificationPrizeFlowModel(
                prize.Id, prize.Message ?? "", prize.PrizeValue, () => ClaimScheduledReward(prize), HandOverNext, canDismiss: false));
        }
        else
        {
            flowSetter.ClearNotificationPrize();
        }
    }

    private void ClaimScheduledReward(LocalNotificationPayload prize)
    {
        if (!_waiting.Remove(prize))
            return;

        if (!GiveFreeCoin(prize.PrizeValue))
        {
            _waiting.Insert(0, prize);
            HandOverNext();
            return;
        }

        WaitingPrizes = _waiting;

        // The stored amount is deleted only for the current batch: a newer batch uses the same key for its own prize.
        if (prize.BatchId == ActiveBatchId)
            Plain.DeleteKey(GetScheduledRewardKey(prize.Type, prize.ConfigIndex));
        LastProcessedId = prize.Id;
        HandOverNext();
        ShowWaiting();
    }

    private bool GiveFreeCoin(int coins)
    {
        int balance = CurrencyController.GetBalance();
        Guard.Run(
            () => coinGrantFlow.Grant(coins, origin: null, "Reward", "ReturnNotification"),
            failure => MyDebug.LogException(failure, $"GiveFreeCoin failed for amount {coins}"));

        // The coins may have arrived before the failure.
        return CurrencyController.GetBalance() != balance;
    }
}
