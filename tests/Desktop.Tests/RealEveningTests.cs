/*
 * Rehearses an evening and a return after a restart in a headless game, then performs both in the
 * real one. Each Rehearse method drives the headless game through a Choreography, whose Perform
 * repeats the steps on a RealGame. Both real sittings use one data folder, so the second sees what
 * the first has saved. GivePast prepares the same player for either kind of game, and the coins
 * are counted in the store at the end.
 */
using System.Text.RegularExpressions;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Desktop.Tests;

/// <summary>The real game lives on the headless player's day here: the same season and challenge, and no midnight on the way.</summary>
public sealed class RealEveningTests : IDisposable
{
    private const string FreePack = "daily_free_coins/Price";

    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_purchase_an_ad_a_challenge_and_a_place_on_the_board_are_all_still_there_after_a_restart()
    {
        using var display = new VirtualDisplay();
        using var machine = new TestMachine { ShowsOptionalPrompts = true };
        // The document comes from the machine's own services, so Prepare can be set only after the
        // machine exists. The real game's player is prepared from the same text.
        string configuration = machine.Services.Endpoint<ConfigurationEndpoint>().Document;
        machine.Prepare = _ => GivePast(configuration);
        // Noted before the rehearsal, which moves the headless clock on.
        DateTimeOffset noon = machine.Clock.GetUtcNow();
        Choreography evening, afterRestart;
        using (var headless = HeadlessGame.Start(machine))
        {
            evening = RehearseEvening(headless);
            // The return is rehearsed on what the evening left behind, as the real second sitting
            // will find it.
            headless.Restart();
            afterRestart = RehearseReturn(headless);
        }

        Rehearsal.OnStoredData(_folder, () => GivePast(configuration));
        // The second sitting starts one hour after the first began, still on the same day.
        foreach ((Choreography sitting, DateTimeOffset start) in new[] { (evening, noon), (afterRestart, noon.AddHours(1)) })
        {
            using var game = new RealGame(display, _folder, startsAt: start);
            sitting.Perform(game);
            game.WaitForOutput("TopPlayers: live; rows=1");
            Assert.Equal(0, game.Terminate());
            // SQLite removes the -wal file when the last connection closes properly, so a leftover
            // one shows that the store was not closed.
            Assert.False(File.Exists(Path.Combine(_folder, "services.db-wal")), "The services' store was not closed.");
            Assert.DoesNotContain("Exception", game.Output, StringComparison.Ordinal);
        }

        // The start, the bundle, the free pack twice, three stars.
        Rehearsal.OnStoredData(_folder, () => Assert.Equal(
            (290 + 4000 + 2 * 25 + 70, 4000, 1),
            (Prefs.Coins, Prefs.PurchasedCoins, Prefs.RewardedAdWatched)));
    }

    /// <summary>Level 33, points that the service has not heard of yet, and every prompt of the day has been seen.</summary>
    private static void GivePast(string configuration)
    {
        Rehearsal.MakeNewPlayer();
        Prefs.Language = Prefs.CurrentLanguage = "Persian";
        Prefs.SetPlayedGame();
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = 32;
        Prefs.SeenDailyChallengeStreakTutorial = Prefs.SeenDailyChallengeGameplayTutorial = Prefs.SeenWeeklyLeaderboardTutorial = true;
        Array.ForEach(Enum.GetNames<Phase>(), Prefs.SetSeenTutorial);
        ScoreHandler.SetTotalScore(9000);
        ScoreHandler.SetTotalWeekScore(1200);

        // Until it is claimed, the free bundle has the seasonal one's place in the shop.
        ShopRemoteConfigUtils.SetItemPurchased(Regex.Match(configuration, """[^"]+(?=",\s+"Id": "bundle_free")""").Value);
        // The pattern matches just the value between the quotes that follow "Uuid": each of them
        // is marked as a popup already seen, so that none covers the buttons.
        foreach (Match offer in Regex.Matches(configuration, "(?<=\"Uuid\": \")[^\"]+"))
            Prefs.SetSeenLiveOpsPopup(offer.Value);
        Rehearsal.PassPromptsOfTheDay();
    }

    private static Choreography RehearseEvening(HeadlessGame game)
    {
        var player = new Choreography(game);
        player.Click("OpenShop");
        player.See("Shop/Close", "evening-1-shop");
        player.Click("bundle_season/Price");
        player.See("TestPurchase/Buy", "evening-2-purchase");
        player.Click("TestPurchase/Buy");
        // The first click gets the pack for nothing, the second opens an ad for it. That makes two
        // payments of 25 but one ad watched.
        player.Click(FreePack);
        player.Click(FreePack);
        player.See("Ad/Earned", "evening-3-ad");
        player.Click("Ad/Close");
        player.See("Shop/Coins/Label", "evening-4-paid");
        player.Click("Shop/Close");

        player.Click("Home/Challenge");
        player.Click("DailyStreak/Start");
        game.WaitFor("DailyChallenge/Timer");
        game.Advance(1);
        // The words are read from the headless game's level. They fit the real one because it runs
        // on the same day and so has the same challenge.
        string[] words = game.Level.AnswerWords;
        // The last word is left out of the loop because it ends the challenge: after it comes the
        // finish panel, not the grid.
        foreach (string word in words[..^1])
        {
            player.Swipe(word);
            player.See("Grid");
        }
        player.Swipe(words[^1]);
        player.See("DailyChallengeFinish/Continue", "evening-5-challenge");
        player.Click("DailyChallengeFinish/Continue");
        player.Click("DailyStreak/Back");

        SeeOwnRow(player, "evening-6-board");
        return player;
    }

    private static Choreography RehearseReturn(HeadlessGame game)
    {
        var player = new Choreography(game);
        player.See("Home/Coins/Label", "evening-7-home");
        player.Click("Home/Challenge");
        // The challenge's three stars must have survived the restart; this is asked of the
        // headless game during the rehearsal.
        Assert.Equal(3, game.Get<IMonthlyChallengeService>().GetPanelModel(0).StarCount);
        player.See("Day-24", "evening-8-calendar");
        player.Click("DailyStreak/Back");
        SeeOwnRow(player, "evening-9-board");
        return player;
    }

    /// <summary>
    /// Ends both sittings, so each real run opens the board and prints the line with rows=1 that
    /// the test waits for.
    /// </summary>
    private static void SeeOwnRow(Choreography player, string picture)
    {
        player.Click("OpenLeaderboard");
        player.See("Step 1/Own", picture);
    }
}
