/*
 * Groups three optional banners; a null slot means that none was configured.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The house banners.</summary>
public sealed record BannersConfig
{
    public BannerAdConfig? Mini { get; set; }
    public BannerAdConfig? Menu { get; set; }
    public BannerAdConfig? FullBanner { get; set; }
}
