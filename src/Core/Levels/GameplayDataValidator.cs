using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Levels;

/// <summary>Checks what comes from packs, saves and the server before it reaches play.</summary>
public static partial class GameplayDataValidator
{
    public const int MinimumPlayableWordLength = 2;

    /// <summary>Far beyond any real level. Wheel and grid are built in one frame, which a level without bounds would freeze.</summary>
    public const int MostLetters = 20, MostAnswers = 60;

    /// <summary>The folded word; empty for one that is absent, blank or not valid Unicode.</summary>
    public static string NormalizeWord(string? word, string? language)
    {
        if (string.IsNullOrWhiteSpace(word))
            return "";

        try
        {
            return WordNormalizeUtil.NormalizeStringAllLanguages(word.Trim(), language ?? "");
        }
        catch (ArgumentException)
        {
            return "";
        }
    }

    /// <summary>Whether the source has every letter of the word, using each of its own letters once. Both are folded already.</summary>
    public static bool CanBuildWord(string word, string source)
    {
        if (word.Length == 0 || source.Length < word.Length)
            return false;

        foreach (char letter in word)
        {
            if (word.AsSpan().Count(letter) > source.AsSpan().Count(letter))
                return false;
        }

        return true;
    }

    public static bool TryValidateLevelData([NotNullWhen(true)] GameLevel? level, string? expectedLanguage, out string error) =>
        TryValidateLevelData(level, expectedLanguage, null, out error);

    /// <summary>Whether the level can be played to its end. Trims its words and drops unusable extra words, even when it cannot.</summary>
    public static bool TryValidateLevelData(
        [NotNullWhen(true)] GameLevel? level, string? expectedLanguage, int? expectedLevelNumber, out string error)
    {
        if (level is null)
        {
            error = "Level is null.";
            return false;
        }

        if (level.AnswerWords.Length > MostAnswers || level.AnswerWords.Append(level.MainWord).Any(word => word?.Length > MostLetters))
        {
            error = $"A level may have {MostAnswers} answers and {MostLetters} letters at most.";
            return false;
        }

        List<string> problems = [];
        if (string.IsNullOrWhiteSpace(level.Language))
            problems.Add("Language is missing.");
        else if (!string.IsNullOrWhiteSpace(expectedLanguage) && expectedLanguage != level.Language)
            problems.Add($"Language mismatch. Expected '{expectedLanguage}', received '{level.Language}'.");

        if (expectedLevelNumber is { } number && number != level.LevelNumber)
            problems.Add($"Level number mismatch. Expected {number}, received {level.LevelNumber}.");

        level.MainWord = level.MainWord.Trim();
        string wheel = NormalizeWord(level.MainWord, level.Language);
        if (wheel.Length < MinimumPlayableWordLength)
            problems.Add($"MainWord must contain at least {MinimumPlayableWordLength} letters.");

        if (level.MinLength < MinimumPlayableWordLength || level.MinLength > wheel.Length)
            problems.Add($"MinLength '{level.MinLength}' is outside the playable range.");

        CheckAnswers(level, wheel, problems);
        level.ExtraWords = NormalizeExtraWords(level.ExtraWords, wheel, level.Language);

        error = string.Join(' ', problems);
        return problems.Count == 0;
    }

    /// <summary>The extra words that fit the wheel, each once, in the spelling they came in.</summary>
    public static string[] NormalizeExtraWords(IEnumerable<string?>? extraWords, string normalizedMainWord, string language)
    {
        HashSet<string> seen = [];
        List<string> kept = [];
        foreach (string word in extraWords?.OfType<string>() ?? [])
        {
            string folded = NormalizeWord(word, language);
            if (CanBuildWord(folded, normalizedMainWord) && seen.Add(folded))
                kept.Add(word.Trim());
        }

        return [.. kept];
    }

    /// <summary>From each answer's folded form to its spelling in the level.</summary>
    public static Dictionary<string, string> BuildAnswerMap(GameLevel? level, string? language)
    {
        Dictionary<string, string> answers = [];
        foreach (string answer in level?.AnswerWords ?? [])
        {
            if (NormalizeWord(answer, language) is { Length: > 0 } folded)
                answers.TryAdd(folded, answer);
        }

        return answers;
    }

    /// <summary>Whether a stored wheel order names every letter position exactly once.</summary>
    public static bool TryValidatePanIndexes(IEnumerable<int>? savedIndexes, int letterCount, out List<int> validatedIndexes)
    {
        validatedIndexes = [.. savedIndexes ?? []];
        return validatedIndexes.Count == letterCount && validatedIndexes.Order().SequenceEqual(Enumerable.Range(0, letterCount));
    }

    /// <summary>A mask of revealed letters ("1") and hidden ones ("0"), exactly as long as its word.</summary>
    public static string NormalizeLetterFormation(string? formation, int letterCount, int legacyRevealedCount)
    {
        if (letterCount <= 0)
            return "";

        string mask = Mask(letterCount, i => IsRevealed(formation, i));

        // Older saves only counted the letters revealed from the start of the word.
        int legacyCount = Math.Clamp(legacyRevealedCount, 0, letterCount);
        return mask.AsSpan().Count('1') < legacyCount ? Mask(letterCount, i => i < legacyCount) : mask;
    }

    public static string MergeLetterFormations(string? first, string? second) =>
        Mask(Math.Max(first?.Length ?? 0, second?.Length ?? 0), i => IsRevealed(first, i) || IsRevealed(second, i));

    private static void CheckAnswers(GameLevel level, string wheel, List<string> problems)
    {
        string?[] answers = level.AnswerWords;
        if (answers.Length == 0)
            problems.Add("AnswerWords is null or empty.");

        HashSet<string> seen = [];
        for (int i = 0; i < answers.Length; i++)
        {
            answers[i] = answers[i]?.Trim() ?? "";
            string folded = NormalizeWord(answers[i], level.Language);
            if (folded.Length == 0 || folded.Length < level.MinLength)
            {
                problems.Add($"AnswerWords[{i}] is empty or shorter than MinLength.");
                continue;
            }

            if (!seen.Add(folded))
                problems.Add($"AnswerWords[{i}] duplicates another answer after normalization.");
            if (!CanBuildWord(folded, wheel))
                problems.Add($"AnswerWords[{i}] cannot be built from MainWord.");
        }
    }

    private static bool IsRevealed(string? mask, int position) => position < mask?.Length && mask[position] == '1';

    private static string Mask(int length, Func<int, bool> isRevealed) =>
        string.Concat(Enumerable.Range(0, length).Select(i => isRevealed(i) ? '1' : '0'));
}
