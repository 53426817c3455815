namespace Quorvanta.Game.Economy;

/// <summary>
/// Goes with coins that a copied or older data folder may hand out once more: the account has them once, under this name.
/// </summary>
public sealed record CoinReceipt(string Name, int Coins);
