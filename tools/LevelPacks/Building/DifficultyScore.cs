using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

public static class DifficultyScore
{
    /// <summary>
    /// Grows with letters, answers and rarity. The game calls a level hard from 200 and very hard from 700:
    /// most levels stay below the first, and only full seven-letter grids of rarer words reach the second.
    /// </summary>
    public static int Of(Word[] answers)
    {
        int letters = answers[^1].Length;
        double effort = answers.Sum(word => 1 + 6 * word.Rarity * word.Rarity);
        return (int)Math.Round(10 * letters + letters * letters * letters * effort * effort / 450);
    }
}
