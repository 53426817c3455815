/*
 * Switches a coin pack between a button that can be pressed and a locked one that counts down.
 * CheckToShowTimer decides from the pack's remaining seconds and passes the result to
 * ShowAvailable, which subclasses extend. It runs on enabling and on each Fill; a claim of this
 * pack and the end of the countdown lead there through Initialize.
 */
using Quorvanta.Game.Economy.Offers;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Shop;

/// <summary>A pack of coins. Once it is used up, its button counts down to its return.</summary>
public abstract class ShopCoinItem : ShopItem
{
    private FreePackClaimService _claims = null!;
    private ButtonLook _look;
    /// <summary>
    /// Real time before which another free claim is ignored.
    /// </summary>
    private double _restsUntil;

    protected Text CoinText { get; set; } = null!;

    private CountdownTimer Timer { get; set; } = null!;

    private CoinItemModel? Pack => Model as CoinItemModel;

    public void Construct(FreePackClaimService claims) => _claims = claims;

    /// <summary>A pack that is no longer on offer removes itself.</summary>
    public override void Initialize(ShopItemModel itemModel, Action? onLoaded = null)
    {
        if (itemModel is CoinItemModel && itemModel.IsValid())
        {
            base.Initialize(itemModel, onLoaded);
            return;
        }

        Object.Destroy();
        // Still reported for a removed pack, since ShopPanel waits until each entry it added has
        // called back.
        onLoaded?.Invoke();
    }

    protected FaceButton AddPurchaseButton(ButtonLook look)
    {
        _look = look;
        PurchaseButton = Object.AddPriceButton(look, ClickPurchaseButton);
        Text time = PurchaseButton.Face.Body.AddLabel("Timer", null, Tokens.Type.ButtonSmall, Tokens.Button.Disabled.Text).Stretch();
        // At zero the same model is initialised again, which unlocks the button, or removes the
        // pack if it is no longer valid.
        Timer = time.Object.Add(new CountdownTimer { TimerText = time, OnTimerFinished = () => Initialize(Model!) });
        return PurchaseButton.Face;
    }

    protected override void OnEnabled()
    {
        _claims.Claimed += OnClaimed;
        CheckToShowTimer();
    }

    protected override void OnDisabled() => _claims.Claimed -= OnClaimed;

    protected override void Fill(ShopItemModel itemModel)
    {
        CoinText.Value = LocalizationUtils.AddDividerToNumber(itemModel.Coin);
        CheckToShowTimer();
    }

    protected virtual void ShowAvailable(bool isAvailable)
    {
        FaceButton button = PurchaseButton.Face;
        button.Look = isAvailable ? _look : ButtonLook.Locked;
        // Pack is not null here, because CheckToShowTimer returns early without one.
        button.Icon = isAvailable && Pack!.ClaimByAd() ? Icons.Video : null;
        button.Label.Object.SetActive(isAvailable);
        Timer.Object.SetActive(!isAvailable);
    }

    protected override void ClickPurchaseButton()
    {
        // An active timer means that the pack is resting, so the click goes no further than the
        // log.
        if (Timer.Object.ActiveSelf)
            MyDebug.Info("Show Timer!");
        else
            base.ClickPurchaseButton();
    }

    protected override void OnFreeItemPurchaseRequested()
    {
        // The second half of a double click must not start the ad for the next claim.
        if (App.Current.Time.RealNow < _restsUntil)
            return;

        _restsUntil = App.Current.Time.RealNow + UiPanel.DoubleClickSeconds;
        _claims.Claim(Pack!, Object.WorldCentre);
    }

    private void OnClaimed(string packId)
    {
        // The event carries the id of whichever pack was claimed, and the others ignore it.
        if (!IsDestroyed && Model?.Id == packId)
            Initialize(Model);
    }

    private void CheckToShowTimer()
    {
        if (Pack is null)
            return;

        // With 90 seconds left the button locks and counts to a moment 90 seconds from now; with 0
        // or less it is open.
        int seconds = Pack.RemainingTimeToActive();
        ShowAvailable(seconds <= 0);
        if (seconds > 0)
            Timer.StartCountdown(TimeController.GetCurrentTime(DateTimeKind.Utc).AddSeconds(seconds));
    }
}
