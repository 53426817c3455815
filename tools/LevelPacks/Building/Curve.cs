using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>How levels grow. Within every ten they swell to a peak on the ninth and let the player breathe on the tenth.</summary>
public static class Curve
{
    public const int MainLevels = 1250;
    public const int DailyLevels = 366;

    /// <summary>An answer stays away for this many levels.</summary>
    public const int AnswerRest = 15;

    private const int Peak = 9;
    private const int Breather = 0;

    /// <summary>Answers above the fewest, by the last digit of the level's number.</summary>
    private static ReadOnlySpan<int> Swell => [0, 1, 1, 2, 2, 1, 2, 3, 2, 4];

    /// <summary>The shape of a level after the opening, which is chosen by hand.</summary>
    public static LevelShape MainLevel(int level, Language language)
    {
        int beat = level % 10;
        int swell = Swell[beat];
        double gentleness = (level, beat) switch
        {
            ( > 100, Breather) => 3,
            ( <= 200, _) => 2,
            (_, Peak) => 0.5,
            _ => 1,
        };
        return level switch
        {
            <= 40 => new(Letters: 5, Answers: 5 + swell / 2, FewestAnswers: 4, gentleness),
            <= 100 => new(IsEarlySix(level, beat, language) ? 6 : 5, Answers: Math.Min(5 + swell, 8), FewestAnswers: 5, gentleness),
            _ when language.HasFewLongWords && level % 3 == 0 => new(Letters: 5, Answers: 8 + swell / 2, FewestAnswers: 8, gentleness),
            _ => new(IsSeven(level, beat, language) ? 7 : 6, Answers: 6 + swell, FewestAnswers: 6, gentleness)
            {
                MayGrow = language.HasFewLongWords && level > 500 && beat != Breather,
            },
        };
    }

    /// <summary>Played against the clock: many answers, all of them easy, on a wheel that is taken in at a glance.</summary>
    public static LevelShape DailyLevel(int day, Language language) =>
        new(Letters: language.HasFewLongWords || day % 4 == 1 ? 5 : 6, Answers: 8 + day % 3, FewestAnswers: 8, Gentleness: 2);

    private static bool IsEarlySix(int level, int beat, Language language) =>
        beat is Peak || (!language.HasFewLongWords && (beat is 4 or 7 || (level > 70 && beat is 2 or 6)));

    private static bool IsSeven(int level, int beat, Language language) =>
        beat is Peak || (!language.HasFewLongWords && (beat is 5 || (level > 200 && beat is 3 or 7) || (level > 500 && beat is 8)));
}
