/*
 * Brings saved level progress into line with the level's answers. Each saved row is matched by its
 * folded word, given a mask as long as that word, and merged into an earlier row for the same
 * word; rows that match no answer are dropped. The rebuilt progress is a new object, and the
 * repaired flag tells the caller whether anything had to change.
 */
namespace Quorvanta.Core.Levels;

public static partial class GameplayDataValidator
{
    /// <summary>Rebuilds saved progress against its level. Progress of another level comes back untouched.</summary>
    public static LevelProgress ValidateAndRepairLevelProgress(LevelProgress? progress, GameLevel? level, out bool repaired)
    {
        repaired = progress is null;
        if (progress is null)
            return new LevelProgress { Level = level?.LevelNumber ?? 0 };
        if (level is not null && progress.Level != level.LevelNumber)
            return progress;

        var rebuilt = new LevelProgress { Level = Math.Max(progress.Level, 0) };
        repaired = rebuilt.Level != progress.Level || progress.LineWordProgresses is null;

        Dictionary<string, string> answers = BuildAnswerMap(level, level?.Language);
        Dictionary<string, LineWordProgress> rows = [];
        foreach (LineWordProgress? saved in progress.LineWordProgresses ?? [])
        {
            string folded = NormalizeWord(saved?.MainWord, level?.Language);
            // Without a level there are no answers to match, so the saved spelling stands.
            string? word = level is null ? saved?.MainWord : answers.GetValueOrDefault(folded);
            if (saved is null || word is null || folded.Length == 0)
            {
                repaired = true;
                continue;
            }

            // With a five-letter word, "10000" and a count of 3, the mask becomes "11100"; a count
            // other than 0 is itself reported as a repair.
            string mask = NormalizeLetterFormation(saved.GuessedLetterFormation, word.Length, saved.LetterGuessedCount);
            repaired |= word != saved.MainWord || mask != saved.GuessedLetterFormation || saved.LetterGuessedCount != 0;
            if (rows.TryGetValue(folded, out LineWordProgress? first))
            {
                first.GuessedLetterFormation = MergeLetterFormations(first.GuessedLetterFormation, mask);
                repaired = true;
                continue;
            }

            // The dictionary and the list share this row, so a later merge changes the result too:
            // "10010" with "01000" gives "11010".
            rows[folded] = new LineWordProgress { MainWord = word, GuessedLetterFormation = mask };
            rebuilt.LineWordProgresses.Add(rows[folded]);
        }

        return rebuilt;
    }
}
