/*
 * Makes the same purchase in two real games whose data folders are copies, and checks that one
 * account receives both. A headless rehearsal records the steps first. Then a real game runs once
 * on the first folder to get its account and is ended, the folder is copied, and both games repeat
 * the steps against the same loopback server.
 */
using Quorvanta.Engine;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Desktop.Tests;

/// <summary>Only the real program knows of itself where and on which computer it runs.</summary>
public sealed class CopiedFolderTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;
    private readonly string _copy = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    public void Dispose()
    {
        Directory.Delete(_folder, recursive: true);
        Directory.Delete(_copy, recursive: true);
    }

    [Fact]
    public async Task Two_games_on_one_copied_data_folder_each_add_what_they_buy_to_the_account()
    {
        using var display = new VirtualDisplay();
        using var otherDisplay = new VirtualDisplay();
        using ServiceStore store = ServiceStore.InMemory();
        var accounts = new LocalServices(
            new ServiceContext(store, TimeProvider.System, Composition.ShippedSettings().Get, AppOptions.ShippedContent));
        await using var server = new LoopbackServer(accounts);
        using var machine = new TestMachine { Prepare = _ => GivePast() };
        // The real games start at the rehearsal's time and with the same past, so that their
        // screens match the recorded pictures.
        DateTimeOffset noon = machine.Clock.GetUtcNow();
        Choreography purchase;
        using (var rehearsed = HeadlessGame.Start(machine))
        {
            purchase = new Choreography(rehearsed);
            purchase.Click("OpenShop");
            purchase.Click($"{EndlessPurchases.Pack}/Price");
            purchase.Click("TestPurchase/Buy");
            purchase.See("Shop/Close");
        }

        Rehearsal.OnStoredData(_folder, GivePast);
        File.WriteAllText(Path.Combine(_folder, Settings.FileName), $$"""{ "Account": { "Address": "{{server.Address}}" } }""");
        using (var game = new RealGame(display, _folder, startsAt: noon))
        {
            // The account has to exist before the folder is copied, or the copies would not share
            // one.
            game.WaitUntil("an account", () => accounts.Endpoint<AccountEndpoint>().Book.All.Any());
            game.WaitForOutput("The first screen is shown");
            Assert.Equal(0, game.Terminate());
        }

        // The game has ended by now, so no file changes while it is copied.
        foreach (string file in Directory.GetFiles(_folder))
            File.Copy(file, Path.Combine(_copy, Path.GetFileName(file)));
        using var one = new RealGame(display, _folder, startsAt: noon);
        using var other = new RealGame(otherDisplay, _copy, startsAt: noon);
        purchase.Perform(one);
        purchase.Perform(other);
        Assert.Equal((0, 0), (one.Terminate(), other.Terminate()));

        // Both purchases must count: 290 + 2 * 500 = 1290. If one game overwrote the other's
        // balance, 790 would remain. Assert.Single also fails if the copy opened an account of its
        // own.
        Assert.Equal(290 + 2 * 500, Assert.Single(accounts.Endpoint<AccountEndpoint>().Book.All).Currencies["GC"]);
    }

    private static void GivePast()
    {
        Rehearsal.MakeNewPlayer();
        Prefs.Language = Prefs.CurrentLanguage = "Persian";
        Prefs.SetPlayedGame();
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = 3;
        Rehearsal.PassPromptsOfTheDay();
    }
}
