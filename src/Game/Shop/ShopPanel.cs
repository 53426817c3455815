/*
 * Builds the shop's list of bundles, free packs and paid packs, and rebuilds it after a purchase,
 * a claim or the end of a special bundle. Opening the view runs BuildListAsync, which adds the
 * entries to a hidden list, waits until they have loaded and then fades the list in. Later changes
 * go through RefreshAsync, which clears the list and builds it in the next frame. CleanUp raises
 * _loadGeneration, and a build that finds a newer number gives up without showing anything.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Shop;

/// <summary>The view "Shop". Its list is built out of sight and appears whole; a purchase or a bundle's end builds it anew.</summary>
public sealed class ShopPanel : Component
{
    internal const float ListWidth = 992;

    private const string BannerBlocker = "ShopPanel";
    private const float TopBarMiddle = 86;
    private const float ListTop = 164;
    private const float Gap = 44;

    private IPlayerMonetizationService _monetization = null!;
    private AdManager _adManager = null!;
    private IFreeBundleClaimService _freeBundles = null!;
    private Fill _wall = null!;
    private Painted _lattice = null!;
    private ScrollView _list = null!;
    private SceneObject _bundlesContent = null!;
    private SceneObject _freeCoinContent = null!;
    private SceneObject _coinItemsContent = null!;
    /// <summary>
    /// Number of the current build. CleanUp raises it, which makes older builds out of date.
    /// </summary>
    private int _loadGeneration;
    /// <summary>
    /// True while a refresh waits for the next frame.
    /// </summary>
    private bool _isRefreshing;
    /// <summary>
    /// Id of the segment's bundle in the current list, compared with each purchase to see whether
    /// the segment's offer is used up.
    /// </summary>
    private string _segmentBundle = "";

    public void Construct(IPlayerMonetizationService monetization, AdManager adManager, IFreeBundleClaimService freeBundles) =>
        (_monetization, _adManager, _freeBundles) = (monetization, adManager, freeBundles);

    protected override void Build()
    {
        UiPanel view = Object.Get<UiPanel>();
        SceneObject wall = Object.AddChild("Wall");
        wall.CoversWindow = wall.BlocksPointer = true;
        _wall = wall.Add<Fill>();
        _lattice = wall.Add(new Painted { BakesAhead = true });

        _list = Object.AddChild("List").Add<ScrollView>();
        _list.Content.Add(new VerticalLayout { Padding = new Padding(0, 40, 0, 56), Spacing = Gap, FitsHeight = true });
        _bundlesContent = AddSection("Bundles", new VerticalLayout { Spacing = Gap + Tokens.Space.S });
        _freeCoinContent = AddSection("FreeCoins", new VerticalLayout { Spacing = Gap });
        // Three cards of 316 and two gaps of 22 make 992, exactly ListWidth; a change to one of
        // these needs the others checked.
        _coinItemsContent = AddSection("Packs", new GridLayout { CellSize = PaidPackCard.CardSize, Spacing = new(22, Gap), Columns = 3 });

        view.BackButton = Object.AddIconButton("Close", Icons.Back, onTapped: view.Hide)
            .At(Anchor.TopStart, Tokens.Space.SafeMargin + Tokens.Size.IconButton / 2, TopBarMiddle).Button;
        Band title = Object.AddBand("Title", "SHOP/TITLE", 92).At(Anchor.Top, 0, TopBarMiddle);
        title.MinWidth = title.MaxWidth = 390;
        title.Label.Size = Tokens.Type.Heading.Size;
        title.Glaze = Tokens.Button.Danger;
        CoinCounter.AddTo(Object);

        view.When(DisplayableLayoutStateEnum.Showing, () =>
        {
            view.IgnoreDoubleClick();
            // Comes before the list is built, so that the entries are made after an open purchase
            // has been dealt with.
            StoreEventHandler.Instance.SettleOpenPurchase();
            RunWhileEnabled(BuildListAsync);
        });
    }

    protected override void OnEnabled()
    {
        // Set first, because the lattice below takes its colours from the wall.
        _wall.Color = ThemeHandler.Season.Scrim.WithOpacity(1);
        _lattice.Painting = new ShopBackdrop(_wall.Color, _wall.Color.Mix(ThemeHandler.Season.SkyTop, 0.22f));
        _adManager.SuppressBannerAd(BannerBlocker);
        StoreEventHandler.OnPurchased += SuccessfulPurchased;
        _freeBundles.Claimed += OnBundleClaimed;
    }

    // No banner shows here, so the list runs on through its strip.
    protected override void OnResized() => _list.Stretch(top: ListTop, bottom: -App.Current.Stage.BottomInset);

    protected override void OnDisabled()
    {
        // Unsubscribed before the clean-up, as the store's event is static and would keep calling
        // a closed shop.
        StoreEventHandler.OnPurchased -= SuccessfulPurchased;
        _freeBundles.Claimed -= OnBundleClaimed;
        CleanUp();
        _adManager.ResumeBannerAd(BannerBlocker);
    }

    private SceneObject AddSection(string name, Layout layout)
    {
        layout.FitsHeight = true;
        return _list.Content.AddChild(name).Sized(ListWidth).Add(layout).Object;
    }

    private async Task BuildListAsync(CancellationToken disabled)
    {
        CleanUp();
        // Read after CleanUp has raised it, so this build owns the new number.
        int generation = _loadGeneration, loading = 0;
        RemoteConfigController config = RemoteConfigController.Instance;
        foreach (ShopBundleItemModel special in ChooseSpecialBundles(config))
        {
            if (special is ShopSegmentItemModel)
                _segmentBundle = special.Id;
            Add(_bundlesContent, new BundleCard(isSpecial: true), special).OnTimerFinished += FinishedBundlesOffer;
        }

        if (config.StaticBundles.FindForShop() is { } lasting)
            Add(_bundlesContent, new BundleCard(isSpecial: false), lasting);
        // A missing config or pack list counts as empty, and the bundles still appear.
        foreach (CoinItemModel pack in config.ShopConfig?.CoinItems?.Where(pack => pack.IsValid()) ?? [])
            Add<ShopItem>(pack.IsFree ? _freeCoinContent : _coinItemsContent, pack.IsFree ? new FreePackRow() : new PaidPackCard(), pack);

        // Ends when all entries have loaded, or at once when a newer build has taken over.
        await Wait.Until(() => generation != _loadGeneration || loading == 0, disabled);
        if (generation == _loadGeneration)
            await ShowListAsync();

        T Add<T>(SceneObject section, T entry, ShopItemModel item) where T : ShopItem
        {
            // Counted before Initialize, because an entry may call back within that call, as a
            // pack that removes itself does. The count would otherwise drop below zero first.
            loading++;
            section.AddChild(item.Id).Add(entry).Initialize(item, onLoaded: () => loading--);
            return entry;
        }
    }

    /// <summary>
    /// The welcome pack stands alone. No occasional bundle hides the segment's offer: its countdown began in a level, and the player may
    /// look for it here.
    /// </summary>
    private IEnumerable<ShopBundleItemModel> ChooseSpecialBundles(RemoteConfigController config)
    {
        ShopBundleItemModel? occasional = config.OccasionalBundles.FindForShop();
        ShopSegmentItemModel? segment = occasional is ShopWelcomeBackModel
            ? null
            : config.SegmentBundles.Items?.Find(bundle => bundle.IsValid(_monetization.PlayerSegment()));
        // Drops whichever is null and puts the segment's bundle above the occasional one.
        return new[] { segment, occasional }.OfType<ShopBundleItemModel>();
    }

    private async Task ShowListAsync()
    {
        // Empty sections are hidden, so that they leave no gap in the layout.
        foreach (SceneObject section in _list.Content.Children)
            section.SetActive(section.Children.Count > 0);
        _list.Object.SetActive(true);
        _list.Content.Get<VerticalLayout>().RebuildNow();
        _list.NormalizedPosition = 0;
        // Transparent while the graphics are baked, then faded in, so that the player does not see
        // the list arrive in pieces.
        _list.Object.Alpha = 0;
        await BakedGraphic.BakeBranchAsync(_list.Object, _list.WhileEnabled);
        await _list.Object.FadeTo(1, Tokens.Motion.Scrim.Seconds).BoundTo(_list.WhileEnabled);
    }

    private void CleanUp()
    {
        _loadGeneration++;
        _segmentBundle = "";
        _list.Object.SetActive(false);
        foreach (SceneObject section in _list.Content.Children)
            section.DestroyChildren();
    }

    // The list is rebuilt after a claim, so the second half of a double click could hit another item's price.
    private void OnBundleClaimed(string bundleId)
    {
        Object.Get<UiPanel>().IgnoreDoubleClick();
        SuccessfulPurchased(bundleId);
    }

    private void SuccessfulPurchased(string productId)
    {
        // Compared before the refresh starts, since CleanUp resets the id.
        if (productId == _segmentBundle)
            _monetization.DeactiveSegmentationOffer();
        RunWhileEnabled(RefreshAsync);
    }

    private void FinishedBundlesOffer()
    {
        _monetization.DeactiveSegmentationOffer();
        RunWhileEnabled(RefreshAsync);
    }

    private async Task RefreshAsync(CancellationToken disabled)
    {
        // A second request within the same frame is dropped, as the waiting one will build from
        // the latest state anyway.
        if (_isRefreshing)
            return;

        _isRefreshing = true;
        try
        {
            CleanUp();
            await Wait.NextFrame(disabled);
        }
        finally
        {
            // Lowered even when the wait is cancelled, or no later refresh would run. It is down
            // before the build starts, so a purchase during the build can start a new one, which
            // replaces it.
            _isRefreshing = false;
        }

        await BuildListAsync(disabled);
    }
}
