/*
 * Describes one house banner: its images, texts, address and gap. Enable starts false, so a banner
 * must be switched on explicitly.
 */
namespace Quorvanta.Core.Configuration;

public sealed record BannerAdConfig
{
    public string Url { get; set; } = "";
    /// <summary>
    /// Null until set, unlike the texts, which start empty.
    /// </summary>
    public BannerImagesConfig? Images { get; set; }
    public bool Enable { get; set; }
    public string Title { get; set; } = "";
    public string Description { get; set; } = "";
    public string InteractButtonText { get; set; } = "";

    /// <summary>In hours.</summary>
    public double GapBetweenAds { get; set; }

    public string ImpressionsURL { get; set; } = "";
}
