/*
 * Checks finished packs against the word lists and the size limits and describes each breach in a
 * sentence. Violations runs Check on both packs, which gathers the word, rest, wheel and size
 * rules of each level as pairs of a result and a message, and passes on the messages of those that
 * fail. Nothing is thrown for a broken rule, so one run can show all problems. The results are
 * lazy: a caller must enumerate them for the checks to run.
 */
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
        // Grouping keeps the order of the levels, main pack first, and Skip(1) spares the first
        // user of a wheel. If a main and a daily level share their letters, the daily one is
        // reported.
        HashSet<GameLevel> repeated =
        [
            .. packs.Main.Concat(packs.Daily)
                .GroupBy(level => Wheel.LettersOf(level.MainWord))
                .SelectMany(sameWheel => sameWheel.Skip(1)),
        ];
        // Main levels have limits that depend on their number. Daily levels have the same limits
        // all year: up to Lexicon.MostLetters letters and 8 to 12 answers.
        return Check("main", packs.Main, NumberedLevels, number => SizeOf(number, lexicon.Language))
            .Concat(Check("daily", packs.Daily, DailyYear.Days, _ => new Size((1, Lexicon.MostLetters), (8, 12))));

        IEnumerable<string> Check(string name, IReadOnlyList<GameLevel> pack, int count, Func<int, Size> sizeOf)
        {
            if (pack.Count != count)
                yield return $"{lexicon.Language.Name} has {pack.Count} {name} levels, not {count}.";

            foreach ((int index, GameLevel level) in pack.Index())
            {
                // The place in the pack, not the stored LevelNumber, is what the level is
                // validated against, so a gap or swap in the numbering can be noticed.
                IEnumerable<string> broken = WordRules(level, index + 1, lexicon)
                    .Append(RestRule(level, pack.Take(index)))
                    .Append((Holds: !repeated.Contains(level), Otherwise: "An earlier level has the same wheel."))
                    .Concat(SizeRules(pack, index, sizeOf(level.LevelNumber), lexicon))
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
        // Holds only if folding keeps the length, so that each square of the grid matches one
        // letter of the wheel.
        yield return (level.AnswerWords.All(word => word.Length == language.Fold(word).Length),
            "An answer has a letter that no swipe gives.");
        // Words of equal length may stand in any order here. Since the main word is last, no
        // answer may be longer than it.
        yield return (level.AnswerWords.Select(word => word.Length).Order().SequenceEqual(level.AnswerWords.Select(word => word.Length)),
            "The answers do not run from short to long.");
        yield return (level.MinLength == language.MinLength(level.MainWord.Length), "The shortest length is wrong.");
        // Both sides are sorted but not made distinct, so a missing word, a foreign word and a
        // word listed twice all break the rule.
        yield return (
            words.Select(language.Fold).Order(StringComparer.Ordinal)
                .SequenceEqual(lexicon.WordsWithin(level.MainWord).Select(word => word.Folded).Order(StringComparer.Ordinal)),
            "Answers and extra words are not exactly the real words of the wheel, each once.");
        yield return (level.AnswerWords.All(lexicon.MayBeAnswer), "An answer is not an everyday word.");

        // Words that are no answers have been reported just above. They are dropped here because
        // lexicon.Answer throws for them.
        Word[] answers = [.. level.AnswerWords.Where(lexicon.MayBeAnswer).Select(lexicon.Answer)];
        // A word counts itself, as its stems include its own folded form, so only a count above 1
        // means a relative. WALK and WALKED share the stem WALK, so both count 2 and both are
        // named.
        string[] related = [.. answers.Where(word => answers.Count(word.IsFormOfSameWordAs) > 1).Select(word => word.Spelling)];
        yield return (related is [], $"A word stands beside its own inflection: {string.Join(' ', related)}.");
    }

    /// <summary>
    /// Looks back over the last AnswerHistory.Rest levels of the same pack only. A repeat is
    /// reported at the later level, and the other pack plays no part.
    /// </summary>
    private static (bool Holds, string Otherwise) RestRule(GameLevel level, IEnumerable<GameLevel> earlier)
    {
        string[] repeated = [.. earlier.TakeLast(AnswerHistory.Rest).SelectMany(other => other.AnswerWords).Intersect(level.AnswerWords)];
        return (repeated is [], $"Asked for again too soon: {string.Join(' ', repeated)}.");
    }

    /// <summary>
    /// The first matching arm wins, so the order matters. The rule for every third level applies
    /// only above 100: in Arabic, level 102 needs 5 letters and 8 to 10 answers, while level 101
    /// needs 6 or 7 letters and 6 to 10.
    /// </summary>
    private static Size SizeOf(int number, Language language) => number switch
    {
        <= 2 => new((3, 3), (2, 3), FewestExtraWords: 0),
        3 => new((4, 4), (3, 5), FewestExtraWords: 0),
        <= 10 => new((4, 4), (3, 5)),
        <= 40 => new((5, 5), (4, 7)),
        <= 100 => new((5, 6), (5, 8)),
        _ when language.HasFewLongWords && number % 3 == 0 => new((5, 5), (8, 10)),
        _ => new((6, 7), (6, 10)),
    };

    private static IEnumerable<(bool Holds, string Otherwise)> SizeRules(
        IReadOnlyList<GameLevel> pack, int index, Size size, Lexicon lexicon)
    {
        GameLevel level = pack[index];
        (int letters, int answers, int extraWords) = (level.MainWord.Length, level.AnswerWords.Length, level.ExtraWords.Length);
        yield return (letters >= size.Letters.Fewest && letters <= size.Letters.Most,
            $"{size.Letters.Fewest} to {size.Letters.Most} letters, not {letters}.");
        yield return (extraWords >= size.FewestExtraWords, $"At least {size.FewestExtraWords} extra words, not {extraWords}.");

        string wanted = $"{size.Answers.Fewest} to {size.Answers.Most} answers, not {answers}";
        yield return (answers <= size.Answers.Most, $"{wanted}.");
        if (answers < size.Answers.Fewest)
        {
            // A further answer is taken from the extra words and leaves one fewer of them. A daily
            // level with 7 answers and 3 extra words has none to spare, so it needs another wheel.
            string[] further = extraWords > size.FewestExtraWords ? FurtherAnswers(pack, index, lexicon) : [];
            string remedy = further is [] ? "it needs another wheel" : $"put another in, such as {string.Join(", ", further)}";
            yield return (false, $"{wanted}: {remedy}.");
        }
    }

    /// <summary>The best-known words of the wheel that would break no rule beside the answers of this level and its neighbours.</summary>
    private static string[] FurtherAnswers(IReadOnlyList<GameLevel> pack, int index, Lexicon lexicon)
    {
        GameLevel level = pack[index];
        Word[] answers = [.. level.AnswerWords.Where(lexicon.MayBeAnswer).Select(lexicon.Answer)];
        // Covers the neighbours on both sides, because a new answer could also come too soon
        // before a later level. This level is included, which rules out its present answers. The
        // start is held at 0, as a negative index would throw.
        string[] resting =
        [
            .. pack.Take(Math.Max(index - AnswerHistory.Rest, 0)..(index + AnswerHistory.Rest + 1)).SelectMany(other => other.AnswerWords),
        ];
        // Each suggestion is checked against the present answers but not against the other
        // suggestions, so add one and check again.
        return
        [
            .. lexicon.WordsWithin(level.MainWord)
                .Select(word => word.Spelling)
                .Except(resting)
                .Where(lexicon.MayBeAnswer)
                .Select(lexicon.Answer)
                .Where(word => word.Spelling.Length == word.Length && !answers.Any(word.IsFormOfSameWordAs))
                .OrderBy(word => word.Rarity)
                .Select(word => word.Spelling)
                .Take(3),
        ];
    }

    /// <summary>
    /// Both ends of each range are allowed values.
    /// </summary>
    private sealed record Size((int Fewest, int Most) Letters, (int Fewest, int Most) Answers, int FewestExtraWords = 3);
}
