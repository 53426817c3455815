namespace Quorvanta.Game.Economy.Store;

/// <summary>Knows the player's spender segment, and tells the shop buttons when an offer for it comes and goes.</summary>
public interface IPlayerMonetizationService
{
    event Action? OnAvailableSegmentationOffer;

    event Action? OnUnavailableSegmentationOffer;

    int TotalPurchasedCoins { get; }

    void RegisterPurchase(PurchaseResult result);

    string PlayerSegment();

    void ActiveSegmentationOffer();

    void DeactiveSegmentationOffer();
}
