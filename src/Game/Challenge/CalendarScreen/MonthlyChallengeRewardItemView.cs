using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>A milestone on the track: a gift box with its coins, or with a check once they are claimed.</summary>
public sealed class MonthlyChallengeRewardItemView : Component
{
    public const float BoxSize = 108;

    private const float AmountPadding = 14;

    private SceneObject _body = null!;
    private LargePicture _box = null!;
    private SceneObject _amountPill = null!;
    private Text _amount = null!;
    private SceneObject _claimedMark = null!;
    private int _rank;

    /// <summary>The object becomes as wide as the box or its amount.</summary>
    /// <param name="rank">The box's colour, the same as in the popup that opens it.</param>
    public void Setup(MonthlyChallengeRewardPresentation reward, int rank)
    {
        _rank = rank;
        _amount.Localize("CHALLENGE/COINS", reward.RewardAmount);
        _amountPill.Width = _amount.PreferredWidth + 2 * AmountPadding;
        Object.Width = MathF.Max(BoxSize, _amountPill.Width);
        ShowClaimed(reward.IsClaimed);
    }

    public void PlayClaimed()
    {
        ShowClaimed(true);
        DailyChallengeMotion.Stamp(_claimedMark);
    }

    /// <summary>Makes the box hop, for the moment when the star count reaches its milestone.</summary>
    public void Pop()
    {
        DailyChallengeMotion.Rest(_body).Position = Vector2.Zero;
        Tween.Sequence()
            .Append(_body.ScaleTo(new Vector2(1.08f, 0.9f), 0.08f))
            .Append(_body.MoveYTo(-42, 0.2f, Ease.OutCubic)).Join(_body.ScaleTo(new Vector2(0.95f, 1.06f), 0.12f))
            .Append(_body.ScaleTo(1, 0.06f, Ease.InOutSine))
            .Append(_body.MoveYTo(0, 0.16f, Ease.InQuad))
            .AppendCallback(() =>
            {
                HapticController.LevelComplete();
                Sound.Instance.Play(Sound.Others.Coin);
            })
            .Append(_body.ScaleTo(new Vector2(1.12f, 0.86f), 0.06f))
            .Append(_body.ScaleTo(1, 0.3f, Ease.OutBack)).WithTarget(_body);
    }

    protected override void Build()
    {
        _body = Object.AddChild("Body").Pivoted(Anchor.Bottom).Stretch();
        _box = _body.AddLargePicture(RewardBoxAnimation.PictureOf(1, isOpen: false), BoxSize).Docked(Anchor.Top);
        _amountPill = _body.AddPainted("Amount", Face.Flat(Tokens.Color.PaperInset, Outline.Pill)).Sized(44).Docked(Anchor.Bottom).Object;
        _amount = _amountPill.AddLabel("Label", null, Tokens.Type.Number with { Size = Tokens.Type.Label.Size }).Stretch();
        _claimedMark = _body.AddCheckMark("Claimed", 48).At(Anchor.Bottom, 0, -22);
    }

    private void ShowClaimed(bool isClaimed)
    {
        _box.Picture = RewardBoxAnimation.PictureOf(_rank, isOpen: isClaimed);
        _amountPill.SetActive(!isClaimed);
        _claimedMark.SetActive(isClaimed);
    }
}
