using Quorvanta.Game.Play.Hints;

namespace Quorvanta.Game.Play.Grid;

/// <summary>
/// One letter of an answer: bare clay, clay with a hinted letter, or glazed. <see cref="IsShown"/> never waits for the motion.
/// </summary>
public sealed class Cell(string letter) : Component
{
    private const float FlightSeconds = 0.35f;

    private Painted _clay = null!;
    private SceneObject _tile = null!;
    private SceneObject _glaze = null!;
    private Fill _flash = null!;
    private Text _text = null!;
    private RewardAdHintBtn? _rewardAdHintBtn;

    public string Letter => letter;
    public bool IsShown { get; private set; }

    public void SetSize(float edge)
    {
        Object.Sized(edge);
        _flash.CornerRadius = edge * Tokens.Cell.Radius;
        _text.Size = edge * Tokens.Cell.Letter;
        _text.Object.Sized(edge * Tokens.Cell.LetterMaxWidth, 0).At(Anchor.Centre, 0, -edge * Tokens.Cell.Lip / 2);
    }

    public void PlayIntroPop(float delay, float duration)
    {
        Object.Scale = Vector2.Zero;
        Object.ScaleTo(1, duration, Ease.OutBackBy(2)).Delayed(delay);
    }

    /// <summary>Shows the letter on the clay, in place of its star, without any motion.</summary>
    public void ShowText()
    {
        Reveal();
        _clay.Painting = new CellTile(Tokens.Cell.Empty, CellTile.Mark.None);
    }

    /// <summary>The look of a letter whose word is complete.</summary>
    public void WordFounded()
    {
        _glaze.Alpha = 1;
        _text.Color = ThemeHandler.Season.Accent.Text;
    }

    public void ShowHint()
    {
        ShowText();
        Land(null);
    }

    /// <summary>For a row that hints have completed: nothing flies, the glaze just runs over it.</summary>
    public void GlazeInPlace(float delay) =>
        _glaze.FadeTo(1, Tokens.Motion.Glaze.Seconds, Tokens.Motion.Glaze.Ease).Delayed(delay)
            .OnStart(() => _text.Color = ThemeHandler.Season.Accent.Text);

    /// <summary>The glazed tile waits at a point of the world, then flies here and lands.</summary>
    public void Animate(Vector2 from, float delay, Action? onCompleteShow)
    {
        Reveal();
        WordFounded();

        // The cell's pop-in is finished first: at scale 0, the flight's start could not be converted to the cell's coordinates.
        Object.KillTweens(complete: true);
        _tile.Sorting = new Sorting(SortingLayers.Content);
        Fly(0);
        Tween.Float(0, 1, FlightSeconds, Fly, Ease.InQuad).Delayed(delay).WithTarget(this).OnComplete(() =>
        {
            _tile.Sorting = null;
            Land(onCompleteShow);
        });

        void Fly(float progress)
        {
            Vector2 start = Object.ToLocal(from);
            float bow = MathF.Sin(progress * MathF.PI) * Tokens.Motion.LetterFlyArc * (start.X < 0 ? -1 : 1);
            _tile.LocalPosition = progress < 1 ? start * (1 - progress) + new Vector2(bow, 0) : Vector2.Zero;
        }
    }

    public void Flash() => FlashTo(0.4f, 0.1f, 0.2f);

    public void EnableRewardAdHintButton(Action onActionComplete)
    {
        if (IsShown)
            return;
        _rewardAdHintBtn ??= Object.AddChild("RewardAdHint").Stretch().Add<RewardAdHintBtn>();
        _rewardAdHintBtn.EnableButton(onActionComplete);
    }

    protected override void Build()
    {
        SeasonTokens season = ThemeHandler.Season;
        _clay = Object.Add(new Painted { Painting = new CellTile(Tokens.Cell.Empty, CellTile.Mark.Star) });
        _tile = Object.AddChild("Tile").Stretch();
        _glaze = _tile.AddPainted("Glaze", new CellTile(season.Accent, CellTile.Mark.InnerLine)).Object.Stretch();
        _flash = _tile.AddChild("Flash").Stretch().Add(new Fill { Color = Tokens.Color.White });
        _text = _tile.AddLetter(1, 1, season.AccentText);
        _glaze.Alpha = _flash.Object.Alpha = 0;
    }

    private void Reveal()
    {
        IsShown = true;
        _rewardAdHintBtn?.DisableButton();
        _text.Value = letter;
    }

    private void Land(Action? onCompleteShow)
    {
        _text.Object.KillTweens();
        Tween.Sequence().Append(_text.Object.ScaleTo(1.6f, 0.07f)).Append(_text.Object.ScaleTo(1, 0.15f, Ease.InOutQuad))
            .WithTarget(_text.Object).OnComplete(() => onCompleteShow?.Invoke());
        FlashTo(0.85f, 0.06f, 0.12f);
        HapticController.CellLand();
    }

    private void FlashTo(float brightness, float upSeconds, float downSeconds)
    {
        SceneObject flash = _flash.Object;
        flash.KillTweens();
        Tween.Sequence().Append(flash.FadeTo(brightness, upSeconds)).Append(flash.FadeTo(0, downSeconds)).WithTarget(flash);
    }
}
