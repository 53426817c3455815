/*
 * Moves its targets between their resting places and points OffsetX to one side. The first
 * PlayIntro records both places, and later intros, outros and disabling reuse them. Tweens carry
 * this component as their id, so that starting one direction cancels the other.
 */
namespace Quorvanta.Shell.Look;

/// <summary>Slides elements in from the nearer side, one after the other, and back out together.</summary>
public sealed class UiSideSlider(params IReadOnlyList<SceneObject> targets) : Component
{
    /// <summary>
    /// Null until the first PlayIntro, so an outro before it moves nothing.
    /// </summary>
    private Slide[]? _slides;

    public float OffsetX { get; init; } = 400;

    public float IntroDuration { get; init; } = 0.35f;

    public float IntroStagger { get; init; } = 0.05f;

    public float OutroDuration { get; init; } = 0.25f;

    private IEnumerable<Slide> ActiveSlides => (_slides ?? []).Where(slide => slide.Target.ActiveInHierarchy);

    public void PlayIntro()
    {
        if (!Enabled)
            return;

        _slides ??= CachePositions();
        Tween.KillAll(this);
        // Hidden targets are filtered out before counting and leave no gap: the third visible one
        // starts after 0.1 s by default.
        foreach ((int index, Slide slide) in ActiveSlides.Index())
        {
            slide.Target.Position = slide.Outside;
            slide.Target.MoveTo(slide.Origin, IntroDuration, Ease.OutCubic).Delayed(IntroStagger * index).WithId(this);
        }
    }

    public void PlayOutro()
    {
        if (!Enabled)
            return;

        Tween.KillAll(this);
        foreach (Slide slide in ActiveSlides)
            slide.Target.MoveTo(slide.Outside, OutroDuration, Ease.InCubic).WithId(this);
    }

    protected override void OnDisabled()
    {
        // Tweens are stopped first, or they would move the target off its origin again. Inactive
        // targets are restored too.
        foreach (Slide slide in _slides ?? [])
        {
            slide.Target.KillTweens();
            slide.Target.Position = slide.Origin;
        }
    }

    private Slide[] CachePositions() => [.. targets.Select(target =>
    {
        // Positions are mirrored in a right-to-left language, the world is not.
        bool isOnTheRight = target.WorldPosition.X >= Stage.DesignWidth / 2;
        // On the right, an unmirrored parent gives +400 and a mirrored one -400; on the left the
        // signs swap. No parent counts as unmirrored.
        float offset = isOnTheRight == target.Parent is { IsMirrored: true } ? -OffsetX : OffsetX;
        return new Slide(target, target.Position, target.Position + new Vector2(offset, 0));
    })];

    private readonly record struct Slide(SceneObject Target, Vector2 Origin, Vector2 Outside);
}
