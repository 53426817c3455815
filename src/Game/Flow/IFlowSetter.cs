using Quorvanta.Game.Economy.Catalogue;
using Quorvanta.Game.PlayerData;

namespace Quorvanta.Game.Flow;

/// <summary>Takes what other features want the player to see; it waits until the director finds the moment.</summary>
public interface IFlowSetter
{
    void SetLoadLevel(LevelToRetrieveModel levelToRetrieve);

    void ClearLoadLevel();

    void SetLiveOpsFlow(LiveOpsModel liveOps);

    void ClearLiveOpsFlow();

    void SetRemoteGift(GiftModel gift);

    void ClearRemoteGift();

    /// <summary>The only forced gift is <see cref="GameFlowDirector.UpdateGiftId"/>.</summary>
    void SetForcedGift(string giftId);

    void ClearForcedGift();

    void SetPushNotification(PushNotificationFlowModel notification);

    void ClearPushNotification();

    void SetNotificationPrize(NotificationPrizeFlowModel notification);

    void ClearNotificationPrize();
}
