/*
 * Holds what the shop tests share: a game with a known player, short ways to the sample's bundles,
 * and the player's moves in the shop as extensions of HeadlessGame. AtHome comes first, since the
 * config and clock members read the running game. Buy builds on TapPrice and expects the shop, or
 * another entry of that name, to be on the screen.
 */
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Shop;

internal static class ShopRig
{
    public const string FreePack = "daily_free_coins";
    public const string SmallPack = EndlessPurchases.Pack;

    public static RemoteConfigController Config => RemoteConfigController.Instance;

    /// <summary>
    /// Entries are picked by their place in the sample config and looked up at each use, so
    /// reordering the sample changes what the tests get.
    /// </summary>
    public static ShopBundleItemModel FreeBundle => Config.OccasionalBundles.Items![0];

    public static ShopBundleItemModel SeasonBundle => Config.OccasionalBundles.Items![1];

    public static ShopBundleItemModel GardenBundle => Config.StaticBundles.Items![0];

    public static DateTime Now => TimeController.GetCurrentTime(DateTimeKind.Local);

    /// <summary>A player on the home screen, with 290 coins and an ad network that the test controls.</summary>
    public static HeadlessGame AtHome(int levelNumber = 3, string language = "English")
    {
        HeadlessGame game = HeadlessGame.StartEmpty();
        game.Machine.ScriptAds().Prepare = _ => PlayScreen.GivePast(levelNumber, language);
        // The first start merely provides a machine. The restart is what runs the preparation and
        // gives the player his past.
        game.Restart();
        game.Advance(1);
        return game;
    }

    /// <summary>Both kinds of bundle, whatever the player's level.</summary>
    public static void OfferEverything()
    {
        (SeasonBundle.Level, SeasonBundle.ExpireAt) = (0, Now.AddHours(18.4));
        GardenBundle.Level = 0;
    }

    public static ShopSegmentItemModel StarterPack()
    {
        ShopSegmentItemModel starter = Config.SegmentBundles.Items![0];
        starter.ExpireAt = Now.AddHours(24);
        return starter;
    }

    extension(HeadlessGame game)
    {
        /// <summary>The ids of the listed bundles, from the top.</summary>
        public string Bundles => game.Shows("Shop/Bundles") ? string.Join(' ', game.Find("Shop/Bundles").Children.Select(c => c.Name)) : "";

        public void OpenShop()
        {
            game.Tap("OpenShop");
            game.Advance(0.6);
        }

        public void CloseShop()
        {
            game.Tap("Shop/Close");
            // Waits until no panel at all is showing, so one left behind the shop is noticed too.
            game.AdvanceUntil(() => !game.Get<IUiManager>().IsPanelShowing);
        }

        /// <summary>Scrolls to an entry if need be, and clicks its price.</summary>
        public void TapPrice(string itemId)
        {
            game.WaitFor($"{itemId}/Price");
            // Scrolls once, and then taps whether or not that brought the price into reach.
            if (!game.CanTap($"{itemId}/Price"))
            {
                game.TurnWheel(new Vector2(540, 960), notches: -10);
                game.Advance(0.6);
            }
            game.Tap($"{itemId}/Price");
        }

        // Returns half a second after confirming without looking at the outcome, so tests of
        // failing purchases can use it as well.
        public void Buy(string itemId)
        {
            game.TapPrice(itemId);
            game.ConfirmPurchase();
            game.Advance(0.5);
        }
    }
}
