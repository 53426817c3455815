/*
 * Shows a star count on a bar with coin milestones along it. Show matches the rewards to slots
 * that Build made once, places them and draws the count; CountUpAsync later moves the bar from the
 * count on display to a new one and makes the boxes it passes hop. Both draw through
 * SetProgressVisual, which records the count in _displayedCount, so the next animation starts
 * where the last drawing ended. Show has to come before CountUpAsync and PlayClaimed, because
 * until then there are no stops to hop or to mark.
 */
using Quorvanta.Game.Challenge.Rules;
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>
/// The month's stars on a bar that leads past its milestones. The milestones stand where their gift boxes have room, so the bar is not to
/// scale: it runs evenly from one milestone to the next.
/// </summary>
public sealed class MilestoneTrack : Component
{
    private const int Slots = 5;
    private const float FinalRewardPosition = 0.93f;

    /// <summary>An animated count that falls short of a whole number by no more than this has reached it.</summary>
    private const float Allowance = 0.001f;

    /// <summary>
    /// Built once and reused for every month. _stops is the leading part of this list that is in
    /// use, in the order of the rewards.
    /// </summary>
    private readonly List<Stop> _slots = [];
    private List<Stop> _stops = [];
    private ProgressBar _bar = null!;
    private Shine _shine = null!;
    private SceneObject _rail = null!;
    private SceneObject _handle = null!;
    private Text _count = null!;
    private int _maxStars;
    /// <summary>
    /// May be fractional, and briefly above the target, while the bar counts up.
    /// </summary>
    private float _displayedCount;
    /// <summary>
    /// Starts at -1, which no count equals, so that the first count is written even when it is 0.
    /// </summary>
    private int _writtenCount = -1;

    /// <summary>The first three boxes each have a colour of their own.</summary>
    public static int RankOf(MonthlyChallengePanelModel month, string milestoneId) =>
        Math.Max(1, month.Rewards.ToList().FindIndex(reward => reward.MilestoneId == milestoneId) + 1);

    /// <param name="count">Ignored while the bar is counting up.</param>
    public void Show(MonthlyChallengePanelModel month, int count)
    {
        // With seven coin rewards, those at indexes 4 and 5 are dropped, and 0 to 3 and 6 stay.
        List<MonthlyChallengeRewardPresentation> rewards =
            [.. month.Rewards.Where(reward => MonthlyChallengeRewardService.IsCoins(reward.Milestone))];

        // When there are more prizes than slots, the last prize is still shown and those just before it are left out.
        if (rewards.Count > Slots)
            rewards.RemoveRange(Slots - 1, rewards.Count - Slots);
        _stops = _slots[..rewards.Count];
        _slots.ForEach(slot => slot.SetActive(_stops.Contains(slot)));
        foreach ((Stop stop, MonthlyChallengeRewardPresentation reward) in _stops.Zip(rewards))
        {
            stop.Reward = reward;
            // The rank is looked up among all the month's rewards, so leaving some out here does
            // not shift the colours of the rest.
            stop.Marker.Setup(reward, RankOf(month, reward.MilestoneId));
            stop.Label.Localize("CHALLENGE/STARS", reward.RequiredStars);
        }

        _maxStars = month.MaxStars;
        // Setup must have run, since it sets the box widths used here. The positions must be known
        // before the progress is drawn, since the bar is filled by them.
        AlignRewardIcons();
        SetProgressVisual(Tween.IsRunning(this) ? _displayedCount : count);
    }

    /// <summary>Every box that the count passes hops.</summary>
    public async Task CountUpAsync(int target)
    {
        // Boxes already reached do not hop again. The loop below looks at the front of this list
        // alone, so it relies on the rewards coming in rising order of stars.
        List<Stop> ahead = _stops.FindAll(stop => stop.Stars > _displayedCount && stop.Stars <= target);
        // The easing runs past the target and comes back. A milestone just above the target does
        // not hop then, because it is not in the list.
        await Tween.Float(_displayedCount, target, 0.75f, Count, Ease.OutBackBy(1.4f)).Delayed(0.1f).WithTarget(this).BoundTo(WhileEnabled);
        _ = DailyChallengeMotion.Punch(_handle, 0.45f, 0.4f, vibrato: 7);
        _ = _shine.Play();
        HapticController.CellLand();

        void Count(float count)
        {
            SetProgressVisual(count);
            // One frame can pass several milestones, hence a loop.
            for (; ahead.Count > 0 && count + Allowance >= ahead[0].Stars; ahead.RemoveAt(0))
                ahead[0].Marker.Pop();
        }
    }

    public void PlayClaimed(string milestoneId) => _stops.Find(stop => stop.Reward.MilestoneId == milestoneId)?.Marker.PlayClaimed();

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Face.Card(Tokens.Radius.Card);
        _bar = Object.AddProgressBar("Bar", Object.Width - 100).Sized(Object.Width - 100, 32).At(Anchor.Top, 0, 206);
        _shine = _bar.AddShine();
        _rail = _bar.Object.AddChild("Rail").Stretch(start: _bar.Object.Height / 2, end: _bar.Object.Height / 2);
        for (int i = 0; i < Slots; i++)
        {
            _slots.Add(new Stop(
                _rail.AddChild("Milestone").Sized(MonthlyChallengeRewardItemView.BoxSize, 146).Add<MonthlyChallengeRewardItemView>(),
                _rail.AddPainted("Notch", new Knob()).Sized(20).Object,
                _rail.AddLabel("Needs", null, Tokens.Type.Number with { Size = Tokens.Type.Label.Size }, Tokens.Color.InkSoft)
                    .Sized(140, 44)));
        }

        _bar.Tip.BringToFront();
        var knob = new Face(Tokens.Button.Primary, Outline.Scalloped) { Lip = 4, LineInset = 0, Shadow = null };
        _handle = _bar.Tip.AddPainted("Handle", knob).Sized(72).At(Anchor.Centre, 0, -2).Object;
        _count = _handle.AddLabel("Count", null, Tokens.Type.Number with { Size = Tokens.Type.Body.Size }).Stretch();
    }

    private void AlignRewardIcons()
    {
        if (_stops is not [var first, ..])
            return;

        Stop last = _stops[^1];
        float width = _rail.Width;
        // The distance from the bar's start to the card's edge, less the last box's half width and
        // a small margin, as a share of the bar. With a card of 992, a rail of 860 and a box of
        // 140 it is (926 - 75.6) / 860, about 0.99.
        float fit = Math.Clamp(((Object.Width + width) / 2 - last.HalfWidth * 1.08f) / width, 0.4f, 1);
        int early = _stops.Count - 1;
        if (early > 0)
        {
            // The furthest place for the last box but one at which it does not touch the last.
            float limit = fit - (last.HalfWidth + _stops[^2].HalfWidth) * 1.05f / width;
            // Even spacing is the aim: with five stops, 0.93 * 4 / 5 = 0.744. A wide last box
            // pushes this back, but not below 0.372.
            float previous = MathF.Max(MathF.Min(FinalRewardPosition * early / _stops.Count, limit), 0.4f * FinalRewardPosition);
            // Usually one even step, here 0.744 / 4 = 0.186, but far enough in for the first box
            // to clear the bar's start.
            float start = MathF.Max(1.1f * first.HalfWidth / width, previous / early);
            // A single early stop is handled apart, since i / (early - 1f) would be 0 / 0.
            for (int i = 0; i < early; i++)
                _stops[i].Place(early == 1 ? previous : float.Lerp(start, previous, i / (early - 1f)), fit);
        }

        last.Place(FinalRewardPosition, fit);
    }

    private void SetProgressVisual(float count)
    {
        _displayedCount = count;
        _bar.Value = WeightedProgress(count);
        int whole = Math.Clamp((int)(count + Allowance), 0, 999);
        // The text is built anew when the whole number changes, not on every frame of the
        // animation.
        if (whole != _writtenCount)
            _count.Value = $"{_writtenCount = whole}";
    }

    private float WeightedProgress(float count)
    {
        // Without milestones the bar is to scale. The lower bound of 1 avoids a division by zero.
        if (_stops.Count == 0)
            return count / Math.Max(1, _maxStars);
        // The last milestone stands at 0.93, yet reaching it fills the bar to its end.
        if (count >= _stops[^1].Stars)
            return 1;

        (int Stars, float Position) before = (0, 0);
        foreach (Stop stop in _stops)
        {
            // With stops of 10 stars at 0.186 and 30 stars at 0.372, a count of 20 is half way
            // between them and gives 0.279.
            float share = (count - before.Stars) / Math.Max(1, stop.Stars - before.Stars);
            if (count <= stop.Stars)
                return float.Lerp(before.Position, stop.Position, Math.Clamp(share, 0, 1));
            before = (stop.Stars, stop.Position);
        }

        return 1;
    }

    /// <summary>
    /// One slot: a box, its notch and its label, which are shown, hidden and placed together. Stars
    /// reads Reward, so Reward must be set first.
    /// </summary>
    private sealed class Stop(MonthlyChallengeRewardItemView marker, SceneObject notch, Text label)
    {
        public MonthlyChallengeRewardItemView Marker => marker;
        public Text Label => label;
        public MonthlyChallengeRewardPresentation Reward { get; set; } = null!;
        public int Stars => Reward.RequiredStars;
        public float HalfWidth => marker.Object.Width / 2;

        /// <summary>As a share of the bar.</summary>
        public float Position { get; private set; }

        public void SetActive(bool active) => Array.ForEach([marker.Object, notch, label.Object], part => part.SetActive(active));

        /// <param name="fit">The furthest share of the bar at which the gift box still lies within the card.</param>
        public void Place(float position, float fit)
        {
            Position = position;
            // Near the card's edge the box alone is held back; the notch and the label stay at the
            // true position.
            marker.Object.AtShare(MathF.Min(position, fit), -116);
            notch.AtShare(position, -1);
            label.Object.AtShare(position, 62);
        }
    }
}
