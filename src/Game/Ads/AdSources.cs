using Quorvanta.Game.Ads.Fallback;

namespace Quorvanta.Game.Ads;

/// <summary>Where the ads come from. Tests put their own in, through <c>App.Shared</c>, before the game starts.</summary>
public sealed class AdSources
{
    public IReadOnlyList<IAdService> Networks { get; set; } = [];

    public IReadOnlyList<IAdClip?> Clips { get; set; } = [];

    public AdManager CreateManager() => new() { AvailableMediation = Networks, RewardedFallback = new() { Videos = Clips } };
}
