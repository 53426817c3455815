/*
 * Handles a swiped extra word from the check for repeats to its landing in the star. ProcessWord
 * scores a new word, starts its flight and has the derived class store it; UpdateUi follows only
 * when the word lands. OnEnabled refills the list through LoadExtraWords, so words found earlier
 * count as repeats. The derived class decides where words are kept and how the star reacts.
 */
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play.Extras;

/// <summary>Collects the real words that are not answers. A new one scores and flies into the star.</summary>
public abstract class BaseExtraWord(FaceButton star) : GameplayView
{
    private const float FlightSeconds = 0.7f;
    private const float MessageHoldSeconds = 1.35f;
    private const float FlyingFontSize = 42;

    private readonly List<string> _extraWords = [];
    private SceneObject _flights = null!;

    /// <summary>The extra words found in the level in play, in the order found and in the form of <see cref="LevelInPlay.Fold"/>.</summary>
    public IReadOnlyList<string> ExtraWords => _extraWords;

    protected FaceButton Star => star;

    /// <summary>Answers whether the word was new.</summary>
    public bool ProcessWord(string word, int swipedLetters)
    {
        if (Session.BaseWordRegion is not { } grid)
            return false;
        // A repeat earns nothing: the player sees a notice and the hint button is told, while the
        // stored words and the score stay as they are.
        if (_extraWords.Contains(word))
        {
            Session.HintButton?.ManageHintForUser();
            grid.Voices.Notice.Show(
                LocalizationUtils.GetLocalizedString(LocalizeStringKey.Tutorial.ExtraWordToastDescription), MessageHoldSeconds);
            return false;
        }

        grid.Telemetry.CountExtraWord();
        grid.PrepareAnswerForDataLake(word);
        Session.HintButton?.ResetHintStrike();
        ScoreHandler.SetScoreForCorrectExtraWord(swipedLetters);
        Fly(grid.SpellingOf(word), grid.Voices.TextPreview.Object.WorldCentre);
        // The word must be in the list before StoreNewExtraWord runs, since MainExtraWord saves
        // the whole list from there.
        _extraWords.Add(word);
        StoreNewExtraWord();
        Sound.Instance.Play(Sound.Others.Extra);
        HapticController.CoinSparkle();
        return true;
    }

    public virtual void OnClaimed() => UpdateUi();

    protected abstract IEnumerable<string> LoadExtraWords();

    protected abstract void StoreNewExtraWord();

    /// <summary>A word has landed in the star.</summary>
    protected abstract void UpdateUi();

    protected override void Build()
    {
        _flights = Object.AddChild("FlyingWords");
        _flights.Sorting = new Sorting(SortingLayers.Content);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _extraWords.Clear();
        _extraWords.AddRange(LoadExtraWords());
    }

    protected override void OnDisabled()
    {
        // Words still in flight are removed, so none is left hanging when the screen returns.
        _flights.DestroyChildren();
        base.OnDisabled();
    }

    private void Fly(string word, Vector2 from)
    {
        const float StartScale = 1.5f;
        Painted pill = _flights.AddPainted("FlyingWord", TextPreview.Pill(Glaze.From(Tokens.Color.Extra)));
        // Drawn at the scale it starts with, so the enlarged pill stays sharp.
        pill.Resolution = StartScale;
        SceneObject flying = pill.Object;
        Text text = flying.AddWord(FlyingFontSize, Tokens.Color.White);
        text.Value = word;
        // Dividing by StartScale cancels the scale set below: a height of H / 1.5 shown at 1.5 is
        // H again, so the pill takes off at the height of the preview.
        flying.Sized(text.PreferredWidth + 2 * Tokens.Wheel.PreviewPadding / StartScale, Tokens.Wheel.PreviewHeight / StartScale);
        (flying.WorldPosition, flying.Scale) = (from, new Vector2(StartScale));

        // Slow at first, so that the word can be read.
        Tween.Sequence()
            .Append(flying.MoveWorldTo(star.Object.WorldCentre, FlightSeconds, Ease.InBack))
            .Join(flying.ScaleTo(0.3f, FlightSeconds, Ease.InCubic))
            .AppendCallback(UpdateUi)
            .Append(flying.FadeTo(0, 0.3f, Ease.OutExpo))
            .WithTarget(flying).OnComplete(flying.Destroy);
    }
}
