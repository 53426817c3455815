/*
 * Turns a language's word lists into finished levels. Build loads one Lexicon, takes the main pack
 * from its numbered levels and the daily pack from DailyYear.Choose, and sends both through
 * NewLevel, so they share the same rules for order, extra words and difficulty. Each incoming
 * array must end with its level's main word.
 */
using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>The two packs of a language.</summary>
public sealed record LanguagePacks(Lexicon Lexicon, IReadOnlyList<GameLevel> Main, IReadOnlyList<GameLevel> Daily)
{
    public static LanguagePacks Build(Language language)
    {
        var lexicon = new Lexicon(new WordLists(language));
        return new LanguagePacks(lexicon, PackOf(lexicon.Numbered), PackOf(DailyYear.Choose(lexicon)));

        GameLevel[] PackOf(IEnumerable<Word[]> levels) => [.. levels.Select((answers, index) => NewLevel(lexicon, index + 1, answers))];
    }

    /// <summary>
    /// The main word is kept out of the sort and put last, where PackRules looks for it. Extra
    /// words are matched to answers by folded form, so a second spelling of an answer is not listed
    /// again.
    /// </summary>
    private static GameLevel NewLevel(Lexicon lexicon, int number, Word[] answers)
    {
        Word main = answers[^1];
        return new GameLevel
        {
            MainWord = main.Folded,
            AnswerWords = [.. InGridOrder(answers[..^1].Select(word => word.Spelling)), main.Spelling],
            ExtraWords =
            [
                .. InGridOrder(lexicon.WordsWithin(main.Folded)
                    .ExceptBy(answers.Select(word => word.Folded), word => word.Folded)
                    .Select(word => word.Spelling)),
            ],
            MinLength = lexicon.Language.MinLength(main.Length),
            LevelNumber = number,
            Language = lexicon.Language.Name,
            Difficulty = DifficultyScore.Of(answers),
        };
    }

    // Ordinal, so that the packs do not depend on the collation tables of the machine that builds them.
    private static IEnumerable<string> InGridOrder(IEnumerable<string> words) =>
        words.OrderBy(word => word.Length).ThenBy(word => word, StringComparer.Ordinal);
}
