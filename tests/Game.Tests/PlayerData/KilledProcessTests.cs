/*
 * Kills a process that pays out rewards without end, six times on the same data folder and a
 * little later each round, then opens the folder here and compares what was saved. Odd rounds also
 * empty the database file, so the spare alone must hold the confirmed coins. The balance, the
 * claimed gifts and the level lists must all tell of the same payment.
 */
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.PlayerData;

public sealed class KilledProcessTests
{
    [Fact]
    public void A_kill_in_the_middle_of_writing_loses_no_payment_and_splits_no_frame()
    {
        using var machine = new TestMachine();
        var errors = new List<string>();
        for (int round = 0; round < 6; round++)
        {
            int confirmed;
            using (var process = new HeadlessProcess(EndlessRewards.Command, machine.DataFolder))
            {
                confirmed = int.Parse(process.ReadLine());
                Thread.Sleep(round * 7);
            }

            // A payment ends with the spare's renewal, and payments never stop: the kill also finds that under way.
            bool losesFile = round % 2 == 1;
            if (losesFile)
                File.WriteAllText(Path.Combine(machine.DataFolder, SqliteMedium.FileName), "");

            errors.Clear();
            machine.Medium = new SqliteMedium(machine.DataFolder, errors.Add);
            using var game = HeadlessGame.StartEmpty(machine);
            int coins = Prefs.Coins;
            Assert.Equal((losesFile, losesFile ? 1 : 0), (game.App.Store.CameFromSpare, errors.Count));
            Assert.InRange(coins, confirmed, int.MaxValue);
            // Each coin above the starting 290 has a gift of the same number: with 293 coins,
            // gifts 291 to 293 are claimed and 294 is not.
            Assert.All(Enumerable.Range(291, coins - 290), gift => Assert.True(Prefs.IsClaimedGift($"{gift}")));
            Assert.False(Prefs.IsClaimedGift($"{coins + 1}"));
            Assert.All(Enumerable.Range(0, 100), level => Assert.Equal([coins], Prefs.GetPanWordIndexes(level)));
            game.Quit();
        }
    }
}
