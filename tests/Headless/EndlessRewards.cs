namespace Quorvanta.Headless;

/// <summary>Pays one coin for one gift in every frame, and prints the balance whenever it is known to be on the disk.</summary>
public static class EndlessRewards
{
    public const string Command = "endless-rewards";

    public static void Run(HeadlessGame game)
    {
        while (true)
        {
            Prefs.Coins++;
            game.App.Store.Save();

            // Keeps the writer busy, so that a kill finds it in the middle of a transaction.
            for (int level = 0; level < 100; level++)
                Prefs.SetPanWordIndexes(level, [Prefs.Coins]);
            Prefs.ClaimedGift($"{Prefs.Coins}");

            if (Prefs.Coins % 25 == 0)
            {
                int paid = Prefs.Coins;
                _ = game.App.Store.CommitDurablyAsync()
                    .ContinueWith(_ => Console.WriteLine(paid), TaskContinuationOptions.OnlyOnRanToCompletion);
            }

            game.Frame();
            Thread.Sleep(1);
        }
    }
}
