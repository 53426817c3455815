using static Quorvanta.Game.Notifications.NotificationRecords;

namespace Quorvanta.Game.Notifications;

/// <summary>
/// The free letters of the newest level. Each letter notification of a batch promises the next hidden cell, stored under its
/// "day": its place in the configuration, counted from 1.
/// </summary>
internal static class PromisedLetters
{
    /// <summary>The cells of the newest level that are still hidden, in the order of the answers.</summary>
    public static List<HiddenCell> HiddenCells() => HiddenCellsIn(SavedProgress());

    public static void Promise(int day, HiddenCell cell) => Plain.SetString(TargetKey(day), $"{cell.AnswerIndex}:{cell.LetterIndex}");

    public static void Forget(int day)
    {
        Plain.DeleteKey($"timeOfLetterNotifDay_{day}");
        Plain.DeleteKey(TargetKey(day));
    }

    /// <summary>
    /// Reveals the letters that this notification and the earlier ones of its batch promised. False when none was hidden.
    /// </summary>
    public static bool UnlockLettersFromNotification(LocalNotificationPayload payload)
    {
        int revealed = 0;
        for (int index = 0; index <= Math.Min(payload.ConfigIndex, short.MaxValue) && revealed < payload.LetterCount; index++)
        {
            if (Plain.HasKey(TargetKey(index + 1)) && UnlockScheduledLetter(index + 1))
                revealed++;
        }

        return revealed > 0;
    }

    private static string TargetKey(int day) => $"letterNotifTarget_{day}{LanguageHandler.GetCurrentLanguageNameForSaving()}";

    /// <summary>
    /// Reveals the cell promised for that day. If the stored place cannot be read, the first hidden cell is revealed instead.
    /// </summary>
    private static bool UnlockScheduledLetter(int day)
    {
        LevelProgress progress = SavedProgress();
        List<HiddenCell> hidden = HiddenCellsIn(progress);
        HiddenCell? cell = Plain.GetString(TargetKey(day)).Split(':') is [var first, var second]
            && int.TryParse(first, out int answerIndex) && int.TryParse(second, out int letterIndex)
            ? hidden.Find(candidate => (candidate.AnswerIndex, candidate.LetterIndex) == (answerIndex, letterIndex))
            : hidden.FirstOrDefault();
        if (cell is null)
            return false;

        if (RowOf(cell.Answer, progress) is not { } row)
            progress.LineWordProgresses.Add(row = new LineWordProgress { MainWord = cell.Answer });
        char[] formation = row.GuessedLetterFormation.PadRight(cell.Answer.Length, '0').ToCharArray(0, cell.Answer.Length);
        formation[cell.LetterIndex] = '1';
        row.GuessedLetterFormation = new string(formation);
        Prefs.LevelProgressToJson = progress.ToJson();
        return true;
    }

    /// <summary>What was saved for another level says nothing of this one, even where the two share an answer.</summary>
    private static LevelProgress SavedProgress()
    {
        int number = GameState.UnlockedLevel + 1;
        return LevelsUtils.GetLevelProgress(null) is { LineWordProgresses: not null } saved && saved.Level == number
            ? saved
            : new LevelProgress { Level = number };
    }

    private static List<HiddenCell> HiddenCellsIn(LevelProgress progress)
    {
        string[] answers = Prefs.IsGameFinished() ? [] : LevelsManager.Instance.GetMainLevel(GameState.UnlockedLevel)?.AnswerWords ?? [];
        return
        [
            .. from answer in answers.Index()
            let formation = RowOf(answer.Item, progress)?.GuessedLetterFormation ?? ""
            from letterIndex in Enumerable.Range(0, answer.Item.Length)
            where letterIndex >= formation.Length || formation[letterIndex] == '0'
            select new HiddenCell(answer.Item, answer.Index, letterIndex),
        ];
    }

    private static LineWordProgress? RowOf(string answer, LevelProgress progress) =>
        progress.LineWordProgresses.Find(row => row.MainWord == answer);

    internal sealed record HiddenCell(string Answer, int AnswerIndex, int LetterIndex)
    {
        public string Letter => WordNormalizeUtil.ToUpper(Answer[LetterIndex].ToString(), LanguageHandler.CurrentLanguage);
    }
}
