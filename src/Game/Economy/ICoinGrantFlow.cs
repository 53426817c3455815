namespace Quorvanta.Game.Economy;

/// <summary>
/// The one way in which the game pays coins. They are stored at once; the counter follows as they land.
/// An origin is a point on the stage; without one the coins start from its middle.
/// </summary>
public interface ICoinGrantFlow
{
    /// <param name="deferVisualUpdate">The counter keeps its number until <see cref="Present"/> is called for the same amount.</param>
    /// <param name="receipts">For coins that a copy of the data folder may be paid too.</param>
    void Grant(
        int value,
        Vector2? origin,
        string reason,
        string source,
        bool animate = true,
        bool showToast = true,
        EconomyAnalyticsContext? economyAnalyticsContext = null,
        bool deferVisualUpdate = false,
        IReadOnlyList<CoinReceipt>? receipts = null);

    /// <summary>Shows coins that are in the balance already.</summary>
    void Present(int value, Vector2? origin, bool animate = true, bool showToast = true);

    /// <summary>
    /// Reports and shows bought coins that are in the balance already. The game's own store front pays through <see cref="Grant"/>, which
    /// reports them too: after that, this would report the purchase twice.
    /// </summary>
    void NotifyPurchaseGranted(int value, Vector2? origin, bool showToast = true);
}
