/*
 * Checks how levels are read from JSON, divided into maps and seasons, picked by index or by date,
 * and how a player's saved letters are restored. The reader, the pack lists, the season order and
 * the daily spread are called directly, while tests of the level service run it on a LevelsRig.
 * There Offer has to come before Start, because Start loads what the server holds at that moment.
 * Boot alone gives a run without a language, which is enough for code that reads only saved
 * values. xUnit builds a new instance for each case, so no rig is shared between them.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;
using static Quorvanta.Game.Tests.Levels.LevelsRig;

namespace Quorvanta.Game.Tests.Levels;

public sealed class LevelSelectionTests : IDisposable
{
    private readonly LevelsRig _rig = new();

    public void Dispose() => _rig.Dispose();

    /// <summary>
    /// Hard begins at 200 and VeryHard at 700, and a number written as a string counts too. Without
    /// a number the type is Undefined. MainWords go before AnswerWords, and inside MainWords Normal
    /// goes before Hard and Hard before Easy, so the fifth row gives C and the sixth B.
    /// </summary>
    [Theory]
    [InlineData("""{"Difficulty":199}""", Difficulty.Normal, "")]
    [InlineData("""{"Difficulty":200}""", Difficulty.Hard, "")]
    [InlineData("""{"Difficulty":699}""", Difficulty.Hard, "")]
    [InlineData("""{"Difficulty":"700","AnswerWords":["A"]}""", Difficulty.VeryHard, "A")]
    [InlineData("""{"AnswerWords":["A"],"MainWords":{"Hard":["B"],"Normal":["C"]}}""", Difficulty.Undefined, "C")]
    [InlineData("""{"MainWords":{"Hard":["B"],"Easy":["D"]}}""", Difficulty.Undefined, "B")]
    public void A_level_object_gives_its_difficulty_and_its_answers(string json, Difficulty difficulty, string answers)
    {
        GameLevel level = LevelReader.Read(JsonElement.Parse(json));

        Assert.Equal((difficulty, answers), (level.DifficultyType, string.Concat(level.AnswerWords)));
    }

    [Fact]
    public void Merging_pack_lists_takes_the_newer_version_of_each_pack_and_keeps_unknown_members()
    {
        LevelsInformation stored = LevelsInformation.TryParse(
            """{"Informations":[{"Lable":"Main","Version":5,"Count":500,"TotalCount":800,"X":1},{"Lable":"Daily","Version":3},{"Lable":"Odd"}]}""")!;
        LevelsInformation builtIn = LevelsInformation.TryParse(
            """{"Informations":[{"Lable":"Third","Version":1},{"Lable":"Main","Version":4},{"Lable":"Daily","Version":"7"}]}""")!;

        // Main stays at 5 against 4, Daily 3 gives way to "7", and Third exists only in the
        // built-in list. Odd has no version and drops out. The labels returned are those whose
        // entry came from the built-in list.
        LevelsInformation merged = stored.MergeNewer(builtIn, out HashSet<string> builtInLabels);

        // ReadCount prefers TotalCount, so Main gives 800 and not 500, and it gives 0 where
        // neither count is present.
        Assert.Equal([("Main", 5, 800), ("Daily", 7, 0), ("Third", 1, 0)], merged.Entries.Select(e => (e.Label, e.Version, e.ReadCount())));
        Assert.Equal(["Daily", "Third"], builtInLabels.Order());
        Assert.Contains("\"X\":1", merged.ToJson());
    }

    /// <summary>
    /// Without usable info a map has four seasons of 20 levels: 250 makes three full maps of 80 and
    /// a last season of 10. Listed sizes are used up in order and the last season is cut, so 100
    /// levels fill 60, then 30 and 10, and the third map stays empty. Levels beyond the list go on
    /// in seasons of 20, and broken JSON counts as no info.
    /// </summary>
    [Theory]
    [InlineData(250, null, "20 20 20 20|20 20 20 20|20 20 20 20|10")]
    [InlineData(100, """{"LevelsInfo":[[20,20,20],[30,30],[5]]}""", "20 20 20|30 10")]
    [InlineData(105, """{"LevelsInfo":[[20,20,20]]}""", "20 20 20|20 20 5")]
    [InlineData(30, """{"LevelsInfo":[[5],""", "20 10")]
    public void Every_level_lies_in_exactly_one_season(int count, string? info, string expected)
    {
        _rig.Boot();
        var order = new LevelProgressionService();
        order.Rebuild(count, info);

        // GroupBy keeps the order in which keys first appear, so the groups follow the levels and
        // the first and last items of a group are its bounds.
        IEnumerable<IGrouping<(int Map, int Season), int>> seasons =
            Enumerable.Range(0, count).GroupBy(level => (order.GetMapOfThisLevel(level), order.GetSeasonOfThisLevel(level)));

        Assert.Equal(
            expected, string.Join('|', seasons.GroupBy(s => s.Key.Map).Select(map => string.Join(' ', map.Select(s => s.Count())))));
        Assert.All(seasons, levels =>
        {
            (int map, int season) = levels.Key;
            Assert.Equal(levels.First(), order.GetStartLevelOfThisSeason(map, season, -1));
            Assert.Equal(levels.Last(), order.GetLastLevelOfThisSeason(map, season, -1));
            Assert.Equal(levels.Count(), order.GetLevelCountOfThisSeason(map, season));
        });
        // A level far beyond the end is put in season 0 of the last map.
        Assert.Equal((order.GetAvailableMapsCount() - 1, 0), (order.GetMapOfThisLevel(10_000), order.GetSeasonOfThisLevel(10_000)));
        // No case reaches a map 5, so the fallback has to come back unchanged.
        Assert.Equal(77, order.GetStartLevelOfThisSeason(5, 1, fallbackLevel: 77));
    }

    [Fact]
    public void The_current_level_knows_its_map_and_season_once_the_levels_are_ready()
    {
        _rig.Boot();
        GameState.CurrentLevel = 70;
        Assert.Equal((0, 0), (GameState.CurrentMap, GameState.CurrentSeason));

        _rig.Start();
        GameState.CurrentLevel = 70;

        // Under the default of four seasons of 20, level 70 would lie in map 0, season 3, so (1,
        // 1) shows that other sizes apply once the levels are loaded.
        Assert.Equal((1, 1), (GameState.CurrentMap, GameState.CurrentSeason));
        Assert.Equal(16, _rig.Levels.GetAvailableMapsCount());
    }

    [Fact]
    public void An_index_outside_the_pack_or_a_broken_level_still_gives_a_level()
    {
        _rig.Offer(OldVersion, Archive("", 250));
        _rig.Start();
        string chunk = Path.Combine(_rig.Folder, "MainLevels_0101_0200.json");
        // The number of level 108 becomes an array, which cannot be read as a number, while the
        // rest of the chunk stays intact.
        File.WriteAllText(chunk, File.ReadAllText(chunk).Replace("\"LevelNumber\":108,", "\"LevelNumber\":[],"));

        // Index -3 is held at the first level, 99 and 100 lie on both sides of a chunk border, and
        // 255 wraps round 250 to index 5, which is level 6. Index 107 meets the broken level and
        // still gets its number.
        int[] indices = [-3, 99, 100, 255, 107];
        Assert.Equal([1, 100, 101, 6, 108], indices.Select(index => _rig.Levels.GetMainLevel(index)!.LevelNumber));
        Assert.Contains(_rig.Complaints, line => line.Contains("Level 108:", StringComparison.Ordinal));
        // Unlike GetMainLevel, this does not wrap: 1200 is held at the last index, 249, and not
        // turned into 200.
        Assert.True(_rig.Levels.TryGetPlayableMainLevelIndex(1200, out int playable));
        Assert.Equal(249, playable);
    }

    [Fact]
    public void The_daily_level_goes_by_the_western_date_whatever_the_culture()
    {
        // Only the keys are quoted, so they become full dates while the level numbers stay 14, 16
        // and 15. The order is mixed, so the position in the pack cannot give the answer.
        string pack = Encoding.UTF8.GetString(Pack("", [14, 16, 15])).Replace("\"1", "\"2026-07-1");
        _rig.Offer(OldVersion, Gzip(Encoding.UTF8.GetBytes(pack)));
        _rig.Start();
        CultureInfo culture = CultureInfo.CurrentCulture;
        // This culture counts by the Persian calendar, so a key formatted with it would match no
        // date in the pack.
        CultureInfo.CurrentCulture = new CultureInfo("fa-IR");
        try
        {
            Assert.Equal(15, _rig.Levels.GetDailyLevel()!.LevelNumber);
        }
        finally
        {
            CultureInfo.CurrentCulture = culture;
        }
    }

    [Fact]
    public void No_two_days_of_a_year_share_a_daily_level()
    {
        Assert.Distinct(Enumerable.Range(1, 366).Select(day => LevelSelectionService.GetDistributedLevelIndex(day, 366)));
        (int Day, int Count)[] cases = [(1, 365), (145, 100), (366, 31), (60, 0)];
        // A count of zero gives index 0 instead of a division by zero, and the other results stay
        // below their count.
        Assert.Equal([226, 1, 19, 0], cases.Select(c => LevelSelectionService.GetDistributedLevelIndex(c.Day, c.Count)));
    }

    [Fact]
    public void Saved_letters_of_the_older_form_are_converted_once()
    {
        _rig.Offer(OldVersion, Archive("", 5));
        _rig.Start();
        Prefs.UnlockedLevel = 2;
        // The older form is one string of marks per answer, in the order of the answers. Here
        // "1101" is too long for ACT and is cut to "110", and "01" is too short for CAT and is
        // filled up to "010".
        Prefs.LevelProgress = ["1101", "01"];

        LevelProgress progress = LevelsUtils.GetLevelProgress(_rig.Levels.GetMainLevel(2))!;

        Assert.Equal(3, progress.Level);
        Assert.Equal(
            [("ACT", "110"), ("CAT", "010")], progress.LineWordProgresses.Select(row => (row.MainWord, row.GuessedLetterFormation)));
        // The result is stored in the newer form and the older one is emptied, so the next read
        // has nothing left to convert.
        Assert.Equal(progress.ToJson(), Prefs.LevelProgressToJson);
        Assert.Empty(Prefs.LevelProgress);
    }

    /// <summary>
    /// The third save names the very level that is asked for, so its rows are dropped for being
    /// damaged and not for belonging to another level.
    /// </summary>
    [Theory]
    [InlineData("{not json")]
    [InlineData("null")]
    [InlineData("""{"level":1,"lineWordProgresses":[null,{"mainWord":null}]}""")]
    public void A_damaged_save_gives_an_empty_grid(string stored)
    {
        _rig.Boot();
        Prefs.LevelProgressToJson = stored;

        Assert.Empty(LevelsUtils.GetLevelProgress(new GameLevel { LevelNumber = 1, AnswerWords = ["CAT"] })!.LineWordProgresses);
    }

    /// <summary>
    /// Names, order and escapes are what saves on disk contain, so a renamed property would leave
    /// them unread. NumberOfRevealedLetters follows from the marks: "101" has two.
    /// </summary>
    [Fact]
    public void Saved_letters_keep_their_stored_form() => Assert.Equal(
        """{"lineWordProgresses":[{"NumberOfRevealedLetters":2,"IsCompleted":false,"mainWord":"\u06A9\u0627\u0631","guessedLetterFormation":"101","letterGuessedCount":0}],"level":12}""",
        new LevelProgress { Level = 12, LineWordProgresses = [new() { MainWord = "کار", GuessedLetterFormation = "101" }] }.ToJson());
}
