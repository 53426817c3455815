/*
 * Kills a separate game process during its purchases, five times over the same data folder, then
 * opens that folder in a game of its own and compares wallet, counter and store. The store and its
 * server live in the test's process, so their record outlasts each kill. StallingStore wraps the
 * store and can hold back one answer after the sale, with Sold and Killed as the signals between
 * the server and the test.
 */
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Store;

namespace Quorvanta.Game.Tests.Shop;

public sealed class KilledWhileBuyingTests
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    [Fact]
    public async Task Every_purchase_that_the_store_knows_is_in_the_wallet_once_wherever_the_process_was_killed()
    {
        using var machine = new TestMachine();
        StoreEndpoint store = machine.Services.Endpoint<StoreEndpoint>();
        using var stalling = new StallingStore(store);
        machine.Services.Override(stalling);
        await using var server = new LoopbackServer(machine.Services);
        Directory.CreateDirectory(machine.DataFolder);
        // Written before the first process starts, because the settings in the data folder are
        // what lead it to this server.
        File.WriteAllText(Path.Combine(machine.DataFolder, Settings.FileName), $$"""{ "Store.Url": "{{server.Address}}sandbox/v1" }""");

        // Three random moments, and the worst one: the store has sold, and the game will never hear so.
        int?[] millisecondsToLive = [Random.Shared.Next(40), null, Random.Shared.Next(150), Random.Shared.Next(600), null];
        foreach (int? milliseconds in millisecondsToLive)
        {
            stalling.Stalls = milliseconds is null;
            using (var process = new HeadlessProcess(EndlessPurchases.Command, machine.DataFolder))
            {
                // Waits for the process's first line, so the random delay does not run while it is
                // still starting.
                process.ReadLine();
                if (milliseconds is null)
                    Assert.True(await stalling.Sold.WaitAsync(Patience));
                else
                    await Task.Delay(milliseconds.Value);
            }
            if (milliseconds is null)
                stalling.Killed.Release();
        }

        machine.Medium = new SqliteMedium(machine.DataFolder, Assert.Fail);
        using var game = HeadlessGame.Start(machine);
        game.AdvanceUntil(() => Prefs.PendingPurchase == "", realTime: true);
        // A pack is worth 500 coins, and the two stalled rounds make sure of two sales, hence at
        // least 1000. Three sales would mean a wallet of 290 + 1500 = 1790.
        int bought = 500 * store.Purchases.Count;
        Assert.True(
            bought >= 1000 && Prefs.Coins == 290 + bought && Prefs.PurchasedCoins == bought,
            $"Sold {bought}, counted {Prefs.PurchasedCoins}, wallet {Prefs.Coins}; killed after [{string.Join(", ", millisecondsToLive)}]");
        game.Quit();
    }

    private sealed class StallingStore(StoreEndpoint store) : IEndpoint, IDisposable
    {
        public Route Route => store.Route;
        public bool Stalls { get; set; }
        public SemaphoreSlim Sold { get; } = new(0);
        public SemaphoreSlim Killed { get; } = new(0);

        public ServiceResponse Answer(ServiceRequest request)
        {
            // The store sells before the stall, so the purchase is on its record while the game
            // still waits.
            ServiceResponse answer = store.Answer(request);
            if (Stalls && request.Address.Segments[^1] == "purchases")
            {
                // Cleared before the signal, so that one request stalls per round and others are
                // answered at once.
                Stalls = false;
                Sold.Release();
                // Patience bounds the wait, so a test that fails early does not hold the request
                // for ever.
                Killed.Wait(Patience);
            }
            return answer;
        }

        public void Dispose()
        {
            Sold.Dispose();
            Killed.Dispose();
        }
    }
}
