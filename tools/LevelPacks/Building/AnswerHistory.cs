using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>On which days of the year each word is asked for. After the last day comes the first.</summary>
public sealed class AnswerHistory
{
    /// <summary>An answer stays away for this many levels.</summary>
    public const int Rest = 15;

    private readonly Dictionary<Word, List<int>> _days = [];

    public void Add(int day, IEnumerable<Word> answers)
    {
        foreach (Word answer in answers)
        {
            if (!_days.TryGetValue(answer, out List<int>? days))
                _days[answer] = days = [];
            days.Add(day);
        }
    }

    public bool IsResting(Word word, int day) => _days.TryGetValue(word, out List<int>? days) && DaysToNearest(days, day) <= Rest;

    /// <summary>How tired of the word a player is: 0 for a new one, about 1 for one that comes often and close by.</summary>
    public double Weariness(Word word, int day)
    {
        if (!_days.TryGetValue(word, out List<int>? days))
            return 0;

        // The first returns weigh most, but the weight never levels off, or a few short words would fill every other grid.
        double often = days.Count / (days.Count + 8.0) + days.Count / 60.0;
        double near = 20.0 / (DaysToNearest(days, day) + 20);
        return (often + near) / 2;
    }

    private static int DaysToNearest(List<int> days, int day) =>
        days.Min(other => Math.Min(Math.Abs(day - other), DailyYear.Days - Math.Abs(day - other)));
}
