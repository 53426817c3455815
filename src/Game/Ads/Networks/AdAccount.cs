/*
 * Reads one network's address, key and placements from the settings, under names such as
 * "Ads.X.Key" for a network X, and picks the placement for a type of ad.
 */
namespace Quorvanta.Game.Ads.Networks;

/// <summary>The game's account with one network: the settings under "Ads." and its name.</summary>
public sealed record AdAccount(string Address, string Key, string Rewarded, string Interstitial, string Banner)
{
    /// <summary>
    /// Address is not part of this check.
    /// </summary>
    public bool HasAllKeys => !((string[])[Key, Rewarded, Interstitial, Banner]).Any(string.IsNullOrWhiteSpace);

    public static AdAccount Of(string network)
    {
        return new AdAccount(Read("Address"), Read("Key"), Read("Rewarded"), Read("Interstitial"), Read("Banner"));

        string Read(string name) => App.Current.Settings.Get($"Ads.{network}.{name}");
    }

    /// <summary>
    /// Whatever is neither rewarded nor interstitial gets the banner's placement.
    /// </summary>
    public string PlacementOf(AdTypeEnum type) => type switch
    {
        AdTypeEnum.Rewarded => Rewarded,
        AdTypeEnum.Interstitial => Interstitial,
        _ => Banner,
    };
}
