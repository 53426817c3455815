/*
 * Pays coins into the wallet at once and lets the shown number catch up later. Grant stores
 * through CurrencyController, holds the gain back from the display, and then either starts a coin
 * flight or leaves the amount for Present. The flight releases the held amount in steps as coins
 * land, and whatever is left when it ends.
 */
using Quorvanta.Game.Economy.Flight;

namespace Quorvanta.Game.Economy;

public sealed class CoinGrantFlow(ICoinRewardFeedback feedback) : ICoinGrantFlow
{
    // Coins that are granted and wait for Present. The wallet's held-back amount cannot tell this: it includes the flying coins too.
    private int _deferredGain;

    public void Grant(
        int value,
        Vector2? origin,
        string reason,
        string source,
        bool animate = true,
        bool showToast = true,
        EconomyAnalyticsContext? economyAnalyticsContext = null,
        bool deferVisualUpdate = false,
        IReadOnlyList<CoinReceipt>? receipts = null)
    {
        if (value == 0)
            return;

        CurrencyController.GainCoin(value, reason, source, economyAnalyticsContext, receipts);
        // GainCoin raises no balance event, so the hold is in place before this payment makes a
        // counter redraw.
        if (animate || deferVisualUpdate)
            CurrencyController.HoldVisualGain(value);
        if (deferVisualUpdate)
            _deferredGain += Math.Max(0, value);
        else
            Show(value, origin, animate, showToast);
    }

    public void Present(int value, Vector2? origin, bool animate = true, bool showToast = true)
    {
        // Capped by what was deferred: Present(50) after a deferred 30 takes 30 here.
        int deferred = Math.Clamp(value, 0, _deferredGain);
        _deferredGain -= deferred;
        // Without a flight nothing would release the hold later, so it is released now.
        if (!animate)
            CurrencyController.ReleaseVisualGain(deferred);
        Show(value, origin, animate, showToast);
    }

    public void NotifyPurchaseGranted(int value, Vector2? origin, bool showToast = true)
    {
        if (value <= 0)
            return;

        CurrencyController.NotifyPurchaseCoinsGranted(value);
        CurrencyController.HoldVisualGain(value);
        Show(value, origin, animate: true, showToast);
    }

    private void Show(int value, Vector2? origin, bool animate, bool showToast)
    {
        if (value > 0 && animate)
            PresentAsync(value, origin, showToast).Forget();
        else
            CurrencyController.NotifyBalanceChanged(isGain: value > 0);
    }

    // Has no owner that could end it: the coins must arrive even when the screen that paid them has closed.
    private async Task PresentAsync(int amount, Vector2? origin, bool showToast)
    {
        int presented = 0;
        try
        {
            await feedback.PlayAsync(new CoinFeedbackRequest(amount, origin, showToast, CountIn));
        }
        catch (Exception failure)
        {
            MyDebug.LogError($"Coin reward feedback failed: {failure}");
        }
        finally
        {
            // Runs after a failed or shortened flight too, so no coins stay hidden; after a full
            // flight the rest is 0.
            CurrencyController.ReleaseVisualGain(amount - presented);
        }

        void CountIn(int received, int total)
        {
            // Works from the running total, so rounding loses nothing: 25 coins shown by 10 flying
            // ones give 2, then 3, and reach exactly 25 at the last. The long keeps the product
            // from overflowing.
            int step = (int)((long)amount * received / total) - presented;
            presented += step;
            CurrencyController.ReleaseVisualGain(step);
        }
    }
}
