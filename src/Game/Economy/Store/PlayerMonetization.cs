/*
 * Keeps the running total of purchased coins in Prefs and derives the spender segment from it, by
 * the remote config's limits or, without them, by built-in ones.
 */
namespace Quorvanta.Game.Economy.Store;

public sealed class PlayerMonetization : IPlayerMonetizationService
{
    public event Action? OnAvailableSegmentationOffer;

    public event Action? OnUnavailableSegmentationOffer;

    public int TotalPurchasedCoins => Prefs.PurchasedCoins;

    public void RegisterPurchase(PurchaseResult result) => Prefs.PurchasedCoins += result.CoinAmount;

    public string PlayerSegment()
    {
        int total = TotalPurchasedCoins;
        if (RemoteConfigController.Instance.SpenderSegmentationConfig.SpendersPurchasedCoins is not [var first, ..] segments)
            return BuiltInSegment(total);

        // The first limit is inclusive, later ones exclusive, and they must ascend because Find
        // takes the first match. With limits 0, 3000 and 10000, a total of 3000 gets the third
        // segment; 10000 or more falls back to the last.
        SpenderPurchasedCoin segment = total <= first.PurchasedCoins
            ? first
            : segments.Find(candidate => total < candidate.PurchasedCoins) ?? segments[^1];
        return segment.SpenderType;
    }

    public void ActiveSegmentationOffer() => OnAvailableSegmentationOffer?.Invoke();

    public void DeactiveSegmentationOffer() => OnUnavailableSegmentationOffer?.Invoke();

    private static string BuiltInSegment(int total) => total switch
    {
        0 => "Not_Spender",
        < 3_000 => "Spender",
        < 10_000 => "Medium_Spender",
        < 60_000 => "Loyal_Spender",
        _ => "Whale",
    };
}
