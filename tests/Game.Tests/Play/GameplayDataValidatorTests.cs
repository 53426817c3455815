/*
 * Covers the rules by which level data, saved progress, wheel order and prize ranges are accepted,
 * rejected or mended. Words are compared in a folded form that depends on the language, so the
 * first test ties the folding used in play to the one used in validation. The level tests compare
 * whole error texts, which fixes the order of the messages as well as their wording. The progress
 * test mends a damaged save and then runs it through again to show that nothing is left to repair.
 */
using System.Text.Json;

namespace Quorvanta.Game.Tests.Play;

public sealed class GameplayDataValidatorTests
{
    [Theory]
    [InlineData("Persian", "\u0643\u064Eت\u200Cاب", "\u06A9تاب")]
    [InlineData("Persian", "آبی", "ابی")]
    [InlineData("Persian", "شیء", "شی")]
    [InlineData("Arabic", "مؤسسة", "مءسسه")]
    [InlineData("Arabic", "إلى", "الي")]
    [InlineData("Arabic", "ب\u060C\u0652ا\u060C", "با\u060C")]
    [InlineData("English", "it's-in", "ITSIN")]
    [InlineData("Turkish", "ışıkçi", "IŞIKÇİ")]
    [InlineData("Klingon", "a-b c", "abc")]
    public void Play_and_validation_fold_a_word_alike(string language, string word, string folded)
    {
        Assert.Equal(folded, WordNormalizeUtil.NormalizeStringProblematicLanguages(word, language));
        // The tabs show that the validator also drops white space around a word.
        Assert.Equal(folded, GameplayDataValidator.NormalizeWord($"\t{word}\t", language));
    }

    /// <summary>
    /// Problems are gathered rather than stopping at the first. MEET fails because TIME has one E,
    /// MASA because Ş is not S, and kır because KİRA has no dotless I. The last main word runs from
    /// A to U, 21 letters, one above the limit.
    /// </summary>
    [Theory]
    [InlineData("English", " time ", 3, "met,TIME", "")]
    [InlineData("English", "AT", 3, "", "MinLength '3' is outside the playable range. AnswerWords is null or empty.")]
    [InlineData("English", "TIME", 3, "IT,IT",
        "AnswerWords[0] is empty or shorter than MinLength. AnswerWords[1] is empty or shorter than MinLength.")]
    [InlineData("English", "TIME", 3, "MEET", "AnswerWords[0] cannot be built from MainWord.")]
    [InlineData("Persian", "باران", 3, "ابر,ا\u064Eبر", "AnswerWords[1] duplicates another answer after normalization.")]
    [InlineData("Turkish", "AŞAMA", 3, "MAAŞ,MASA", "AnswerWords[1] cannot be built from MainWord.")]
    [InlineData("Turkish", "KİRA", 3, "kir,kır", "AnswerWords[1] cannot be built from MainWord.")]
    [InlineData("English", "ABCDEFGHIJKLMNOPQRSTU", 3, "CAB", "A level may have 60 answers and 20 letters at most.")]
    public void A_level_is_told_all_its_problems(string language, string mainWord, int minLength, string answers, string problems)
    {
        var level = new GameLevel
        {
            Language = language,
            MainWord = mainWord,
            MinLength = minLength,
            AnswerWords = answers.Split(',', StringSplitOptions.RemoveEmptyEntries),
        };

        Assert.Equal(problems == "", GameplayDataValidator.TryValidateLevelData(level, language, out string error));
        Assert.Equal(problems, error);
    }

    [Fact]
    public void A_damaged_level_is_rejected_and_its_extra_words_are_sifted()
    {
        GameLevel level = JsonSerializer.Deserialize<GameLevel>(
            """{"MainWord":"TIME","AnswerWords":[null],"ExtraWords":[" emit ","EMIT",null,"MIME"],"MinLength":3,"Language":"English"}""")!;

        // The level number is absent from the JSON and therefore 0, so both expectations fail
        // along with the null answer.
        Assert.False(GameplayDataValidator.TryValidateLevelData(level, "Persian", 7, out string error));
        Assert.Equal(
            "Language mismatch. Expected 'Persian', received 'English'. Level number mismatch. Expected 7, received 0. "
            + "AnswerWords[0] is empty or shorter than MinLength.",
            error);
        // Sifting happens although the level is rejected: emit is trimmed and keeps its case, EMIT
        // repeats it, null goes, and MIME needs two letters M.
        Assert.Equal(["emit"], level.ExtraWords);
    }

    [Fact]
    public void Saved_letters_are_repaired_against_their_own_level_only()
    {
        var level = new GameLevel { Language = "English", LevelNumber = 12, AnswerWords = ["MILE", "SLIME", "SMILE"] };
        LevelProgress saved = LevelProgress.FromJson("""
            {"level":12,"lineWordProgresses":[
              {"mainWord":"smile","guessedLetterFormation":"1x10"}, null, {"mainWord":"GONE","guessedLetterFormation":"1111"},
              {"mainWord":"SLIME","guessedLetterFormation":"1x10","letterGuessedCount":3},
              {"mainWord":"SMILE","guessedLetterFormation":"0000111"}]}
            """)!;

        LevelProgress mended = GameplayDataValidator.ValidateAndRepairLevelProgress(saved, level, out bool repaired);
        Assert.True(repaired);
        // For SMILE, 1x10 becomes 10100 and 0000111 is cut to 00001, which merge into 10101. For
        // SLIME, 10100 has two letters but the count says three, so the first gap is filled:
        // 11100. GONE is no answer and is dropped, and the rows keep the order of the save.
        Assert.Equal(
            ["SMILE 10101", "SLIME 11100"],
            mended.LineWordProgresses.Select(row => $"{row.MainWord} {row.GuessedLetterFormation}"));

        GameplayDataValidator.ValidateAndRepairLevelProgress(mended, level, out repaired);
        Assert.False(repaired);

        level.LevelNumber = 13;
        // Progress of another level is handed back as the same object, since its rows cannot be
        // judged by these answers.
        Assert.Same(saved, GameplayDataValidator.ValidateAndRepairLevelProgress(saved, level, out repaired));
        Assert.False(repaired);
    }

    /// <summary>
    /// With three letters the order must hold 0, 1 and 2 once each. The failing cases repeat an
    /// index, count from one, and leave a letter out.
    /// </summary>
    [Theory]
    [InlineData(new[] { 2, 0, 1 }, true)]
    [InlineData(new[] { 2, 0, 0 }, false)]
    [InlineData(new[] { 1, 2, 3 }, false)]
    [InlineData(new[] { 1, 0 }, false)]
    public void A_stored_wheel_order_names_each_letter_once(int[] order, bool isValid) =>
        Assert.Equal(isValid, GameplayDataValidator.TryValidatePanIndexes(order, letterCount: 3, out _));

    /// <summary>
    /// A bound of -1 marks the open range and may stand only at the end. The others must rise
    /// strictly, so 20, 20 fails, and an empty list is not accepted.
    /// </summary>
    [Theory]
    [InlineData(new[] { 20, 100, -1 }, true)]
    [InlineData(new[] { 20, -1, 300 }, false)]
    [InlineData(new[] { 20, 20 }, false)]
    [InlineData(new int[0], false)]
    public void Prize_ranges_rise_and_only_the_last_is_open(int[] bounds, bool isValid)
    {
        // Starts from a configuration that passes, as the first case shows, so the ranges alone
        // decide the result.
        InGameCurrenciesConfig config = GameplayDataValidator.CreateSafeInGameCurrenciesConfig();
        config.LevelPrizeRange = [.. bounds.Select(bound => new PrizeRange { Value = bound, Prize = 5 })];

        Assert.Equal(isValid, GameplayDataValidator.IsValidInGameCurrenciesConfig(config));
    }
}
