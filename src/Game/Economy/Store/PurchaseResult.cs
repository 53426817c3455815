/*
 * Carries a purchase to RegisterPurchase, which adds up only the coins.
 */
namespace Quorvanta.Game.Economy.Store;

public readonly record struct PurchaseResult(int CoinAmount, double Price, string? CurrencyCode);
