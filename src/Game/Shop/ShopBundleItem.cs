/*
 * Adds a title, contents and an optional countdown to a shop entry, and handles the claim of a
 * free bundle. Subclasses create the parts in Build; Fill then writes the model into them.
 */
using Quorvanta.Game.Economy.Offers;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Shop;

/// <summary>A bundle, with a countdown if it has an end.</summary>
public abstract class ShopBundleItem : ShopItem
{
    private IFreeBundleClaimService _freeBundleClaimService = null!;

    /// <summary>The bundle has run out.</summary>
    public event Action? OnTimerFinished;

    protected Text TitleText { get; set; } = null!;

    protected OfferContents Contents { get; set; } = null!;

    protected CountdownTimer Timer { get; set; } = null!;

    public void Construct(IFreeBundleClaimService freeBundleClaimService) => _freeBundleClaimService = freeBundleClaimService;

    /// <summary>
    /// Does nothing before the first Initialize, as there is no model yet; on a later enabling it
    /// starts the countdown again.
    /// </summary>
    protected override void OnEnabled() => StartCountdown();

    protected override void Fill(ShopItemModel itemModel)
    {
        TitleText.LocalizeConfigured(itemModel.Title, "LIVEOPS/OFFER/TITLE");
        Contents.Show(itemModel);
        Picture.Object.SetActive(!string.IsNullOrEmpty(itemModel.Icon));
        Timer.Object.SetActive(itemModel is ShopBundleItemModel { HasExpireDate: true });
        StartCountdown();
    }

    protected override void OnFreeItemPurchaseRequested()
    {
        // Locked before the claim, so that a second tap cannot claim while this one is handled.
        // Only a rejected claim unlocks it.
        PurchaseButton.Button.Interactable = false;
        FreeBundleClaimResult claim = _freeBundleClaimService.TryClaim(Model as ShopBundleItemModel, Object.WorldCentre);
        if (!claim.Succeeded)
        {
            PurchaseButton.Button.Interactable = true;
            MyDebug.LogWarning($"Free bundle claim rejected ({claim.FailureReason}): {Model?.Id}");
            return;
        }

        // In the shop, the claim has already torn the list down.
        if (!IsDestroyed)
            RaiseSuccess();
        // Asked again because a listener of RaiseSuccess may have destroyed the entry.
        if (!IsDestroyed)
            Object.SetActive(false);
    }

    private void StartCountdown()
    {
        if (Model is not ShopBundleItemModel { HasExpireDate: true } bundle)
            return;
        // Assigned rather than added, so that repeated starts still report the end once.
        Timer.OnTimerFinished = () => OnTimerFinished?.Invoke();
        Timer.StartCountdownWithDayFormat(bundle.ExpireAt);
    }
}
