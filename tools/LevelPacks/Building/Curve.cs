using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>How levels grow. Within every ten they swell and ease off again, so that no two in a row feel the same.</summary>
public static class Curve
{
    public const int MainLevels = 1250;
    public const int DailyLevels = 366;

    /// <summary>An answer stays away for this many levels.</summary>
    public const int AnswerRest = 15;

    private static ReadOnlySpan<int> Swell => [1, 1, 2, 2, 1, 2, 3, 2, 4, 0];

    /// <summary>The shape of a level after the opening, which is chosen by hand.</summary>
    public static LevelShape MainLevel(int level, Language language)
    {
        int beat = (level - 1) % 10;
        int swell = Swell[beat];
        return level switch
        {
            <= 40 => new(Letters: 5, Answers: Math.Min(5 + swell / 2, 7), FewestAnswers: 4, Gentleness: 2),
            <= 100 => new(IsEarlySix(level, beat, language) ? 6 : 5, Answers: Math.Min(5 + swell, 8), FewestAnswers: 5, Gentleness: 2),
            _ when language.HasFewLongWords && level % 3 == 0 => new(Letters: 5, Answers: 8 + swell / 2, FewestAnswers: 8, beat == 9 ? 3 : 1),
            _ when beat == 9 => new(Letters: 6, Answers: 6, FewestAnswers: 6, Gentleness: 3),
            _ => new(IsSeven(level, beat, language) ? 7 : 6, Answers: 6 + swell, FewestAnswers: 6, Gentleness: level <= 200 ? 2 : 1),
        };
    }

    /// <summary>Played against the clock: many answers, all of them easy, on a wheel that is taken in at a glance.</summary>
    public static LevelShape DailyLevel(int day, Language language) =>
        new(Letters: language.HasFewLongWords || day % 4 == 1 ? 5 : 6, Answers: 8 + day % 3, FewestAnswers: 8, Gentleness: 2);

    private static bool IsEarlySix(int level, int beat, Language language) =>
        language.HasFewLongWords ? beat is 4 or 8 : beat is 3 or 6 or 8 || (level > 70 && beat is 1 or 5);

    private static bool IsSeven(int level, int beat, Language language) =>
        language.HasFewLongWords ? beat is 8 : beat is 4 or 8 || (level > 200 && beat is 2 or 6) || (level > 500 && beat is 7);
}
