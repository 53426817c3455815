using Quorvanta.LevelPacks.Building;
using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks;

/// <summary>What must hold for finished packs, however their levels were chosen.</summary>
public static class PackRules
{
    private const int NumberedLevels = 1250;

    public static IEnumerable<string> Violations(LanguagePacks packs)
    {
        Lexicon lexicon = packs.Lexicon;
        HashSet<GameLevel> repeated =
        [
            .. packs.Main.Concat(packs.Daily)
                .GroupBy(level => Wheel.LettersOf(level.MainWord))
                .SelectMany(sameWheel => sameWheel.Skip(1)),
        ];
        return Check("main", packs.Main, NumberedLevels, level => FitsItsNumber(level, lexicon.Language))
            .Concat(Check("daily", packs.Daily, DailyYear.Days, FitsDailyChallenge));

        IEnumerable<string> Check(string name, IReadOnlyList<GameLevel> pack, int count, Func<GameLevel, bool> hasRightSize)
        {
            if (pack.Count != count)
                yield return $"{lexicon.Language.Name} has {pack.Count} {name} levels, not {count}.";

            foreach ((int index, GameLevel level) in pack.Index())
            {
                IEnumerable<string> broken = WordRules(level, index + 1, lexicon)
                    .Append(RestRule(level, pack.Take(index)))
                    .Append((Holds: !repeated.Contains(level), Otherwise: "An earlier level has the same wheel."))
                    .Append((Holds: hasRightSize(level), Otherwise: "It has the wrong number of letters, answers or extra words."))
                    .Where(rule => !rule.Holds)
                    .Select(rule => rule.Otherwise);
                foreach (string problem in broken)
                    yield return $"{lexicon.Language.Name} {name} level {index + 1} ({level.MainWord}): {problem}";
            }
        }
    }

    private static IEnumerable<(bool Holds, string Otherwise)> WordRules(GameLevel level, int number, Lexicon lexicon)
    {
        Language language = lexicon.Language;
        string[] words = [.. level.AnswerWords, .. level.ExtraWords];
        yield return (GameplayDataValidator.TryValidateLevelData(level, language.Name, number, out string error), error);
        yield return (level.MainWord == language.Fold(level.AnswerWords[^1]), "The wheel is not the folded last answer.");
        yield return (words.All(word => word.All(char.IsLetter) && word.IsNormalized() && word == language.Spell(word)),
            "A word is not written in plain, composed capitals.");
        yield return (level.AnswerWords.All(word => word.Length == language.Fold(word).Length),
            "An answer has a letter that no swipe gives.");
        yield return (level.AnswerWords.Select(word => word.Length).Order().SequenceEqual(level.AnswerWords.Select(word => word.Length)),
            "The answers do not run from short to long.");
        yield return (level.MinLength == language.MinLength(level.MainWord.Length), "The shortest length is wrong.");
        yield return (
            words.Select(language.Fold).Order(StringComparer.Ordinal)
                .SequenceEqual(lexicon.WordsWithin(level.MainWord).Select(word => word.Folded).Order(StringComparer.Ordinal)),
            "Answers and extra words are not exactly the real words of the wheel, each once.");
        yield return (level.AnswerWords.All(lexicon.MayBeAnswer), "An answer is not an everyday word.");

        Word[] answers = [.. level.AnswerWords.Where(lexicon.MayBeAnswer).Select(lexicon.Answer)];
        yield return (answers.All(word => answers.Count(word.IsFormOfSameWordAs) == 1), "A word stands beside its own inflection.");
    }

    private static (bool Holds, string Otherwise) RestRule(GameLevel level, IEnumerable<GameLevel> earlier)
    {
        string[] repeated = [.. earlier.TakeLast(AnswerHistory.Rest).SelectMany(other => other.AnswerWords).Intersect(level.AnswerWords)];
        return (repeated is [], $"Asked for again too soon: {string.Join(' ', repeated)}.");
    }

    private static bool FitsItsNumber(GameLevel level, Language language) =>
        (level.LevelNumber < 4 || level.ExtraWords.Length >= 3)
        && (level.LevelNumber, Letters: level.MainWord.Length, Answers: level.AnswerWords.Length) switch
        {
            ( <= 2, var letters, var answers) => letters is 3 && answers is 2 or 3,
            ( <= 10, var letters, var answers) => letters is 4 && answers is >= 3 and <= 5,
            ( <= 40, var letters, var answers) => letters is 5 && answers is >= 4 and <= 7,
            ( <= 100, var letters, var answers) => letters is 5 or 6 && answers is >= 5 and <= 8,
            var (number, letters, answers) when language.HasFewLongWords && number % 3 == 0 => letters is 5 && answers is >= 8 and <= 10,
            var (_, letters, answers) => letters is 6 or 7 && answers is >= 6 and <= 10,
        };

    private static bool FitsDailyChallenge(GameLevel level) =>
        level is { MainWord.Length: <= Lexicon.MostLetters, AnswerWords.Length: >= 8 and <= 12, ExtraWords.Length: >= 3 };
}
