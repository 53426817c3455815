using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

public static class DifficultyScore
{
    private const double EffortOfHardLevel = 104;

    /// <summary>
    /// Grows with letters, answers and rarity. The game calls a level hard from 200 and very hard from 700:
    /// most levels stay below the first, and only full seven-letter grids of rarer words reach the second.
    /// </summary>
    public static int Of(Word[] answers)
    {
        int letters = answers[^1].Length;
        double effort = letters * answers.Sum(word => 1 + 6 * word.Rarity * word.Rarity);
        return (int)Math.Round(10 * letters + 2 * answers.Length + 100 * Math.Pow(effort / EffortOfHardLevel, 3.5));
    }
}
