/*
 * Stacks a red disc, inset by 4, on a paper pill with the label on top; the width is refitted to
 * the text in LateUpdate.
 */
namespace Quorvanta.Shell.Look;

/// <summary>The small red disc on a button's shoulder, with a count or a "!".</summary>
public sealed class Badge : Component
{
    public Text Label { get; private set; } = null!;

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Face.Flat(Tokens.Color.Paper, Outline.Pill);
        Object.AddPainted("Disc", Face.Flat(Tokens.Color.Pomegranate, Outline.Pill)).Stretch(4, 4, 4, 4);
        Label = Object.AddLabel("Label", null, Tokens.Type.Number with { Size = Tokens.Type.Small.Size }, Tokens.Color.White).Stretch();
    }

    protected override void OnEnabled()
    {
        // Back to zero first, so that the pop plays again at each enabling.
        Object.Scale = Vector2.Zero;
        Object.ScaleTo(1, Tokens.Motion.CellPop.Seconds, Tokens.Motion.CellPop.Ease).BoundTo(WhileEnabled);
    }

    /// <summary>
    /// At least as wide as high: a short count keeps a circle, a longer one stretches it.
    /// </summary>
    protected override void LateUpdate() => Object.Width = MathF.Max(Object.Height, Label.PreferredWidth + Tokens.Space.M);
}
