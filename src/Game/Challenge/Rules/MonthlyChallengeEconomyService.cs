using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Challenge.Rules;

/// <summary>The wallet, as the price of an attempt would use it; see <see cref="MonthlyChallengeAttemptCostPolicy"/>.</summary>
public static class MonthlyChallengeEconomyService
{
    public static int GetCoinBalance() => CurrencyController.GetBalance();

    public static bool CanSpendCoins(int amount) => amount <= 0 || CurrencyController.CanSpendCoin(amount);

    public static bool TrySpendCoins(int amount, string reason, string source) => CurrencyController.TrySpendCoin(amount, reason, source);
}
