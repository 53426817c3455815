using Quorvanta.Desktop;

namespace Quorvanta.Headless;

/// <summary>Buys the shop's smallest pack again and again, and prints a line after every click on "buy".</summary>
public static class EndlessPurchases
{
    public const string Command = "endless-purchases";
    public const string Pack = "1405.05.android.coinPack1";

    public static void Run(HeadlessGame game)
    {
        Tour.Prepare(game.App);
        Composition.StartGame(game.App);
        game.AdvanceUntil(() => game.CanTap("OpenShop"));
        game.Advance(1);
        game.Tap("OpenShop");
        while (true)
        {
            game.AdvanceUntil(() => game.CanTap($"{Pack}/Price"), realTime: true);
            game.Tap($"{Pack}/Price");

            // A purchase that the last run left open may be granted now, and closes the panel.
            game.Advance(1);
            if (!game.Shows(ViewNames.TestPurchase))
                continue;
            game.TapBuy();
            Console.WriteLine("buying");
            game.AdvanceUntil(() => !game.Shows(ViewNames.TestPurchase), realTime: true);
        }
    }
}
