/*
 * Sums up finished packs as text lines. Table prints one row for each band of levels, so that
 * growth in size, rarity and difficulty can be followed through a pack, and Sample lists random
 * daily levels in order of their number. Both are lazy, and Sample draws anew each time it is
 * enumerated.
 */
using Quorvanta.LevelPacks.Building;
using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Output;

/// <summary>What the generator tells whoever runs it.</summary>
public static class Report
{
    public static IEnumerable<string> Table(IEnumerable<LanguagePacks> languages)
    {
        yield return "language levels      letters answers extras  rare difficulty";
        foreach ((Lexicon lexicon, var main, var daily) in languages)
        {
            // Each band needs at least one level, because Row takes averages and Average throws on
            // an empty list. The main pack must therefore have more than 500 levels.
            foreach ((int first, int last) in new[] { (1, 20), (21, 100), (101, 500), (501, main.Count) })
                yield return Row(lexicon, $"{first}-{last}", [.. main.Take((first - 1)..last)]);

            // A year that was chosen badly grows harder towards its end.
            foreach ((int first, int last) in new[] { (1, 60), (61, daily.Count - 60), (daily.Count - 59, daily.Count) })
                yield return Row(lexicon, $"day {first}-{last}", [.. daily.Take((first - 1)..last)]);
        }
    }

    /// <summary>Daily levels drawn at random, to be read as a player would.</summary>
    public static IEnumerable<string> Sample(LanguagePacks packs, int count) => packs.Daily
        .Shuffle()
        .Take(count)
        .OrderBy(level => level.LevelNumber)
        .Select(level => $"{level.Language} {level.LevelNumber}: {string.Join(' ', level.AnswerWords)} +{level.ExtraWords.Length}");

    /// <summary>
    /// Answers are looked up again by spelling to learn their rarity, so each must be in the
    /// lexicon. The rare share is taken over all answers of the band, not level by level.
    /// </summary>
    private static string Row(Lexicon lexicon, string name, IReadOnlyList<GameLevel> levels)
    {
        Word[] answers = [.. levels.SelectMany(level => level.AnswerWords).Select(lexicon.Answer)];
        return $"{lexicon.Language.Name,-8} {name,-11} {levels.Average(level => level.MainWord.Length),7:0.0}"
            + $" {(double)answers.Length / levels.Count,7:0.0} {levels.Average(level => level.ExtraWords.Length),6:0}"
            + $" {answers.Average(word => word.IsRare ? 100.0 : 0),4:0.0}%"
            + $" {levels.Average(level => level.Difficulty),10:0}";
    }
}
