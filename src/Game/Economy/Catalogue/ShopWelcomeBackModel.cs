namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>The welcome pack: offered once, to a player who has settled in.</summary>
public sealed class ShopWelcomeBackModel : ShopRecurringItemModel
{
}
