/*
 * Holds the shipped level packs to PackRules, then spoils single levels in memory to see that the
 * rules complain and name the right one. ShippedPacks reads the JSON files afresh at each call, so
 * a test may change its levels without disturbing another test or the files. Two further tests
 * cover the word lists, where Lexicon has to name the line it refuses, and the version numbers
 * that PackFolder gives, for which a scratch folder and a clock set by hand are used.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Quorvanta.LevelPacks.Building;
using Quorvanta.LevelPacks.Output;
using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Tests;

public sealed class ShippedPacksTests
{
    private static readonly string Shipped = Path.Combine(AppContext.BaseDirectory, "content", "levels");

    public static TheoryData<string> Languages => [.. LanguageHandler.SupportedLanguages];

    [Theory]
    [MemberData(nameof(Languages))]
    public void Every_shipped_level_keeps_the_rules(string name)
    {
        Assert.Empty(PackRules.Violations(ShippedPacks(Language.All.Single(language => language.Name == name))));

        // The sequences are compared in order, so the keys must also stand in the file from "1" to
        // "1250". The daily keys run through a leap year, 2028-01-01 to 2028-12-31, so that
        // February 29 has a level too.
        Assert.Equal(Enumerable.Range(1, 1250).Select(number => $"{number}"), Levels(name, "MainLevels").Select(level => level.Key));
        Assert.Equal(
            Enumerable.Range(0, 366).Select(day => $"{new DateOnly(2028, 1, 1).AddDays(day):O}"),
            Levels(name, "DailyLevels").Select(level => level.Key));
        Assert.Equal([("MainLevels", 1250), ("DailyLevels", 366)], PackList(Shipped, name).Select(pack => (pack.Lable, pack.TotalCount)));
        Assert.All(PackList(Shipped, name), pack => Assert.True(pack.Version >= 2));
    }

    /// <summary>
    /// {0} stands for the first answer of level 1 and {1} for all the answers of level 2, which
    /// makes the cases independent of the shipped words. The last answer becomes the wheel: in the
    /// first case LAMPS cannot be built from LAMP, which has no S.
    /// </summary>
    [Theory]
    [InlineData("MAP LAMPS LAMP", "cannot be built")]
    [InlineData("ALP MAP LAMP", "not an everyday word")]
    [InlineData("PALM MAP LAMP", "short to long")]
    [InlineData("MAP PALM LAMP", "not exactly the real words")]
    [InlineData("{0} MAP LAMP", "too soon: {0}")]
    [InlineData("SANG SING LAMP", "own inflection: SANG SING")]
    [InlineData("{1}", "same wheel")]
    public void A_spoilt_level_is_found(string answers, string complaint)
    {
        LanguagePacks packs = ShippedPacks(Language.English);
        object[] earlier = [packs.Main[0].AnswerWords[0], string.Join(' ', packs.Main[1].AnswerWords)];
        packs.Main[2].AnswerWords = string.Format(answers, earlier).Split(' ');
        packs.Main[2].MainWord = packs.Main[2].AnswerWords[^1];

        // The complaint may quote the borrowed word, so it is filled in from the same array.
        complaint = string.Format(complaint, earlier);
        // A spoilt level may break several rules at once; one problem that names both the level
        // and the complaint is enough.
        Assert.Contains(PackRules.Violations(packs), problem => problem.Contains("main level 3 ") && problem.Contains(complaint));
    }

    [Theory]
    [MemberData(nameof(Languages))]
    public void A_level_that_lacks_an_answer_is_told_which_could_be_put_in(string name)
    {
        LanguagePacks packs = ShippedPacks(Language.All.Single(language => language.Name == name));
        GameLevel level = packs.Main[49];
        // All the words of the level, kept so that Answer can move a word between answers and
        // extra words without losing it.
        string[] words = [.. level.AnswerWords, .. level.ExtraWords];
        // Keeps the last four answers, one short of the least allowed, and with them the main word
        // at the end.
        Answer(level.AnswerWords[^4..]);

        string problem = Assert.Single(PackRules.Violations(packs));
        Assert.Contains("main level 50 ", problem);
        Assert.Contains(": 5 to 8 answers, not 4: put another in, such as ", problem);

        // Kept apart, because Answer replaces the level's array at each turn of the loop.
        string[] fewAnswers = level.AnswerWords;
        foreach (string suggested in problem.Split("such as ")[1].TrimEnd('.').Split(", "))
        {
            // Each suggestion is tried alone: three answers and the suggestion sorted by length,
            // then the main word, which has to stay last. That makes five.
            Answer([.. fewAnswers[..^1].Append(suggested).OrderBy(word => word.Length), fewAnswers[^1]]);
            Assert.Empty(PackRules.Violations(packs));
        }

        void Answer(string[] answers) => (level.AnswerWords, level.ExtraWords) = (answers, [.. words.Except(answers)]);
    }

    [Theory]
    [InlineData("refused-toy.txt", "map", "Toy: MAP is refused as ''")]
    [InlineData("refused-toy.txt", "map\tanswer", "Toy: numbered level 2 asks for MAP")]
    [InlineData("common-toy.tsv", "map\t1\n \nlamp", "common-toy.tsv: the line 'lamp' has no rank")]
    [InlineData("common-toy.tsv", "map\tlamp", "common-toy.tsv: the line 'map lamp' has no rank")]
    public void A_line_that_cannot_stand_is_named(string file, string lines, string complaint)
    {
        // All lists are written anew for each case, so that only the file under test is at fault.
        // In the third case the blank line passes and 'lamp' is the one named.
        foreach (string list in (string[])["valid", "added", "favourites", "forms", "refused"])
            Write(list + "-toy.txt", "");
        Write("common-toy.tsv", "map\t1\nlamp\t2");
        Write("numbered-toy.txt", "lamp\nmap lamp");
        Write(file, lines);

        var refused = Assert.Throws<InvalidDataException>(() => new Lexicon(new WordLists(new Language("Toy"))));

        Assert.StartsWith(complaint, refused.Message);

        static void Write(string name, string lines) => File.WriteAllText(Path.Combine(WordLists.Folder, name), lines);
    }

    [Fact]
    public void A_packs_version_is_the_day_on_which_it_last_changed()
    {
        DirectoryInfo scratch = Directory.CreateTempSubdirectory();
        try
        {
            var clock = new FakeTimeProvider(new DateTimeOffset(2026, 12, 27, 12, 0, 0, TimeSpan.Zero));
            var folder = new PackFolder(scratch.FullName, clock);
            LanguagePacks packs = ShippedPacks(Language.English);
            folder.Write(packs);
            // The day followed by one more digit: 20261227 and 0. A change on the same day raises
            // the last digit, and a pack that did not change keeps its number.
            Assert.Equal([202612270, 202612270], Versions());

            packs.Daily[0].Difficulty++;
            folder.Write(packs);
            Assert.Equal([202612270, 202612272], Versions());

            // Five days on is January 1, so the version has to carry over into the new year.
            clock.Advance(TimeSpan.FromDays(5));
            packs.Main[0].Difficulty++;
            folder.Write(packs);
            Assert.Equal([202701010, 202612272], Versions());
        }
        finally
        {
            scratch.Delete(recursive: true);
        }

        IEnumerable<int> Versions() => PackList(scratch.FullName, "English").Select(pack => pack.Version);
    }

    private static LanguagePacks ShippedPacks(Language language)
    {
        return new LanguagePacks(new Lexicon(new WordLists(language)), Read("MainLevels"), Read("DailyLevels"));

        GameLevel[] Read(string label) => [.. Levels(language.Name, label).Select(level => level.Value.Deserialize<GameLevel>()!)];
    }

    private static JsonObject Levels(string language, string label) => Document(Shipped, language, label)["Levels"]!.AsObject();

    private static ListedPack[] PackList(string folder, string language) =>
        Document(folder, language, "LevelsInformation")["Informations"].Deserialize<ListedPack[]>()!;

    private static JsonNode Document(string folder, string language, string name) =>
        JsonNode.Parse(File.ReadAllText(Path.Combine(folder, language, name + ".json")))!;

    /// <summary>
    /// The names have to match those in the JSON, spelling included, or the values would stay at
    /// their defaults.
    /// </summary>
    private sealed record ListedPack(string Lable, int Version, int TotalCount);
}
