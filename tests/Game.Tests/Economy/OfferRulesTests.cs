/*
 * Checks when shop offers count as valid: price and currency, coins, purchase limits, level, dates
 * and timed windows. Each test builds an item model by hand, asks it for its verdict, then moves
 * the game's clock and asks again. Purchases are recorded through ShopRemoteConfigUtils under the
 * item's Uuid, and opened windows are remembered outside the model, so a newly built model with
 * the same identity carries on where the former one stood. MoveTo, SetClockAhead and PassHours
 * drive one clock that belongs to the game instance.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Economy;

public sealed class OfferRulesTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so purchases, windows and
    /// clock shifts do not leak from one case into the next.
    /// </summary>
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    // Away from UTC, so that mixing the two clocks shows.
    public OfferRulesTests() => MoveTo(hoursEast: 3.5);

    /// <summary>
    /// Read through the game's own controller, so it follows the shifted clock and zone; the system
    /// clock would not match the dates that the models compare.
    /// </summary>
    private static DateTime Now => TimeController.GetCurrentTime(DateTimeKind.Local);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A free bundle may have no currency but must cost 0, so 0.5 contradicts it. A paid one needs
    /// a finite price above 0 and a currency that is not blank.
    /// </summary>
    [Theory]
    [InlineData(true, 0, null, true)]
    [InlineData(true, 0.5, "IRT", false)]
    [InlineData(false, 100, "IRT", true)]
    [InlineData(false, 0, "IRT", false)]
    [InlineData(false, 100, " ", false)]
    [InlineData(false, double.PositiveInfinity, "IRT", false)]
    public void Only_a_sensible_price_is_offered_or_accepted(bool isFree, double price, string? currency, bool valid)
    {
        var bundle = new ShopBundleItemModel
        {
            Id = "a",
            Uuid = "a",
            IsEnabled = true,
            IsFree = isFree,
            Price = price,
            CurrencyCode = currency,
            Coin = 100,
        };

        Assert.Equal(valid, bundle.IsValid());
        // The configuration validator must reach the same verdict as the bundle itself, or an
        // offer could pass on loading and then be refused.
        Assert.Equal(valid, ShopConfigValidator.IsValidBundles(new StaticBundlesModel { Items = [bundle] }));
    }

    /// <summary>
    /// With 0 coins, ad removal alone carries the bundle, and just while ads are still there to
    /// remove. Negative coins spoil the bundle even if it removes ads.
    /// </summary>
    [Theory]
    [InlineData(100, false, false, true)]
    [InlineData(0, true, false, true)]
    [InlineData(0, false, false, false)]
    [InlineData(-100, true, false, false)]
    [InlineData(100, true, true, true)]
    [InlineData(0, true, true, false)]
    public void What_takes_coins_or_gives_nothing_is_not_on_offer(int coins, bool removesAds, bool areAdsRemoved, bool isOffered)
    {
        Prefs.AreAdsRemoved = areAdsRemoved;
        var bundle = new ShopBundleItemModel { IsEnabled = true, Price = 1, CurrencyCode = "USD", Coin = coins, RemoveAds = removesAds };
        var gift = new GiftModel { GiftId = "a", IsEnabled = true, Coin = coins };

        // The gift has no ad removal to fall back on, so its verdict depends on coins > 0 alone:
        // the row (0, true, false) gives a valid bundle and an invalid gift.
        Assert.Equal((isOffered, coins > 0), (bundle.IsValid(), gift.IsValid));
    }

    /// <summary>
    /// Equal neighbours such as 3000, 3000 are refused, so the rise is strict. The value -1 passes
    /// in last place but fails between 0 and 500.
    /// </summary>
    [Theory]
    [InlineData(true, new[] { 0, 3000, 10000, -1 })]
    [InlineData(false, new[] { 0, 3000, 3000 })]
    [InlineData(false, new[] { 0, -1, 500 })]
    public void Spender_thresholds_must_rise(bool valid, int[] thresholds) => Assert.Equal(
        valid,
        ShopConfigValidator.IsValidSpenderSegmentation(new SpenderSegmentation
        {
            SpendersPurchasedCoins = [.. thresholds.Select(coins =>
                new SpenderPurchasedCoin { SpenderType = "a", PurchasedCoins = coins })],
        }));

    [Fact]
    public void A_daily_pack_is_free_once_then_needs_videos_then_waits_for_the_next_day()
    {
        // With a limit of 3 and a threshold of 2, the first claim leaves 2, and from then on the
        // pack is claimed by ad. The interval of 86,400 seconds is one day.
        var limit = new PurchaseLimitModel { ActiveLimit = true, LimitCount = 3, FreeToAdThreshold = 2, ResetInterval = 86_400 };
        var pack = new CoinItemModel { Uuid = "daily", IsEnabled = true, IsFree = true, Coin = 25, PurchaseLimit = limit };
        Assert.True(pack.IsActiveFreeItem());

        ShopRemoteConfigUtils.SetItemPurchased(pack.Uuid);
        Assert.Equal((true, false, 0), (pack.ClaimByAd(), pack.IsActiveFreeItem(), pack.RemainingTimeToActive()));

        PassHours(1);
        ShopRemoteConfigUtils.SetItemPurchased(pack.Uuid);
        ShopRemoteConfigUtils.SetItemPurchased(pack.Uuid);
        // All 3 claims are used, yet the pack stays valid while it waits. The day runs from the
        // first claim, made an hour ago, which leaves 23 hours, not 24.
        Assert.Equal((true, 23 * 3600), (pack.IsValid(), pack.RemainingTimeToActive()));

        // The pack holds this same limit object, so the change reaches it at once. With no
        // interval the used-up count does not reset, and the wait becomes Never.
        limit.ResetInterval = 0;
        Assert.Equal((false, CoinItemModel.Never), (pack.IsValid(), pack.RemainingTimeToActive()));

        limit.ResetInterval = 86_400;
        // 1 + 23 hours complete the day since the first claim, and the pack is free again without
        // an ad.
        PassHours(23);
        Assert.True(pack.IsActiveFreeItem());
    }

    [Fact]
    public void A_count_of_minus_one_limits_no_pack_and_leaves_a_free_bundle_its_one_claim()
    {
        // Both items share this limit, so the different outcome after one claim comes from the
        // kind of item and not from its settings.
        var limit = new PurchaseLimitModel { ActiveLimit = true, LimitCount = -1 };
        var pack = new CoinItemModel { Uuid = "pack", IsEnabled = true, IsFree = true, Coin = 100, PurchaseLimit = limit };
        var gift = new ShopBundleItemModel { Uuid = "gift", IsEnabled = true, IsFree = true, Coin = 100, PurchaseLimit = limit };
        Assert.Equal((true, true), (pack.IsValid(), gift.IsValid()));

        ShopRemoteConfigUtils.SetItemPurchased("pack");
        ShopRemoteConfigUtils.SetItemPurchased("gift");
        Assert.Equal((true, 0, false), (pack.IsValid(), pack.RemainingTimeToActive(), gift.IsValid()));
    }

    [Fact]
    public void A_bundle_needs_its_level_and_its_dates()
    {
        var bundle = new ShopBundleItemModel
        {
            Uuid = "a",
            IsEnabled = true,
            IsFree = true,
            Coin = 100,
            StartAt = Now.AddHours(1),
            ExpireAt = Now.AddHours(3),
        };
        Assert.False(bundle.IsValid());

        PassHours(2);
        // Two hours in, the bundle is past its start at 1 hour and has 3 - 2 = 1 hour left, given
        // in seconds.
        Assert.Equal((true, 3600), (bundle.IsValid(), bundle.RemainingTime));

        bundle.Level = 1;
        Assert.False(bundle.IsValid());

        bundle.Level = 0;
        // The clock now stands exactly at ExpireAt, so this pins the end as exclusive.
        PassHours(1);
        Assert.False(bundle.IsValid());
    }

    [Fact]
    public void The_welcome_pack_opens_one_window_which_a_new_configuration_takes_up()
    {
        Prefs.FreeRewardHint = 0;
        Assert.False(Applied().IsValid());

        // Before this count is raised the pack is refused. The next two checks show that asking
        // with activeWhenCheck: false does not open the window either.
        Prefs.InterstitialAdShownCount = 2;
        Assert.False(Applied().IsValid(activeWhenCheck: false));
        Assert.False(Applied().IsActivated);

        // Opened while the clock was a year ahead, the window lasts no longer than any other once the clock is put right.
        SetClockAhead(days: 365);
        ShopWelcomeBackModel known = Applied();
        Assert.True(known.IsValid());
        SetClockAhead(days: 0);
        // The full 48 hours remain after the clock falls back a year. A window measured from the
        // stored future start would have run for 365 days more.
        Assert.Equal((true, 48 * 3600), (known.IsValid(), known.RemainingTime));

        PassHours(47);
        // A rebuilt pack finds the window already open: 48 - 47 = 1 hour left, with no activation
        // of its own.
        Assert.Equal((true, 3600), (Applied().IsValid(activeWhenCheck: false), Applied().RemainingTime));
        // Changing the time zone must not lengthen or shorten the window, so the remainder stays
        // at 3600 seconds both west and east of UTC.
        foreach (int zone in (int[])[-5, 9])
        {
            MoveTo(zone);
            Assert.Equal((true, 3600), (known.IsValid(), known.RemainingTime));
        }

        PassHours(1);
        // This check may activate, but the 48 hours are spent and no second window opens.
        Assert.False(Applied().IsValid());

        static ShopWelcomeBackModel Applied()
        {
            var pack = new ShopWelcomeBackModel
            {
                Uuid = "welcome",
                IsEnabled = true,
                Price = 1,
                CurrencyCode = "USD",
                Coin = 100,
                CooldownTimeHour = 48,
            };
            pack.Initialize();
            return pack;
        }
    }

    [Fact]
    public void A_segment_offer_comes_back_after_a_quiet_time_whether_missed_or_bought()
    {
        SetClockAhead(days: 365);
        Assert.Equal((true, true), Check());
        SetClockAhead(days: 0);
        // Still on but no longer new: the window opened under the advanced clock is recognised,
        // not opened a second time.
        Assert.Equal((true, false), Check());

        // The window lasts 2 hours and the quiet time 24. At 2 + 23 hours the offer is still
        // silent; one hour later it opens as new.
        PassHours(2 + 23);
        Assert.Equal((false, false), Check());
        PassHours(1);
        Assert.Equal((true, true), Check());

        ShopRemoteConfigUtils.SetItemPurchased("uuid");
        SetClockAhead(days: 365);
        // The purchase is stamped a year ahead, then the clock is put right. The quiet time must
        // still end after 24 hours, not after a year and a day.
        Prefs.LastPurchaseTime = Now.Ticks;
        SetClockAhead(days: 0);
        Assert.Equal((false, false), Check());
        PassHours(23);
        Assert.Equal((false, false), Check());
        PassHours(1);
        Assert.Equal((true, true), Check());
        // Opening the offer again has cleared the earlier purchase, so the same Uuid can be bought
        // once more.
        Assert.False(ShopRemoteConfigUtils.IsItemPurchasedBefore("uuid"));

        // Builds the model anew for each question, so that whatever the offer remembers has to
        // come from stored state.
        static (bool IsOn, bool IsNew) Check()
        {
            var offer = new ShopSegmentItemModel
            {
                Id = "id",
                Uuid = "uuid",
                IsEnabled = true,
                Price = 1,
                CurrencyCode = "USD",
                Coin = 100,
                CooldownTimeHour = 2,
                LastPurchaseLimitHour = 24,
            };
            offer.Initialize();
            return (offer.CheckAndActiveBundle(out bool isNew), isNew);
        }
    }

    /// <summary>
    /// 100,000,000 hours are over 11,000 years, which fits a TimeSpan but runs past the last
    /// DateTime; double.MaxValue does not even fit a TimeSpan. Neither may throw or end the offer.
    /// </summary>
    [Theory]
    [InlineData(100_000_000)]
    [InlineData(double.MaxValue)]
    public void An_offer_that_is_meant_never_to_end_is_on_at_every_visit(double hours)
    {
        for (int visits = 0; visits < 3; visits++)
        {
            var pack = new ShopRecurringItemModel { Uuid = "pack", IsEnabled = true, IsFree = true, Coin = 100, CooldownTimeHour = hours };
            var segment = new ShopSegmentItemModel
            {
                Id = "segment",
                IsEnabled = true,
                Price = 1,
                CurrencyCode = "USD",
                Coin = 100,
                CooldownTimeHour = hours,
            };
            pack.Initialize();
            segment.Initialize();
            Assert.Equal((true, true), (pack.IsValid(), segment.CheckAndActiveBundle(out _)));
            PassHours(24 * 365);
        }
    }

    private void MoveTo(double hoursEast) =>
        _game.Machine.Clock.SetLocalTimeZone(TimeZoneInfo.CreateCustomTimeZone("There", TimeSpan.FromHours(hoursEast), "There", "There"));

    /// <summary>
    /// Sets the shift rather than adding to it, so 0 puts the clock right. PassHours, by contrast,
    /// adds up from call to call.
    /// </summary>
    private void SetClockAhead(int days) => _game.Machine.Clock.Ahead = TimeSpan.FromDays(days);

    private void PassHours(double hours) => _game.Machine.Clock.Advance(TimeSpan.FromHours(hours));
}
