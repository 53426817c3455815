using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Ads;

/// <summary>A slot for one of the game's own banners. Their pictures are not fetched yet, so no slot is ever ready.</summary>
public sealed class RemoteAdHandler(BannerAdConfig config)
{
    public double GapHoursBetweenAds => config.GapBetweenAds;

    /// <summary>The slot is switched on and has a picture.</summary>
    [SuppressMessage("Performance", "CA1822", Justification = "Each slot will have pictures of its own.")]
    public bool IsReady() => false;
}
