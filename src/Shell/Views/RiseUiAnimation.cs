namespace Quorvanta.Shell;

/// <summary>The motion of a panel's card: it rises a little past its place and settles, and leaves quickly and plainly.</summary>
public sealed class RiseUiAnimation : UiAnimation
{
    private const float FadeInSeconds = 0.12f;

    /// <summary>Kept as an offset, so that the card's owner may move it at any time.</summary>
    private float Drop
    {
        get;
        set
        {
            Object.Position += new Vector2(0, value - field);
            field = value;
        }
    }

    protected override Tween CreateTransition(bool show)
    {
        (float seconds, Ease ease) = show ? Tokens.Motion.PanelIn : Tokens.Motion.PanelOut;
        if (!show)
            return Tween.Sequence().Join(Object.ScaleTo(Tokens.Motion.PanelOutToScale, seconds, ease))
                .Join(Object.FadeTo(0, seconds, ease));

        Object.Alpha = 0;
        Object.Scale = new Vector2(Tokens.Motion.PanelInFromScale);
        Drop = Tokens.Motion.PanelInFromY;
        return Tween.Sequence()
            .Join(Object.FadeTo(1, FadeInSeconds, Ease.OutQuad))
            .Join(Object.ScaleTo(1, seconds, ease))
            .Join(Tween.Float(Drop, 0, seconds, drop => Drop = drop, ease));
    }

    protected override void Rest()
    {
        base.Rest();
        Object.Scale = Vector2.One;
        Drop = 0;
    }
}
