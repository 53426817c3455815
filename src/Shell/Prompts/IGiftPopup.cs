namespace Quorvanta.Shell;

/// <summary>What the view "GiftPopup" is told before it is shown. It pays the gift itself.</summary>
public interface IGiftPopup
{
    void SetupGift(int giftCoin, string giftId, string? titleKey, string? coverKey);
}
