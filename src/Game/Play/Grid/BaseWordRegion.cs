using System.Diagnostics.CodeAnalysis;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Game.Shop;

namespace Quorvanta.Game.Play.Grid;

/// <summary>A grid that judges swiped words and sells hints. What a found word then does is up to the kind of level.</summary>
public abstract class BaseWordRegion(GridVoices voices) : GeneralWordRegion(voices)
{
    private const int GuessWordsToCombo = 3;

    private IUiManager _uiManager = null!;
    private IFlowDirector _flowDirector = null!;
    private IInternetConnectivityService _connectivity = null!;
    private IPlayerMonetizationService _monetization = null!;
    private HashSet<string> _answers = [];
    private Dictionary<string, string> _extraWords = [];
    private int _guessedWordInRow;

    /// <summary>From the layout of a level to its completion. Swipes count only meanwhile.</summary>
    public bool IsLoaded { get; set; }

    public WordTelemetry Telemetry { get; private set; } = null!;

    public void Construct(
        IUiManager uiManager, IFlowDirector flowDirector, IInternetConnectivityService connectivity,
        IPlayerMonetizationService monetization) =>
        (_uiManager, _flowDirector, _connectivity, _monetization) = (uiManager, flowDirector, connectivity, monetization);

    /// <summary>A grid that grows has no row yet for some of its answers.</summary>
    public bool IsLevelComplete() => Lines.Count >= _answers.Count && Lines.All(line => line.IsShown);

    /// <summary>A folded extra word as the level spells it.</summary>
    public string SpellingOf(string extraWord) => _extraWords.GetValueOrDefault(extraWord, extraWord);

    public override void CheckAnswer(string checkWord)
    {
        string folded = LevelInPlay.Fold(checkWord);
        if (checkWord.Length == 1)
        {
            Voices.TextPreview.SetValidColor();
            CountMiss();
        }
        else if (_answers.Contains(folded))
        {
            CorrectAnswerProcess(folded, checkWord.Length);
        }
        else if (_extraWords.ContainsKey(folded))
        {
            ExtraWordProcess(folded, checkWord.Length);
        }
        else if (checkWord.Length > 0)
        {
            Telemetry.AddMiss(checkWord);
            WrongWordProcess(checkWord);
        }

        Voices.TextPreview.FadeOut();
    }

    public void HintClick()
    {
        bool isFree = Prefs.FreeRewardHint > 0;
        int price = isFree ? 0 : RemoteConfigController.Instance.InGameCurrencies.HintPrice;
        if (CurrencyController.GetBalance() >= price)
        {
            ShowALetterToPlayer(price, isFree ? "free" : "coin");
            Session.HintButton?.UpdateFreeRewardHint();
        }
        else if (_connectivity.IsOffline)
        {
            _uiManager.Complain(LocalizeStringKey.Alert.UnavailableNetworkAlert);
        }
        else if (CheckToShowSegmentBundle(out ShopSegmentItemModel? bundle))
        {
            RunWhileEnabled(disabled => ShowSegmentBundle(bundle, disabled));
        }
        else if (!ShopTutorial())
        {
            _uiManager.ShowPanel(ViewNames.Shop, ShowOrder.STACK).Forget();
        }
    }

    public void PrepareAnswerForDataLake(string answer) => Telemetry.Add(
        answer,
        hintTimes: Lines.FirstOrDefault(line => line.NormalizedAnswer == LevelInPlay.Fold(answer))?.HintTimes ?? 0,
        isExtra: _extraWords.ContainsKey(answer),
        answersInLevel: _answers.Count);

    public abstract void CheckGameComplete();

    /// <param name="checkWord">Folded.</param>
    /// <param name="swipedLetters">What counts for the score.</param>
    protected abstract void CorrectAnswerProcess(string checkWord, int swipedLetters);

    protected abstract void ExtraWordProcess(string extraWord, int swipedLetters);

    /// <summary>Reveals a letter, if one is hidden, and then takes the price: a free hint where that is 0.</summary>
    protected abstract void ShowALetterToPlayer(int hintPrice, string hintSource);

    protected static void RecordHintUsed(string hintSource, long coinCost)
    {
        Prefs.HintsUsed++;
        ProductAnalytics.TrackHintUsed(LevelInPlay.AnalyticsType, LevelInPlay.AnalyticsId, "reveal_letter", hintSource, coinCost);
    }

    protected static void PayForHint(int hintPrice, string source)
    {
        if (hintPrice > 0)
            CurrencyController.TrySpendCoin(hintPrice, "Boost", source);
        else if (Prefs.FreeRewardHint > 0)
            Prefs.FreeRewardHint--;
    }

    protected override void Build()
    {
        base.Build();
        Telemetry = Object.Add<WordTelemetry>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        IsLoaded = false;
        _guessedWordInRow = 0;
        ScoreHandler.ResetLevelScore();
        ScoreHandler.RenewLevelScoreDetails();
    }

    protected void SetWords(GameLevel gameLevel)
    {
        _answers = [.. gameLevel.AnswerWords.Select(LevelInPlay.Fold)];
        _extraWords = gameLevel.ExtraWords.DistinctBy(LevelInPlay.Fold).ToDictionary(LevelInPlay.Fold, LevelInPlay.ToUpper);
        WordLenghtLimit = gameLevel.MinLength;
    }

    /// <summary>Counts a hit, and answers whether it made a combo.</summary>
    protected bool CheckingCombo()
    {
        if (++_guessedWordInRow < GuessWordsToCombo)
            return false;
        _guessedWordInRow = 0;
        ScoreHandler.SetScoreForComboBonus();
        Sound.Instance.Play(Sound.Others.Combo);
        return true;
    }

    protected Vector2[] SwipedPositions() => Session is { Pan: { } pan, LineDrawer.CurrentIndexes: { Count: > 0 } slots }
        ? [.. slots.Select(pan.LetterPosition)]
        : [Voices.TextPreview.Object.WorldCentre];

    protected void CheerForAnswer()
    {
        Sound.Instance.Play(Sound.Others.Correct);
        HapticController.WordCorrect();
        Session.HintButton?.ResetHintTimer();
        Session.HintButton?.ResetHintStrike();
    }

    protected void PointOutFoundRow(LineWord row)
    {
        Voices.TextPreview.SetExistColor();
        row.FlashAndShake();
    }

    protected void CountMiss()
    {
        _guessedWordInRow = 0;
        Session.HintButton?.ManageHintForUser();
    }

    /// <summary>
    /// Starts the time limit of the segment's bundle if one is due, and is true only then: a bundle that is on offer already is not worth
    /// interrupting a level for.
    /// </summary>
    private bool CheckToShowSegmentBundle([NotNullWhen(true)] out ShopSegmentItemModel? bundle)
    {
        RemoteConfigController config = RemoteConfigController.Instance;
        bundle = config.SegmentBundles.Items?.Find(item => item.IsPlayerSegment(_monetization.PlayerSegment()));
        return config.OccasionalBundles.WelcomePack?.IsValid(activeWhenCheck: false) != true
            && bundle is not null && bundle.CheckAndActiveBundle(out bool firstActive) && firstActive;
    }

    private async Task ShowSegmentBundle(ShopSegmentItemModel bundle, CancellationToken disabled)
    {
        if (await _uiManager.GetView(ViewNames.GameplayBundleOffer).WaitAsync(disabled) is not { } view)
            return;
        view.Object.Get<GameplayBundleOffer>().Initialize(bundle);
        await _uiManager.ShowPanel(view.ViewName, ShowOrder.OVERRIDE_CURRENT);
    }

    private bool ShopTutorial() => !Prefs.GetSeenTutorial(nameof(Phase.Shop)) && _flowDirector.ReportFlow("shop_tutorial");

    private void WrongWordProcess(string wrongWord)
    {
        if (wrongWord.Length < WordLenghtLimit)
        {
            _guessedWordInRow = 0;
            ShowWordLenLimitMessage();
            Voices.TextPreview.SetValidColor();
            return;
        }

        Voices.TextPreview.SetWrongColor();

        // No sound or haptic for the miss that makes the hint button nudge, which has its own sound, nor on the
        // first levels, which have no hint button.
        if (Session.HintButton is { IsTimeToShowHint: false })
        {
            Sound.Instance.Play(Sound.Others.Wrong);
            HapticController.WordWrong();
        }

        CountMiss();
    }
}
