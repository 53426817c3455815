namespace Quorvanta.Game.Flow;

public enum FlowShowRule
{
    Once,
    OncePerRunApp,
    OncePerDay,

    /// <summary>On every eighth day, counted from the day when it was shown, whether it was claimed then or not.</summary>
    OncePerWeek,
    OncePerMonth,

    /// <summary>Like <see cref="Once"/>, but it counts only when the prompt is closed: quitting with it open brings it back.</summary>
    ShowToClaimed,
}
