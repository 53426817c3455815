using Quorvanta.Desktop;

namespace Quorvanta.Headless;

/// <summary>Buys the shop's smallest pack again and again, and prints a line after every click on "buy".</summary>
public static class EndlessPurchases
{
    public const string Command = "endless-purchases";
    public const string Pack = "1405.05.android.coinPack1";

    public static void Run(HeadlessGame game)
    {
        // Too early for any lesson on the home screen.
        Prefs.Language = Prefs.CurrentLanguage = "English";
        (Prefs.UnlockedLevel, Prefs.FirstAskLanguage) = (2, true);
        Prefs.SetPlayedGame();
        Prefs.CurrentLanguage = "";
        Composition.StartGame(game.App);
        game.AdvanceUntil(() => game.CanTap("OpenShop"));
        game.Advance(1);
        game.Tap("OpenShop");

        // One look at the screen before every step: a purchase that the last run left open may close the panel at any moment.
        while (true)
        {
            if (game.CanTap("TestPurchase/Buy") && game.Find("TestPurchase/Buy").Get<Button>().CanBeUsed)
            {
                game.Tap("TestPurchase/Buy");
                Console.WriteLine("buying");
            }
            else if (game.CanTap($"{Pack}/Price"))
            {
                game.Tap($"{Pack}/Price");
            }

            Thread.Sleep(Prefs.PendingPurchase == "" ? 0 : 16);
            game.Frame();
        }
    }
}
