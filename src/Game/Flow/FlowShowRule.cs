namespace Quorvanta.Game.Flow;

public enum FlowShowRule
{
    Once,
    OncePerRunApp,
    OncePerDay,
    OncePerWeek,
    OncePerMonth,

    /// <summary>Like <see cref="Once"/>, but it counts only when the prompt is closed: quitting with it open brings it back.</summary>
    ShowToClaimed,
}
