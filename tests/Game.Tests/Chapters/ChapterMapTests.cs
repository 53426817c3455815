using Quorvanta.Game.Chapters;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Chapters;

public sealed class ChapterMapTests : IDisposable
{
    private readonly TestMachine _machine = MapRig.English();

    [Theory]
    [InlineData(0, 24, 0, 9)]
    [InlineData(12, 24, 5, 14)]
    [InlineData(24, 24, 15, 24)]
    [InlineData(0, 4, 0, 4)]
    [InlineData(4, 4, 0, 4)]
    [InlineData(0, 0, 0, 0)]
    public void The_pool_reaches_two_chapters_above_the_focus(int focus, int last, int min, int max) =>
        Assert.Equal((min, max), ChapterTower.GetPoolWindow(focus, last));

    [Fact]
    public void The_first_opening_lands_on_the_players_chapter_with_its_season_open()
    {
        using var game = HeadlessGame.Start(_machine);
        game.OpenMap(unlockedLevel: 635);

        Assert.InRange(game.Find("Card 9").WorldRect.Top, 400, 440);
        Assert.Equal([LevelStatus.Completed, LevelStatus.InProgress, LevelStatus.Locked, LevelStatus.Locked], Seasons(game, "Card 9"));
        Assert.Contains(Say("MENU/CHAPTER/INFO/LEVEL_RANGE", "611", "690"), game.TextIn("Card 9"));

        game.Tap("Card 9/Season 3");
        game.Advance(0.5);
        Assert.False(game.Shows("Panel-Levels"));
    }

    [Fact]
    public void Sixty_chapters_scroll_by_on_ten_cards_and_eight_banners()
    {
        using TestMachine machine = LongGame.WithChapters(60);
        using var game = HeadlessGame.Start(machine);
        game.OpenMap(unlockedLevel: 0);
        ScrollView scroll = game.Find("Chapters").Get<ScrollView>();
        float height = scroll.Content.Height;
        HashSet<string> seen = [];

        for (int turn = 0; turn < 62; turn++)
        {
            ChapterCard[] cards = [.. scroll.Object.FindInChildren<ChapterCard>(includeInactive: true)];
            ChapterCard[] inView = [.. cards.Where(card => card.Object.WorldRect.IntersectsWith(scroll.Object.WorldRect))];
            seen.UnionWith(inView.Select(card => card.Object.Name));
            Assert.Equal((10, height), (cards.Length, scroll.Content.Height));
            Assert.All(inView, card => Assert.True(card.Banner.HasPicture, card.Object.Name));
            Assert.InRange(BannersHeld(game), 1, 8);

            game.TurnWheel(new Vector2(540, 960), notches: 3);
            game.Advance(0.4);
        }

        Assert.Equal(61, seen.Count);
        Assert.Contains(Say("MENU/CHAPTER/SEASON/LAST"), game.TextIn("Card 61"));
        game.Get<IUiManager>().DestroyView("Chapter");
        Assert.Equal(0, BannersHeld(game));
    }

    [Fact]
    public void A_seasons_panel_shows_its_levels_and_starts_an_open_one()
    {
        using var game = HeadlessGame.Start(_machine);
        game.OpenMap(unlockedLevel: 55);
        game.Tap("Card 2/Season 1");
        game.Advance(1);

        Assert.Equal("51 52 53 54 55 56", game.TextIn("Panel-Levels/Levels"));
        Assert.Equal(
            [5, 1, 14],
            game.Find("Panel-Levels").FindInChildren<LevelButton>().CountBy(button => button.Status).Select(group => group.Value));
        Assert.True(game.Shows("5/20"));
        game.Tap("Level 57");

        // Escape closes the panel and no more; its buttons then serve a shorter season.
        game.Press(Key.Escape);
        game.Advance(0.5);
        game.Tap("Card 1/Season 1");
        game.Advance(1);
        Assert.Equal("1 2 3 4 5", game.TextIn("Panel-Levels/Levels"));
        Assert.False(game.Shows("Panel-Levels/Play"));

        game.Tap("Level 3");
        game.WaitFor("Main");
        Assert.Equal(2, GameState.CurrentLevel);
    }

    [Theory]
    [InlineData(15, "Card 1", 2, 10, false)]
    [InlineData(130, "Card 3", 0, 20, true)]
    public void What_comes_next_stays_locked_until_the_reward_is_claimed(int level, string card, int season, int won, bool breaksLock)
    {
        using var game = HeadlessGame.Start(_machine);
        game.OpenMap(level - 1);
        int coins = CurrencyController.GetBalance();

        game.OpenMap(level, hasReward: true);
        Assert.Equal(LevelStatus.Locked, Seasons(game, card)[season]);
        game.ClaimPrize();
        game.Advance(5);

        Assert.Equal(coins + Prizes.ForSeasonOf(won), CurrencyController.GetBalance());
        Assert.Equal(LevelStatus.InProgress, Seasons(game, card)[season]);
        Assert.Equal((breaksLock, true), (Heard(game, Sound.Others.Firework), Heard(game, Sound.Others.Star)));
        Assert.False(game.Shows($"{card}/Lock") || game.Shows("Prize"));
        game.Tap($"{card}/Season {season + 1}");
        game.WaitFor($"Level {level + 1}");
    }

    [Theory]
    [InlineData(20, "Card 1", 2)]
    [InlineData(1250, "Card 16", 4)]
    public void A_reward_that_opens_nothing_new_has_no_ceremony(int level, string card, int seasonsDone)
    {
        using var game = HeadlessGame.Start(_machine);
        game.OpenMap(Math.Min(level, 1249));
        game.OpenMap(level, hasReward: true);
        game.ClaimPrize();
        game.Advance(3);

        Assert.False(Prefs.ShouldHaveSeasonReward || Heard(game, Sound.Others.Star));
        Assert.Equal(seasonsDone, Seasons(game, card).Count(status => status == LevelStatus.Completed));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_reward_left_behind_waits_on_the_map_and_not_elsewhere()
    {
        using var game = HeadlessGame.Start(_machine);
        (Prefs.UnlockedLevel, Prefs.ShouldHaveSeasonReward) = (5, true);
        game.Await(game.Get<IUiManager>().ShowMain("Chapter"));
        game.Press(Key.Escape);
        game.Advance(2);
        Assert.Equal("Home", game.Get<IUiManager>().CurrentMain);
        Assert.False(game.Shows("Prize"));

        game.OpenMap(5, hasReward: true);
        game.ClaimPrize();
        game.Advance(3);
        Assert.Equal(LevelStatus.InProgress, Seasons(game, "Card 1")[1]);
    }

    [Fact]
    public void A_game_killed_right_after_the_claim_keeps_the_coins_and_opens_the_chapter()
    {
        using var game = HeadlessGame.Start(_machine);
        game.OpenMap(50, hasReward: true);
        int coins = CurrencyController.GetBalance();
        game.ClaimPrize();
        game.Restart(kill: true);

        game.Await(game.Get<IUiManager>().ShowMain("Chapter"));
        game.Advance(2);
        Assert.False(game.Shows("Prize"));
        Assert.Equal(coins + Prizes.ForSeasonOf(20), CurrencyController.GetBalance());
        Assert.Equal(LevelStatus.InProgress, Seasons(game, "Card 2")[0]);
    }

    public void Dispose() => _machine.Dispose();

    private static LevelStatus[] Seasons(HeadlessGame game, string card) =>
        [.. game.App.Stage.Root.Branch().Single(found => found.Name == card)
            .FindInChildren<SeasonButton>().Select(button => button.Status)];

    private static int BannersHeld(HeadlessGame game) =>
        Enumerable.Range(0, 16).Sum(index => game.App.Assets.UsersOf($"Chapter_{index:0000}"));

    private static bool Heard(HeadlessGame game, Sound.Others sound) =>
        game.App.Audio.Played.Any(played => played.Name == sound.ToString());
}
