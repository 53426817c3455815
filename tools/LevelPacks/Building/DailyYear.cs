using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>Chooses the daily levels from the wheels that no numbered level has.</summary>
public static class DailyYear
{
    public const int Days = 366;

    // The easy wheels go first. Strides of this length spread them evenly over the year.
    private const int Stride = 145;

    /// <summary>The answers of each day, its main word last.</summary>
    public static Word[][] Choose(Lexicon lexicon)
    {
        List<Wheel> unused =
        [
            .. lexicon.Wheels.ExceptBy(
                lexicon.Numbered.Select(answers => Wheel.LettersOf(answers[^1].Folded)), wheel => Wheel.LettersOf(wheel.Main.Folded)),
        ];
        List<HashSet<Word>> levels = [.. lexicon.Numbered.Select(answers => answers.ToHashSet())];
        var history = new AnswerHistory();
        var picker = new AnswerPicker(history);
        var year = new Word[Days][];
        for (int turn = 0; turn < Days; turn++)
        {
            int day = turn * Stride % Days;
            (Wheel? Wheel, Word[] Answers, double Cost) best = (null, [], double.MaxValue);
            foreach (Wheel wheel in unused)
            {
                if (picker.Pick(wheel, day) is var (answers, cost) && cost < best.Cost && !IsLikeAnother(answers))
                    best = (wheel, answers, cost);
            }

            if (best.Wheel is null)
                throw new InvalidDataException($"{lexicon.Language.Name}: no wheel is left for day {day + 1}.");

            unused.Remove(best.Wheel);
            levels.Add([.. best.Answers]);
            history.Add(day, best.Answers);
            year[day] = best.Answers;
        }

        return year;

        // A wheel that differs by one letter may still give nearly the same grid.
        bool IsLikeAnother(Word[] answers) => levels.Exists(level => 3 * answers.Count(level.Contains) > 2 * answers.Length);
    }
}
