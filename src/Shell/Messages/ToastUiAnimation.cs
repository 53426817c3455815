/*
 * Fades the toast while sliding it between its resting place and a point 110 units higher.
 */
namespace Quorvanta.Shell;

/// <summary>Comes down from the top edge, and goes back there.</summary>
internal sealed class ToastUiAnimation : UiAnimation
{
    private const float Travel = 110;

    protected override Tween CreateTransition(bool show)
    {
        // Only showing sets a starting point; hiding leaves from wherever the toast is, even
        // halfway down.
        if (show)
        {
            Object.Alpha = 0;
            Object.Position = new Vector2(0, -Travel);
        }

        (float seconds, Ease ease) = show ? Tokens.Motion.Toast : Tokens.Motion.PanelOut;
        return Tween.Sequence().Join(Object.FadeTo(show ? 1 : 0, seconds, ease)).Join(Object.MoveYTo(show ? 0 : -Travel, seconds, ease));
    }

    /// <summary>
    /// Rest is the zero position, where showing also ends.
    /// </summary>
    protected override void Rest()
    {
        base.Rest();
        Object.Position = Vector2.Zero;
    }
}
