/*
 * Runs the grid of a timed challenge, in which rows are created during play instead of when the
 * level loads. Load keeps the level's answers; a correct swipe or a hint then finds the answer's
 * row through RowOf, or creates it. Both paths end in CheckGameComplete, which reports progress
 * and, once the level is complete, tells the session's controller. Load must come first, since the
 * other steps pick their words from the stored answers.
 */
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Grid;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// The challenge's grid. It starts empty: a row comes when its word is found, or when a hint begins it. Nothing is saved.
/// </summary>
/// <param name="showProgress">Hears the share of the answers' letters that stand in complete rows.</param>
public sealed class DailyWordRegion(GridVoices voices, Action<float> showProgress) : BaseWordRegion(voices)
{
    private string[] _allWords = [];

    public override void Load(GameLevel gameLevel)
    {
        CleanupLineWords();
        SetWords(gameLevel);
        _allWords = gameLevel.AnswerWords;
        IsLoaded = true;
        ScoreHandler.SetLastPlayedDailyChallengeMaxScore(
            _allWords.Sum(word => word.Length), gameLevel.ExtraWords.Sum(word => word.Length), TimeAllowance.UsualSeconds);
    }

    public override void CheckGameComplete()
    {
        // Without the cast this would be an integer division and give 0 until the end. With
        // answers of 3, 4 and 5 letters and only the 4-letter row shown, it reports 4 / 12, about
        // 0.33. It runs before the completion test, so the last word is reported too.
        showProgress((float)Lines.Where(row => row.IsShown).Sum(row => row.Answer.Length) / _allWords.Sum(word => word.Length));
        if (!IsLevelComplete())
            return;
        Session.Controller?.OnComplete();
        Voices.Compliment.ShowRandom();
    }

    protected override void CorrectAnswerProcess(string checkWord, int swipedLetters)
    {
        LineWord? row = RowOf(checkWord);
        // A word whose row is already complete is only pointed out: it scores nothing and does not
        // reach the completion check again.
        if (row is { IsShown: true })
        {
            PointOutFoundRow(row);
            Session.HintButton?.ManageHintForUser();
            return;
        }

        if (row is null)
        {
            // First throws when nothing matches, so checkWord must be the folded form of one of
            // the answers.
            row = CreateNewLineWord(_allWords.First(word => LevelInPlay.Fold(word) == checkWord));
            CheerForAnswer();
        }
        else
        {
            // A hint has begun this row but not completed it, so the answer is counted here
            // without creating a second row.
            Telemetry.CountAnswer();
            PrepareAnswerForDataLake(row.Answer);
        }

        row.ShowAnswer(SwipedPositions());
        Voices.TextPreview.SetAnswerColor();
        ScoreHandler.SetScoreForCorrectWord(swipedLetters);
        if (CheckingCombo())
            row.OnCompleteShow += row.ShowComboParticle;
        CheckGameComplete();
    }

    protected override void ExtraWordProcess(string extraWord, int swipedLetters)
    {
        // ProcessWord runs first and decides: CheckingCombo is called for its effect, and only for
        // a word that was accepted while extra words count towards combos.
        if (Session.ExtraWord?.ProcessWord(extraWord, swipedLetters) == true
            && RemoteConfigController.Instance.MainGameConfig.ScoreConfig is { ExtraWordCombo: true })
            CheckingCombo();
    }

    protected override void ShowALetterToPlayer(int hintPrice, string hintSource)
    {
        if (!IsLoaded)
            return;

        // Continues a row that is still unfinished before it begins another, so hints do not
        // scatter letters over several rows. A new row takes the first answer in level order that
        // has none.
        LineWord row = Lines.FirstOrDefault(line => !line.IsShown)
            ?? CreateNewLineWord(_allWords.First(word => RowOf(LevelInPlay.Fold(word)) is null));
        PayForHint(hintPrice, "MonthlyChallengeHint");
        RecordHintUsed(hintSource, hintPrice);
        ScoreHandler.ReduceScoreForHint();
        // The answer is recorded and completion checked only when ShowHint returns true; otherwise
        // the hint ends here.
        if (!row.ShowHint())
            return;
        PrepareAnswerForDataLake(row.Answer);
        CheckGameComplete();
    }

    private LineWord? RowOf(string foldedAnswer) => Lines.FirstOrDefault(line => line.NormalizedAnswer == foldedAnswer);
}
