/*
 * Builds tweens that read and write one property of a scene object through a pair of delegates.
 * WithTarget ties each to the object, so that KillTweens finds it and the object's destruction
 * ends it. The plain ones go from the value found when they begin to the one asked for. Punches
 * and shakes first work out a list of fading offsets, which Wobble then plays around the resting
 * value. Those offsets are fixed when the method is called, so a looped shake repeats the same
 * swings.
 */
namespace Quorvanta.Engine.Tweening;

/// <summary>Tweens of a scene object, which is their target. They ease out unless told otherwise.</summary>
public static class ObjectTweens
{
    extension(SceneObject target)
    {
        // Reaches tweens by their target, but not those nested in a sequence, which end only with
        // it. With complete, an endless tween is still killed where it stands.
        public void KillTweens(bool complete = false) => Tween.KillAll(target, complete);

        public Tween FadeTo(float alpha, float seconds, Ease? ease = null) =>
            Tween.Float(() => target.Alpha, alpha, seconds, value => target.Alpha = value, ease).WithTarget(target);

        public Tween ScaleTo(float scale, float seconds, Ease? ease = null) => target.ScaleTo(new Vector2(scale), seconds, ease);

        public Tween ScaleTo(Vector2 scale, float seconds, Ease? ease = null) =>
            Tween.Vector(() => target.Scale, scale, seconds, value => target.Scale = value, ease).WithTarget(target);

        // Reads the whole scale again at each step and replaces only X, so another tween may
        // change Y at the same time.
        public Tween ScaleXTo(float scale, float seconds, Ease? ease = null) =>
            Tween.Float(() => target.Scale.X, scale, seconds, value => target.Scale = target.Scale with { X = value }, ease)
                .WithTarget(target);

        /// <summary>Moves the anchored position.</summary>
        public Tween MoveTo(Vector2 position, float seconds, Ease? ease = null) =>
            Tween.Vector(() => target.Position, position, seconds, value => target.Position = value, ease).WithTarget(target);

        public Tween MoveXTo(float x, float seconds, Ease? ease = null) =>
            Tween.Float(() => target.Position.X, x, seconds, value => target.Position = target.Position with { X = value }, ease)
                .WithTarget(target);

        public Tween MoveYTo(float y, float seconds, Ease? ease = null) =>
            Tween.Float(() => target.Position.Y, y, seconds, value => target.Position = target.Position with { Y = value }, ease)
                .WithTarget(target);

        public Tween MoveWorldTo(Vector2 world, float seconds, Ease? ease = null) =>
            Tween.Vector(() => target.WorldPosition, world, seconds, value => target.WorldPosition = value, ease).WithTarget(target);

        /// <summary>The long way round: 720 from 0 is two full turns.</summary>
        public Tween RotateTo(float degrees, float seconds, Ease? ease = null) =>
            Tween.Float(() => target.Rotation, degrees, seconds, value => target.Rotation = value, ease).WithTarget(target);

        // The end is worked out from the starting rotation and not from the one at the time of the
        // call: begun at 30, a turn by 90 ends at 120.
        public Tween RotateBy(float degrees, float seconds, Ease? ease = null) =>
            new ValueTween<float>(
                () => target.Rotation, from => from + degrees, value => target.Rotation = value, float.Lerp, seconds, ease)
                .WithTarget(target);

        /// <summary>Springs out by <paramref name="punch"/> and swings back to rest.</summary>
        /// <param name="vibrato">Swings per second.</param>
        /// <param name="elasticity">How far the back swings go past the rest, 0 to 1.</param>
        public Tween PunchScale(float punch, float seconds, int vibrato = 10, float elasticity = 1) =>
            Wobble(target, () => target.Scale, value => target.Scale = value, PunchStops(new Vector2(punch), seconds, vibrato, elasticity),
                seconds);

        public Tween PunchPosition(Vector2 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
            Wobble(target, () => target.Position, value => target.Position = value, PunchStops(punch, seconds, vibrato, elasticity),
                seconds);

        public Tween PunchRotation(float degrees, float seconds, int vibrato = 10, float elasticity = 1) =>
            WobbleRotation(target, PunchStops(new Vector2(degrees), seconds, vibrato, elasticity), seconds);

        /// <summary>Shakes less and less. A strength of 0 on one axis keeps the shake on the other.</summary>
        /// <param name="randomness">Degrees by which a swing may stray from straight back.</param>
        public Tween ShakePosition(Vector2 strength, float seconds, int vibrato = 10, float randomness = 90) =>
            Wobble(target, () => target.Position, value => target.Position = value, ShakeStops(strength, seconds, vibrato, randomness),
                seconds);

        public Tween ShakeRotation(float degrees, float seconds, int vibrato = 10, float randomness = 90) =>
            WobbleRotation(target, ShakeStops(new Vector2(degrees, 0), seconds, vibrato, randomness), seconds);
    }

    /// <summary>
    /// Carries the angle in X so that rotation can share the vector code. Y is ignored, whatever
    /// the stops hold there.
    /// </summary>
    private static Tween WobbleRotation(SceneObject target, Vector2[] stops, float seconds) =>
        Wobble(target, () => new Vector2(target.Rotation), value => target.Rotation = value.X, stops, seconds);

    /// <summary>Runs through offsets from the resting value. Killed half-way, it still goes back to rest.</summary>
    private static Tween Wobble(SceneObject target, Func<Vector2> get, Action<Vector2> set, Vector2[] stops, float seconds)
    {
        // Read at the first step and not when the tween is made, so that a delay or a place later
        // in a sequence starts from the value of that moment. Later steps add to this same value,
        // and offsets do not pile up.
        Vector2? rest = null;
        // Progress counts stops: its whole part picks the leg and its fraction the place on it. It
        // must run linearly, as each leg is eased by itself.
        return Tween.Float(0, stops.Length - 1, seconds, MoveToStop, Ease.Linear).WithTarget(target).OnKill(() =>
        {
            // Without a first step there is nothing to restore, and the property is left alone.
            if (rest is { } resting)
                set(resting);
        });

        void MoveToStop(float progress)
        {
            // At the very end progress equals the last index, which has no stop after it. The
            // limit keeps the last leg, with a fraction of 1: of 6 stops, progress 5 gives leg 4
            // at its end.
            int stop = Math.Min((int)progress, stops.Length - 2);
            set((rest ??= get()) + Vector2.Lerp(stops[stop], stops[stop + 1], Ease.InOutSine.At(progress - stop)));
        }
    }

    /// <summary>
    /// Even swings go out and odd ones back. A punch of 10 with elasticity 0.5 and 5 legs has the
    /// offsets 10, -3.75, 5, -1.25 and 0.
    /// </summary>
    private static Vector2[] PunchStops(Vector2 punch, float seconds, int vibrato, float elasticity) =>
        FadingStops(seconds, vibrato, swing => swing % 2 == 0 ? punch : -punch * Math.Clamp(elasticity, 0, 1));

    private static Vector2[] ShakeStops(Vector2 strength, float seconds, int vibrato, float randomness) =>
        FadingStops(seconds, vibrato, swing =>
        {
            // With one axis at 0, both parts take the cosine. A shake along Y alone would
            // otherwise get the sine, which is near 0 around 0 and 180 degrees, and would hardly
            // move.
            bool isOnOneAxis = strength.X == 0 || strength.Y == 0;
            // Each swing points opposite to the one before, give or take half the randomness: 90
            // allows 45 degrees to either side.
            float angle = float.DegreesToRadians(180 * swing + (App.Current.Chance.NextSingle() - 0.5f) * randomness);
            return strength * (isOnOneAxis ? new Vector2(MathF.Cos(angle)) : new Vector2(MathF.Cos(angle), MathF.Sin(angle)));
        });

    private static Vector2[] FadingStops(float seconds, int vibrato, Func<int, Vector2> offsetOfSwing)
    {
        // At least two, as the fading divides by legs - 1.
        int legs = Math.Max(2, (int)(vibrato * seconds));
        // Starts at rest and fades to a factor of 0, so the last stop is rest again. With 10
        // swings per second for 0.5 seconds there are 5 legs, with factors 1, 0.75, 0.5, 0.25 and
        // 0.
        return [Vector2.Zero, .. Enumerable.Range(0, legs).Select(swing => offsetOfSwing(swing) * (1 - swing / (legs - 1f)))];
    }
}
