/*
 * Opens the shop and carries two signs: a reminder of free coins and an attention mark for
 * bundles. While enabled, it listens to the segment offers, both free claim services and store
 * purchases, and each of these events leads to RefreshSigns, which works out both signs again from
 * the remote config. Construct must have supplied the services before the button is enabled.
 */
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Economy;

/// <summary>On "Home" and "Gameplay" it also points out free coins and offers.</summary>
public sealed class OpenShopButton() : OnlinePanelButton(ViewNames.Shop)
{
    private IPlayerMonetizationService _monetization = null!;
    private FreePackClaimService _freePacks = null!;
    private IFreeBundleClaimService _freeBundles = null!;

    public SceneObject? FreeCoinReminder { get; init; }

    public void Construct(
        IPlayerMonetizationService monetization, FreePackClaimService freePacks, IFreeBundleClaimService freeBundles) =>
        (_monetization, _freePacks, _freeBundles) = (monetization, freePacks, freeBundles);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _monetization.OnAvailableSegmentationOffer += RefreshSigns;
        _monetization.OnUnavailableSegmentationOffer += RefreshSigns;

        // The shop may have been opened by another way than this button, and offers have popups of their own.
        _freePacks.Claimed += OnItemTaken;
        _freeBundles.Claimed += OnItemTaken;
        StoreEventHandler.OnPurchased += OnItemTaken;
    }

    /// <summary>
    /// Mirrors the subscriptions of OnEnabled; one left behind would keep a disabled button
    /// refreshing, and enabling again would double it.
    /// </summary>
    protected override void OnDisabled()
    {
        _monetization.OnAvailableSegmentationOffer -= RefreshSigns;
        _monetization.OnUnavailableSegmentationOffer -= RefreshSigns;
        _freePacks.Claimed -= OnItemTaken;
        _freeBundles.Claimed -= OnItemTaken;
        StoreEventHandler.OnPurchased -= OnItemTaken;
    }

    protected override void RefreshSigns()
    {
        RemoteConfigController config = RemoteConfigController.Instance;
        bool advertises = ParentView is "Home" or "Gameplay";
        // A missing config or list counts as no free item. Unlike the bundle mark below, the
        // reminder also needs a connection.
        FreeCoinReminder?.SetActive(
            advertises && IsOnline && config.ShopConfig?.CoinItems?.Exists(item => item.IsActiveFreeItem()) == true);
        // One valid bundle of either kind is enough; segment bundles are tested against the
        // player's current segment. On other views this passes false, which clears the mark.
        SetAttention(advertises && (config.OccasionalBundles.Items?.Exists(item => item.IsValid()) == true
            || config.SegmentBundles.Items?.Exists(item => item.IsValid(_monetization.PlayerSegment())) == true));
    }

    private void OnItemTaken(string itemId) => RefreshSigns();
}
