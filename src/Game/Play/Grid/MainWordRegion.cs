
namespace Quorvanta.Game.Play.Grid;

/// <summary>The grid of a main level. Every letter it reveals on the player's newest level is saved with the frame.</summary>
public sealed class MainWordRegion(GridVoices voices) : BaseWordRegion(voices)
{
    private const float ResumeRefreshSeconds = 0.5f;

    private GameLevel _gameLevel = null!;

    /// <summary>
    /// Whether this level uses the one saved running score. The newest level does. Once the game is finished any level may save, and the
    /// score belongs to the level whose letters are saved.
    /// </summary>
    private bool _ownsSavedScore;

    /// <summary>Lays the level out with its saved letters. Whether they complete it is for the screen to ask, once it is ready.</summary>
    public override void Load(GameLevel gameLevel)
    {
        CleanupLineWords();
        _gameLevel = gameLevel;
        SetWords(gameLevel);
        CreateLineWords(gameLevel.AnswerWords);
        LevelProgressChecking();
        PlayCellsIntro();
        IsLoaded = true;

        // A release may have given the newest level other words. The points of letters that are gone would be earned twice.
        if (Prefs.IsPlayerLastLevel() && Prefs.HasLevelProgress && !Lines.Any(HasLetters))
            Prefs.ForgetLevelInPlay(Prefs.CurrentLanguage);
        _ownsSavedScore = Prefs.IsPlayerLastLevel() || (LevelInPlay.KeepsProgress && Lines.Any(HasLetters));
        if (_ownsSavedScore)
            ScoreHandler.LoadSavedScoreCauseThisIsLastLevel();
        ShowLastLineOutline();
    }

    public override void CheckGameComplete()
    {
        if (!IsLoaded)
            return;
        if (_ownsSavedScore)
            ScoreHandler.SaveLastLevelScoreProgress();
        if (!IsLevelComplete())
            return;
        if (LevelInPlay.KeepsProgress)
            Prefs.ClearLevelProgress();
        (Session.Controller as MainController)?.OnComplete();
    }

    /// <summary>Offers one hidden letter, drawn at random, for watching an ad.</summary>
    public void TurnALetterToRewardAdButtonHint()
    {
        if (Lines.Where(line => !line.IsShown).GetRandom() is not { } row)
            return;
        Cell cell = row.Cells.Where(cell => !cell.IsShown).GetRandom()!;
        cell.EnableRewardAdHintButton(() =>
        {
            row.ShowHintInDesiredCell(cell);
            AfterHint(row, "rewarded_ad", coinCost: 0);
        });
    }

    protected override void CorrectAnswerProcess(string checkWord, int swipedLetters)
    {
        LineWord row = Lines.First(line => line.NormalizedAnswer == checkWord);
        if (row.IsShown)
        {
            PointOutFoundRow(row);
            CountMiss();
            return;
        }

        row.ShowAnswer(SwipedPositions());
        SaveLevelProgress();
        Telemetry.CountAnswer();
        PrepareAnswerForDataLake(row.Answer);
        Voices.TextPreview.SetAnswerColor();
        ScoreHandler.SetScoreForCorrectWord(swipedLetters);
        ShowLastLineOutline();
        if (CheckingCombo())
            row.OnCompleteShow += row.ShowComboParticle;
        CheckGameComplete();
        if (row == Lines[^1])
            Voices.Compliment.ShowRandom();
        CheerForAnswer();
    }

    protected override void ExtraWordProcess(string extraWord, int swipedLetters)
    {
        if (Session.ExtraWord?.ProcessWord(extraWord, swipedLetters) != true)
            return;
        if (RemoteConfigController.Instance.MainGameConfig.ScoreConfig is { ExtraWordCombo: true })
            CheckingCombo();

        // This saves the running score. The extra word is stored as found already, so its points must be stored now too.
        CheckGameComplete();
    }

    protected override void ShowALetterToPlayer(int hintPrice, string hintSource)
    {
        if (!IsLoaded || Lines.FirstOrDefault(line => !line.IsShown) is not { } row)
            return;
        row.ShowHint();
        PayForHint(hintPrice, "MainLevelHint");
        AfterHint(row, hintSource, hintPrice);
    }

    protected override void OnApplicationPause(bool paused)
    {
        if (!paused)
            Timer.Schedule(this, ResumeRefreshSeconds, UpdateBoard);
    }

    private static bool HasLetters(LineWord line) => line.Formation.Contains('1');

    private void AfterHint(LineWord row, string hintSource, int coinCost)
    {
        SaveLevelProgress();

        // Before the completion, which moves the current level on and starts the count of hints anew.
        RecordHintUsed(hintSource, coinCost);
        if (row.IsShown)
            PrepareAnswerForDataLake(row.Answer);
        ScoreHandler.ReduceScoreForHint();
        ShowLastLineOutline();
        CheckGameComplete();
    }

    private void ShowLastLineOutline()
    {
        if (Lines.Where(line => !line.IsShown).ToList() is [var last])
            last.ShowOutline();
    }

    private void UpdateBoard()
    {
        if (IsLoaded)
            LevelProgressChecking();
    }

    private void LevelProgressChecking()
    {
        if (LevelsUtils.GetLevelProgress(_gameLevel) is not { } progress || progress.Level != _gameLevel.LevelNumber)
            return;
        foreach (LineWord line in Lines)
        {
            if (progress.LineWordProgresses.Find(saved => Key(saved.MainWord) == Key(line.Answer)) is { } saved)
                line.SetProgress(saved);
        }

        string Key(string word) => GameplayDataValidator.NormalizeWord(word, _gameLevel.Language);
    }

    private void SaveLevelProgress()
    {
        if (!LevelInPlay.KeepsProgress)
            return;
        _ownsSavedScore = true;
        var progress = new LevelProgress
        {
            Level = _gameLevel.LevelNumber,
            LineWordProgresses = [.. Lines.Where(HasLetters)
                .Select(line => new LineWordProgress { MainWord = line.Answer, GuessedLetterFormation = line.Formation })],
        };
        Prefs.LevelProgressToJson = GameplayDataValidator.ValidateAndRepairLevelProgress(progress, _gameLevel, out _).ToJson();
    }
}
