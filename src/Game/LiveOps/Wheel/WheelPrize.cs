using Quorvanta.Game.Economy;

namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>
/// What the wheel owes the player: one spin, one payment. It is stored from the click on, so that neither a panel that goes away
/// nor a process that dies can take it along. Paying while nothing is owed does nothing.
/// </summary>
public sealed class WheelPrize(ICoinGrantFlow coinGrantFlow)
{
    public void Promise(int coins)
    {
        PayNormal();
        Prefs.OwedWheelPrize = coins;
    }

    public void PayNormal(Vector2? origin = null) => Pay(times: 1, origin, "normal", EconomyAnalyticsContext.SpinnerNormal);

    public void PayDoubled(Vector2 origin) => Pay(times: 2, origin, "double_ad", EconomyAnalyticsContext.SpinnerDoubleAd);

    private void Pay(int times, Vector2? origin, string claimMode, Func<string, EconomyAnalyticsContext> contextOf)
    {
        if (Prefs.OwedWheelPrize is not { } prize)
            return;

        Prefs.OwedWheelPrize = null;
        string transactionId = RevenueAnalytics.NewAttemptId();
        coinGrantFlow.Grant(prize * times, origin, "Reward", "Spinner", economyAnalyticsContext: contextOf(transactionId));
        ProductAnalytics.TrackSpinnerClaimed(claimMode, "coin", prize * times, transactionId);
    }
}
