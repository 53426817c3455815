/*
 * Shows one prize as a picture and a number. ResetScore brings it back to a plain 0, after which
 * the number either counts up with SetScoreWithPositiveFeedback or appears dimmed with ShowMissed.
 */
namespace Quorvanta.Game.Play.Ending;

/// <summary>A prize on paper: its picture, and a number that can count up.</summary>
public sealed class RewardItem(string picture) : Component
{
    private const float DimmedAlpha = 0.55f;

    private Image _icon = null!;
    private Text _value = null!;

    /// <summary>Where coins fly from.</summary>
    public Vector2 RewardPosition => _icon.Object.WorldCentre;

    public void ResetScore()
    {
        // A count still running would write over the 0, so it is stopped first. This finds it
        // because the count has this item as its target.
        Tween.KillAll(this);
        _value.Value = "0";
        SetDimmed(false);
    }

    public void SetScore(int score) => _value.Value = LocalizationUtils.FormatGain(score);

    /// <summary>
    /// Each step goes through SetScore, so the number is formatted as a gain all the way. The count
    /// is bound to the time this item is enabled.
    /// </summary>
    public Tween SetScoreWithPositiveFeedback(int score) =>
        Tween.Int(0, score, Tokens.Motion.CountUp.Seconds, SetScore, Tokens.Motion.CountUp.Ease).WithTarget(this).BoundTo(WhileEnabled)
            .OnComplete(() => _icon.Object.PunchScale(0.25f, 0.3f, vibrato: 1));

    /// <summary>A prize that was not earned.</summary>
    public void ShowMissed(int score)
    {
        _value.Value = LocalizationUtils.AddDividerToNumber(score);
        SetDimmed(true);
    }

    public void SetDimmed(bool dimmed)
    {
        _icon.IsGrey = dimmed;
        _value.Color = dimmed ? Tokens.Color.DisabledText : Tokens.Color.Ink;
        _icon.Object.Alpha = _value.Object.Alpha = dimmed ? DimmedAlpha : 1;
    }

    protected override void Build()
    {
        _icon = Object.AddPicture(picture, 88).At(Anchor.Start, 62);
        _value = Object.AddLabel("Value", null, Tokens.Type.Button).Stretch(start: 110, end: Tokens.Space.S);
    }
}
