/*
 * Draws a toggle as a clay track, a glazed track that fades in over it, and a knob that slides
 * between the ends. Enabling and each move of the toggle both lead to Follow, which repaints in
 * the season's accent and starts the slide. A flag, cleared on enabling and set in LateUpdate,
 * decides whether that slide plays or jumps to its end.
 */
namespace Quorvanta.Shell.Look;

/// <summary>The look of a toggle: on is the knob at the end side of a glazed track.</summary>
public sealed class Switch : Pressable<Toggle>
{
    private Painted _onTrack = null!;
    private Painted _knob = null!;
    private bool _hasBeenSeen;

    public Toggle Toggle => Control;

    protected override Outline Outline => Outline.Pill;

    protected override void Build()
    {
        base.Build();
        Glaze clay = Tokens.Button.Disabled;
        Body.Add<Painted>().Painting = new Groove(clay.Lip, clay.Bottom, clay.Text.WithOpacity(0.25f));
        _onTrack = Body.AddChild("On").Stretch().Add<Painted>();
        _knob = Body.AddChild("Knob").Sized(Tokens.Size.ToggleThumb).At(Anchor.Centre, 0, -2).Add<Painted>();
        Toggle.Moved += Follow;
    }

    protected override void OnEnabled()
    {
        _hasBeenSeen = false;
        Follow();
    }

    protected override void LateUpdate() => _hasBeenSeen = true;

    private void Follow()
    {
        Glaze accent = ThemeHandler.Season.Accent;
        _onTrack.Painting = Groove.Of(accent);
        _knob.Painting = new Knob(Toggle.IsOn ? accent.Top : Tokens.Button.Disabled.Lip);

        // Measured from the centre: a 100 by 60 track would give 20 to either side.
        float travel = (Tokens.Size.ToggleWidth - Tokens.Size.ToggleHeight) / 2;
        Timing timing = Tokens.Motion.Release;
        // Stops a slide still under way, found by the target set below.
        Tween.KillAll(this);
        Tween slide = Tween.Sequence()
            .Append(_knob.Object.MoveXTo(Toggle.IsOn ? travel : -travel, timing.Seconds, timing.Ease))
            .Join(_onTrack.Object.FadeTo(Toggle.IsOn ? 1 : 0, timing.Seconds / 2))
            .WithTarget(this).Unscaled();

        // A panel opens with its switches where they belong.
        if (!_hasBeenSeen)
            slide.Complete();
    }
}
