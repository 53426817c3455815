namespace Quorvanta.Game.Shell;

/// <summary>The motion of a panel's card: it rises a little past its place and settles, and leaves quickly and plainly.</summary>
public sealed class RiseUiAnimation : UiAnimation
{
    private const float InSeconds = 0.32f;
    private const float FadeInSeconds = 0.12f;
    private const float OutSeconds = 0.18f;
    private const float FromScale = 0.9f;
    private const float ToScale = 0.95f;
    private const float FromDrop = 60;

    private static readonly Ease Arrival = Ease.OutBackBy(1.15f);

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
        if (!show)
            return Tween.Sequence().Join(Object.ScaleTo(ToScale, OutSeconds, Ease.InQuad)).Join(Object.FadeTo(0, OutSeconds, Ease.InQuad));

        Object.Alpha = 0;
        Object.Scale = new Vector2(FromScale);
        Drop = FromDrop;
        return Tween.Sequence()
            .Join(Object.FadeTo(1, FadeInSeconds, Ease.OutQuad))
            .Join(Object.ScaleTo(1, InSeconds, Arrival))
            .Join(Tween.Float(FromDrop, 0, InSeconds, drop => Drop = drop, Arrival));
    }

    protected override void Rest()
    {
        base.Rest();
        Object.Scale = Vector2.One;
        Drop = 0;
    }
}
