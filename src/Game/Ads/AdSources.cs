/*
 * Builds the ad manager from two simulated networks and a fallback that plays the game's own
 * clips. CreateManager reads Networks and Clips when it is called, so a replacement set afterwards
 * does not reach a manager it has already returned.
 */
using Quorvanta.Game.Ads.Fallback;
using Quorvanta.Game.Ads.Networks;
using Quorvanta.Game.Ads.Networks.Adivery;
using Quorvanta.Game.Ads.Networks.Tapsell;

namespace Quorvanta.Game.Ads;

/// <summary>Where the ads come from. Tests put their own in, through <c>App.Shared</c>, before the game starts.</summary>
public sealed class AdSources
{
    public IReadOnlyList<IAdService>? Networks { get; set; }

    /// <summary>
    /// An empty list also replaces the three default clips; null alone lets them in.
    /// </summary>
    public IReadOnlyList<IAdClip?>? Clips { get; set; }

    public AdManager CreateManager(ConsentManager consent, IUiManager uiManager)
    {
        (AdAccount tapsell, AdAccount adivery) = (AdAccount.Of("TapsellPlus"), AdAccount.Of("Adivery"));
        return new AdManager
        {
            AvailableMediation = Networks ??
            [
                new TapsellAdService(new SimulatedTapsellPlus(tapsell.Address, uiManager), tapsell, consent.IsGDPRConsentGranted),
                new AdiveryMediation(new SimulatedAdivery(adivery.Address, uiManager), adivery),
            ],
            RewardedFallback = new() { Videos = Clips ?? [new SeasonsClip(), new JourneyClip(), new FriendsClip()] },
        };
    }
}
