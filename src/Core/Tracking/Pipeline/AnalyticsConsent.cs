/*
 * Holds four independent consent flags; the dispatcher itself reads only AnalyticsStorage and
 * hands the whole record to providers.
 */
namespace Quorvanta.Core.Tracking;

public sealed record AnalyticsConsent(bool AnalyticsStorage, bool AdStorage, bool AdUserData, bool AdPersonalization)
{
    public static AnalyticsConsent Granted { get; } = new(true, true, true, true);

    public static AnalyticsConsent Denied { get; } = new(false, false, false, false);
}
