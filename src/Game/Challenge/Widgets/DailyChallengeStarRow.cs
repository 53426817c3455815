/*
 * Shows how many of three stars are earned, either at once with Show or as a timed series of
 * landings with Play. Play first shows the starting count, then gives each new star a lift, a fall
 * and a landing on one sequence, and may end with a wave through the whole row. The sequence has
 * this component as its target, so a later Show or Play stops one that is still running.
 */
namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>
/// A day's three stars. The middle one stands higher by <paramref name="arc"/>, and is larger by <paramref name="crown"/>.
/// </summary>
public sealed class DailyChallengeStarRow(float size, float pitch, float arc = 0, float crown = 0) : Component
{
    private const float Interval = 0.3f;
    private const float LandSeconds = 0.25f;
    private const float Spin = 20;

    private readonly List<ChallengeStar> _stars = [];

    public float DropScale { get; init; } = 1.6f;

    /// <summary>How far each landing knocks the whole row down.</summary>
    public float Impact { get; init; }

    public bool CelebrateFull { get; init; }

    /// <summary>
    /// Lift switches a star on as its fall begins, so during Play the count runs ahead of the
    /// landings.
    /// </summary>
    public int Count => _stars.Count(star => star.IsOn);

    public void Show(int count)
    {
        // Also drops callbacks that have not run yet, so an interrupted Play no longer reports its
        // remaining stars.
        Tween.KillAll(this);
        foreach ((int index, ChallengeStar star) in _stars.Index())
            star.Show(index < count);
    }

    /// <summary>Lands the stars from one count up to another, one after the other.</summary>
    /// <param name="onStarLanded">Is given the star's index.</param>
    public Tween Play(int from, int to, Action<int> onStarLanded)
    {
        Show(from);
        Sequence landings = Tween.Sequence();
        // Take comes before Skip, so from 1 to 3 gives the indexes 1 and 2, starting at 0 s and
        // 0.3 s. When to is not above from, no star lands.
        foreach ((int index, ChallengeStar star) in _stars.Index().Take(to).Skip(from))
        {
            float start = Interval * (index - from);
            // Lift sets the pose from which Landing starts. The whole landing lasts 0.55 s, longer
            // than the interval, so a star is still settling when the next one begins to fall.
            landings.InsertCallback(start, () => Lift(star)).Insert(start, Landing(star.Body))
                .InsertCallback(start + LandSeconds, () =>
                {
                    Land(star);
                    onStarLanded(index);
                });
        }

        // Only a row that gains a star and becomes full is celebrated, not one that was full
        // already.
        if (CelebrateFull && from < to && to >= _stars.Count)
            landings.Append(Celebration());
        return landings.WithTarget(this).BoundTo(WhileEnabled);
    }

    protected override void Build()
    {
        // This order fixes the indexes: 0 is left, 1 is the middle and 2 is right.
        foreach (int side in (int[])[-1, 0, 1])
        {
            SceneObject place = Object.AddChild("Star").Sized(side == 0 ? size + crown : size);
            _stars.Add(place.At(Anchor.Centre, side * pitch, side == 0 ? -arc : 0).Add<ChallengeStar>());
        }
    }

    private static Sequence Landing(SceneObject star) => Tween.Sequence()
        .Append(star.ScaleTo(1, LandSeconds, Ease.InQuad)).Join(star.RotateTo(0, LandSeconds, Ease.OutCubic))
        .Join(star.FadeTo(1, LandSeconds / 2))
        .Append(star.ScaleTo(new Vector2(1.18f, 0.85f), 0.06f))
        .Append(star.ScaleTo(1, 0.24f, Ease.OutBackBy(3)));

    private void Lift(ChallengeStar star)
    {
        // Has to come first, because Show resets scale, rotation and opacity and would undo the
        // pose set below.
        star.Show(isOn: true);
        (star.Body.Scale, star.Body.Rotation, star.Body.Alpha) = (new Vector2(DropScale), Spin, 0);
    }

    private void Land(ChallengeStar star)
    {
        star.Ring(endScale: 2.2f);
        if (Impact > 0)
        {
            // Completing the last knock puts the row back in its place; stopping it midway would
            // let the offsets add up over several landings.
            Object.KillTweens(complete: true);
            Object.PunchPosition(new Vector2(0, Impact), 0.25f, vibrato: 6, elasticity: 0.6f);
        }

        Sound.Instance.Play(Sound.Others.Extra);
    }

    private Sequence Celebration()
    {
        Sequence wave = Tween.Sequence();
        // Each star starts 0.08 s after the one before and swells for 0.35 s, so the punches
        // overlap like a wave.
        foreach ((int index, ChallengeStar star) in _stars.Index())
            wave.Insert(index * 0.08f, star.Body.PunchScale(0.18f, 0.35f, vibrato: 4, elasticity: 0.5f));
        return wave;
    }
}
