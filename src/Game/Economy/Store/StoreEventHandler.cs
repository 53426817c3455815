using System.Globalization;
using static Quorvanta.Game.Economy.EconomyReasons;

namespace Quorvanta.Game.Economy.Store;

/// <summary>The store front: reports offers, and leads a purchase from its price to the wallet, one at a time.</summary>
public sealed class StoreEventHandler(
    IPlayerMonetizationService monetization, PurchaseTransactionProcessor processor, IUiManager uiManager,
    IInternetConnectivityService connectivity)
{
    private const string Channel = "sandbox";

    private readonly HashSet<string> _usedAttemptIds = [];
    private Action<string>? _purchased;
    private Sale? _sale;

    /// <summary>The item with this id has been bought and handed out.</summary>
    public static event Action<string>? OnPurchased
    {
        add => Instance._purchased += value;
        remove => Instance._purchased -= value;
    }

    public static StoreEventHandler Instance => App.Service<StoreEventHandler>();

    /// <summary>The offer that was clicked last.</summary>
    public PurchaseAnalyticsContext? CurrentOffer { get; private set; }

    private Checkout Checkout => field ??= new Checkout(processor, OnGranted);

    public static PurchaseAnalyticsContext CreateAnalyticsContext(
        string itemId, string itemType, string placement, double price, string? currency) => new()
        {
            ImpressionId = RevenueAnalytics.NewAttemptId(),
            ItemId = itemId,
            ItemType = OrUnknown(itemType),
            Price = Math.Max(0, price),
            Currency = string.IsNullOrWhiteSpace(currency) ? "UNKNOWN" : currency,
            Store = Channel,
            Placement = OrUnknown(placement),
            PlayerSegment = Instance.CaptureSegment(),
            ConfigVersion = Prefs.CustomRemoteConfigVersion.ToString(CultureInfo.InvariantCulture),
            CreatedAtUnixSeconds = App.Current.Clock.GetUtcNow().ToUnixTimeSeconds(),
        };

    /// <returns>What the offer's view keeps for <see cref="TrackOfferClicked"/>.</returns>
    public static PurchaseAnalyticsContext TrackOfferShown(string itemId, string itemType, string placement, double price, string? currency)
    {
        PurchaseAnalyticsContext offer = CreateAnalyticsContext(itemId, itemType, placement, price, currency);
        RevenueAnalytics.TrackOfferShown(
            offer.ItemId, offer.ItemType, offer.Placement, offer.Price, offer.Currency,
            offer.ImpressionId, offer.PlayerSegment, offer.ConfigVersion, offer.Store);
        return offer;
    }

    public void TrackOfferClicked(PurchaseAnalyticsContext? offer)
    {
        if (offer is null)
            return;

        offer.PurchaseAttemptId = RevenueAnalytics.NewAttemptId();
        CurrentOffer = offer;
        RevenueAnalytics.TrackOfferClicked(
            offer.ItemId, offer.ItemType, offer.Placement, offer.Price, offer.Currency,
            offer.ImpressionId, offer.PurchaseAttemptId, offer.PlayerSegment, offer.ConfigVersion, offer.Store);
    }

    /// <summary>Opens the store's panel above the caller. Ignored while another purchase is open; refuses what is not on offer.</summary>
    /// <param name="onSuccess">Runs once the goods are on the disk. The caller's view may be gone by then.</param>
    /// <param name="offer">After <see cref="TrackOfferClicked"/>.</param>
    public void BuyItem(ShopItemModel item, Action? onSuccess, PurchaseAnalyticsContext? offer = null)
    {
        if (_sale is not null)
            return;

        if (!StoreClient.HasAddress)
        {
            uiManager.Complain("ALERT/SHOP/NOT_READY");
        }
        else if (!item.IsFree && IsOnOffer(item))
        {
            OpenAsync(_sale = new Sale(item, onSuccess, offer)).Forget();
        }
        else
        {
            MyDebug.LogWarning($"The item {item.Id} is not for sale.");
            uiManager.Complain(LocalizeStringKey.Alert.GeneralProblemAlert);
        }
    }

    /// <summary>Asks the store about a purchase whose answer never came, and hands it out if it was bought.</summary>
    public void SettleOpenPurchase() => Checkout.SettleAsync().Forget();

    /// <summary>For whatever offers something: the player has bought an item, here or on another computer.</summary>
    public void Announce(string itemId)
    {
        // That may have taken the open sale's item off offer, as when a bundle has removed the ads.
        if (_sale is { } sale && !IsOnOffer(sale.Item))
            Close(sale);
        Guard.RunEach(_purchased, itemId);
    }

    private static bool IsOnOffer(ShopItemModel item) =>
        item is ShopRecurringItemModel timed ? timed.IsValid(activeWhenCheck: false) : item.IsValid();

    private async Task OpenAsync(Sale sale)
    {
        UiView? view = await uiManager.GetView(ViewNames.TestPurchase);
        view?.Object.Get<TestPurchasePanel>().Initialize(sale.Item, () => PayAsync(sale).Forget());
        if (_sale != sale || await uiManager.ShowPanel(ViewNames.TestPurchase, ShowOrder.OVERRIDE_CURRENT, onHidden: Leave) is null)
            Leave();

        // A payment goes on without its panel.
        void Leave()
        {
            if (_sale == sale && !sale.IsPaying)
                _sale = null;

            // Pushed aside by a dialog, the panel would come back when its sale is over, and wait for ever.
            if (view is { IsStacked: true })
                view.Hide();
        }
    }

    private async Task PayAsync(Sale sale)
    {
        sale.IsPaying = true;
        try
        {
            await Checkout.SettleAsync();
            if (_sale != sale)
                return;

            // The store takes a repeated id for the same purchase, so the id of a click serves only once.
            string attemptId = sale.Offer?.PurchaseAttemptId is { Length: > 0 } clicked && _usedAttemptIds.Add(clicked)
                ? clicked
                : RevenueAnalytics.NewAttemptId();
            PaymentOutcome outcome = await Checkout.PayAsync(PurchaseNote.Of(sale.Item, attemptId));
            if (outcome == PaymentOutcome.Refused)
                uiManager.Complain(LocalizeStringKey.Alert.GeneralProblemAlert);
            else if (outcome == PaymentOutcome.Unanswered)
                uiManager.Complain(connectivity.IsOffline
                    ? LocalizeStringKey.Alert.UnavailableNetworkAlert
                    : LocalizeStringKey.Alert.SlowNetworkAlert);
        }
        finally
        {
            Close(sale);
        }
    }

    private void OnGranted(PurchaseNote note, string transactionId)
    {
        // The purchase may be an earlier attempt that was settled just now. If the open sale is for the same item, it ends as bought: a
        // player who tries again wants the item once.
        if (_sale is { } sale && (sale.Item.Uuid, sale.Item.Id) == (note.Uuid, note.Id))
        {
            sale.Offer?.TransactionId = transactionId;
            Close(sale);
            Guard.Run(() => sale.OnSuccess?.Invoke());
        }

        Announce(note.Id);
    }

    private void Close(Sale sale)
    {
        if (_sale != sale)
            return;
        _sale = null;
        uiManager.HideViewPanel(ViewNames.TestPurchase);
    }

    private string CaptureSegment()
    {
        string? segment = null;
        Guard.Run(
            () => segment = monetization.PlayerSegment(),
            failure => MyDebug.LogError($"Failed to capture purchase player segment: {failure}"));
        return OrUnknown(segment);
    }

    /// <summary>One purchase, from the click on a price to the closing of its panel.</summary>
    private sealed class Sale(ShopItemModel item, Action? onSuccess, PurchaseAnalyticsContext? offer)
    {
        public ShopItemModel Item => item;
        public Action? OnSuccess => onSuccess;
        public PurchaseAnalyticsContext? Offer => offer;
        public bool IsPaying { get; set; }
    }
}
