/*
 * Answers whether one event may go to one provider; the dispatcher falls back to the allow-all
 * policy when given none.
 */
namespace Quorvanta.Core.Tracking;

public interface IAnalyticsRoutingPolicy
{
    bool ShouldRoute(AnalyticsEvent analyticsEvent, IAnalyticsProvider provider);
}

public sealed class AllowAllAnalyticsRoutingPolicy : IAnalyticsRoutingPolicy
{
    public static AllowAllAnalyticsRoutingPolicy Instance { get; } = new();

    public bool ShouldRoute(AnalyticsEvent analyticsEvent, IAnalyticsProvider provider) => true;
}
