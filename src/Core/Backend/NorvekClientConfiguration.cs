/*
 * Carries the checked settings that a backend client is built from; OwnerRegistry compares them by
 * the equality written here before it counts a further consumer.
 */
namespace Quorvanta.Core.Backend;

/// <summary>Checked and tidied settings. Consumers whose configurations are equal can share one client.</summary>
public sealed record NorvekClientConfiguration(
    string ApiBaseUrl, string PublishableKey, string? MarketCountry, string? Store, string AppVersion, bool DevMode,
    int MaximumQueuedEvents)
{
    private static readonly StringComparer AnyCase = StringComparer.OrdinalIgnoreCase;

    public bool Equals(NorvekClientConfiguration? other) =>
        other is not null
        && AnyCase.Equals(ApiBaseUrl, other.ApiBaseUrl)
        && PublishableKey == other.PublishableKey
        && AnyCase.Equals(MarketCountry, other.MarketCountry)
        && AnyCase.Equals(Store, other.Store)
        && AppVersion == other.AppVersion
        && DevMode == other.DevMode
        && MaximumQueuedEvents == other.MaximumQueuedEvents;

    /// <summary>
    /// Leaving members out is allowed, since equal records still hash alike. The address must
    /// ignore case here because Equals does, or equal records could hash apart.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(AnyCase.GetHashCode(ApiBaseUrl), PublishableKey, DevMode, MaximumQueuedEvents);
}
