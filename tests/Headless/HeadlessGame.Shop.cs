namespace Quorvanta.Headless;

public sealed partial class HeadlessGame
{
    /// <summary>After a click on a price: waits for the store's buy button to wake, and clicks it.</summary>
    public void TapBuy()
    {
        AdvanceUntil(() => Shows("TestPurchase/Buy") && Find("TestPurchase/Buy").Get<Button>().CanBeUsed);
        Tap("TestPurchase/Buy");
    }

    /// <summary>After a click on a price: buys, and waits until the store's panel has gone.</summary>
    public void ConfirmPurchase(bool realTime = false)
    {
        TapBuy();
        AdvanceUntil(() => !Shows(ViewNames.TestPurchase), realTime: realTime);
    }
}
