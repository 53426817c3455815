using Quorvanta.Game.Chapters;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Chapters;

/// <summary>Players who do not walk straight from a season's last level to its reward.</summary>
public sealed class SeasonRewardTests
{
    [Fact]
    public void A_reward_waits_in_the_language_that_earned_it()
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber: 50, "English");
        WinAndDie(game);
        int coins = CurrencyController.GetBalance();

        game.SwitchLanguage("Persian");
        VisitMap(game);
        Assert.False(game.Shows("Prize"));
        game.Press(Key.Escape);

        game.SwitchLanguage("English");
        VisitMap(game);
        Assert.Equal(LevelStatus.Locked, MapProgress.GetChapterStatus(1));
        game.ClaimPrize();
        game.Advance(1);
        Assert.Equal(
            (coins + Prizes.ForSeasonOf(20), LevelStatus.InProgress), (CurrencyController.GetBalance(), MapProgress.GetChapterStatus(1)));
    }

    [Fact]
    public void A_player_who_plays_on_is_led_to_the_prize_of_the_season_that_was_finished()
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber: 5);
        WinAndDie(game);
        game.EnterLevel();
        Assert.Equal(6, game.Level.LevelNumber);
        Win(game);
        int coins = CurrencyController.GetBalance();

        game.Tap("Win/SeasonReward");
        game.ClaimPrize();
        game.Advance(3);

        Assert.Equal(coins + Prizes.ForSeasonOf(5), CurrencyController.GetBalance());
        game.Tap("Card 1/Season 2");
        game.WaitFor("Panel-Levels/Play");
        Assert.Contains("7", game.TextIn("Panel-Levels/Play"));
    }

    [Fact]
    public void A_map_that_cannot_be_built_lets_the_player_go_home_and_keeps_the_reward()
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber: 5);
        game.ExpectsFailures = true;
        game.Get<IUiManager>().UnloadView(ViewNames.Chapter);
        game.App.Assets.BeforeLoad = key => key == "Views/Chapter" ? throw new IOException("Damaged.") : Task.CompletedTask;
        Win(game);
        game.Tap("Win/SeasonReward");
        game.TapWhenReady("Home/Play");
        Assert.Contains(game.Errors, line => line.Contains("Chapter view could not be loaded. Returning to Home."));

        game.App.Assets.BeforeLoad = null;
        game.Advance(2.5);
        Win(game);
        game.Tap("Win/SeasonReward");
        game.ClaimPrize();
    }

    [Fact]
    public void After_the_very_last_level_the_reward_is_paid_and_every_way_stays_open()
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber: 1250);
        WinAndDie(game);
        int coins = CurrencyController.GetBalance();
        VisitMap(game);
        game.ClaimPrize();
        game.Advance(4);
        Assert.Equal(coins + Prizes.ForSeasonOf(20), CurrencyController.GetBalance());

        game.Tap("Card 16/Season 4");
        game.TapWhenReady("Level 1250");
        game.Advance(2.5);
        Win(game);
        game.Tap("Win/Next");
        game.EnterLevel();
        Assert.Equal((1250, false), (game.Level.LevelNumber, Prefs.ShouldHaveSeasonReward));
        Assert.Empty(game.Errors);
    }

    private static void Win(HeadlessGame game)
    {
        game.FinishLevel();
        game.WaitFor("Win");
        game.Advance(3);
    }

    private static void WinAndDie(HeadlessGame game)
    {
        Win(game);
        game.Machine.Prepare = null;
        game.Restart(kill: true);
    }

    private static void VisitMap(HeadlessGame game)
    {
        game.Advance(1);
        game.Tap("OpenMap");
        game.Advance(2);
    }
}
