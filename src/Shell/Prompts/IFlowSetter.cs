namespace Quorvanta.Shell;

/// <summary>Takes what other features want the player to see; it waits until the director finds the moment.</summary>
public interface IFlowSetter
{
    /// <summary>The only forced gift: the reward for an update.</summary>
    const string UpdateGiftId = "update_gift";

    void SetLoadLevel(LevelToRetrieveModel levelToRetrieve);

    void ClearLoadLevel();

    void SetLiveOpsFlow(LiveOpsModel liveOps);

    void ClearLiveOpsFlow();

    void SetRemoteGift(GiftModel gift);

    void ClearRemoteGift();

    void SetForcedGift(string giftId);

    void ClearForcedGift();

    void SetPushNotification(PushNotificationFlowModel notification);

    void ClearPushNotification();

    void SetNotificationPrize(NotificationPrizeFlowModel notification);

    void ClearNotificationPrize();
}
