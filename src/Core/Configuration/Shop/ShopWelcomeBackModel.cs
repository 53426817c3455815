/*
 * Adds conditions to the recurring offer's window: a purchase ends the offer, and opening it takes
 * a settled player.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The welcome pack: offered once, to a player who has settled in.</summary>
public sealed class ShopWelcomeBackModel : ShopRecurringItemModel
{
    private const int InterstitialsBeforeOffer = 2;
    private const int DaysBeforeOffer = 2;

    private static bool HasPlayerSettledIn =>
        Prefs.InterstitialAdShownCount >= InterstitialsBeforeOffer
        && (Prefs.FreeRewardHint <= 0 || Prefs.GetDaysSinceInstall() >= DaysBeforeOffer);

    /// <summary>
    /// Once activated, the player's progress is no longer asked; before that, a check that must not
    /// activate returns false.
    /// </summary>
    public override bool IsValid(bool activeWhenCheck) =>
        !WasPurchased && (IsActivated || (activeWhenCheck && HasPlayerSettledIn)) && base.IsValid(activeWhenCheck);
}
