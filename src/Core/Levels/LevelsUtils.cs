/*
 * Gives the saved letters of the level in play through GetLevelProgress. That method first tries
 * to convert an older row-text save, otherwise reads the stored JSON, and passes either to
 * GameplayDataValidator, writing back only what was repaired. The conversion depends on
 * LevelsManager supplying the unlocked level, because the old rows hold no answers, and it ends by
 * deleting the old key so that later calls go straight to the JSON.
 */
using System.Text.Json;

namespace Quorvanta.Core.Levels;

/// <summary>Reads the saved letters of the current language.</summary>
public static class LevelsUtils
{
    // Current levels with which a tester sees what the grid does with a damaged save.
    private const int MissingProgressTestLevel = -5492;
    private const int InvalidProgressTestLevel = -5491;

    /// <summary>The saved progress, repaired against the level. It may be that of another level: compare its number.</summary>
    public static LevelProgress? GetLevelProgress(GameLevel? level)
    {
        // Both test cases reset CurrentLevel to the last played level before returning, so the
        // forced result does not repeat on the next call.
        switch (GameState.CurrentLevel)
        {
            case MissingProgressTestLevel:
                MyDebug.Info("TEST CASE: Forcing corrupted level progress data (null return)");
                GameState.CurrentLevel = Prefs.LastPlayedLevel;
                return null;
            case InvalidProgressTestLevel:
                MyDebug.Info("TEST CASE: Forcing invalid level progress structure (corrupted data)");
                GameState.CurrentLevel = Prefs.LastPlayedLevel;
                return new LevelProgress { LineWordProgresses = null!, Level = -1 };
        }

        // The conversion goes first: a JSON record found earlier would hide an old save that still
        // waits under its key.
        LevelProgress? saved = MigrateOldProgress() ?? ReadProgress();
        LevelProgress progress = GameplayDataValidator.ValidateAndRepairLevelProgress(saved, level, out bool repaired);
        if (repaired)
            Prefs.LevelProgressToJson = progress.ToJson();
        return progress;
    }

    /// <summary>Turns the older save, one text of '1' and '0' for each row, into a record of the unlocked level.</summary>
    public static LevelProgress HandleOldLevelProgress()
    {
        int unlocked = GameState.UnlockedLevel;
        if (LevelsManager.Instance.GetMainLevel(unlocked) is not { } level)
        {
            MyDebug.LogException(
                new InvalidDataException("HandleOldLevelProgress: GetMainLevel returned null"),
                $"HandleOldLevelProgress failed - gameLevel is null. UnlockedLevel: {unlocked}");
            return new LevelProgress();
        }

        string[] rows = Prefs.LevelProgress;
        // Rows after the last one with a '1' are dropped, but blank rows before it stay, so that
        // rows still line up with answers: "100", "000", "010", "000" gives index 2 and so 3 rows.
        // Without any '1' the index is -1 and the count 0.
        int rowsInUse = Array.FindLastIndex(rows, row => row.Contains('1')) + 1;
        if (rowsInUse == 0)
            return new LevelProgress();

        // Levels count from 0, but the record's number is one higher: unlocked level 4 is stored
        // as 5. Zip stops at the shorter side, so surplus rows are ignored.
        return new LevelProgress
        {
            Level = unlocked + 1,
            LineWordProgresses =
            [
                .. level.AnswerWords.Zip(rows.Take(rowsInUse), (answer, row) => new LineWordProgress
                {
                    MainWord = answer,
                    GuessedLetterFormation = GameplayDataValidator.NormalizeLetterFormation(row, answer.Length, 0),
                }),
            ],
        };
    }

    private static LevelProgress? MigrateOldProgress()
    {
        string oldKey = "level_progress" + LanguageHandler.GetCurrentLanguageNameForSaving();
        if (!App.Current.Store.Encrypted.HasKey(oldKey) || Prefs.LevelProgress.Length == 0)
            return null;

        LevelProgress progress = HandleOldLevelProgress();
        // Written before the old key is deleted, so a stop between the two steps only repeats the
        // conversion.
        Prefs.LevelProgressToJson = progress.ToJson();
        App.Current.Store.Encrypted.DeleteKey(oldKey);
        return progress;
    }

    private static LevelProgress? ReadProgress()
    {
        try
        {
            return LevelProgress.FromJson(Prefs.LevelProgressToJson);
        }
        catch (JsonException e)
        {
            MyDebug.LogException(e, "GetLevelProgress: Failed to parse level progress JSON, returning empty progress");
            return new LevelProgress();
        }
    }
}
