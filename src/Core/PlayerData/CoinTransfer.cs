namespace Quorvanta.Core.PlayerData;

/// <summary>The note of an amount that is on its way from one of the account's currencies to the player.</summary>
/// <param name="BalanceBefore">What the account held when the note was written.</param>
/// <param name="Receipt">Goes out with the subtraction, so that the service can tell later whether it arrived.</param>
public sealed record CoinTransfer(string Currency, int Amount, int BalanceBefore, string Receipt)
{
    /// <summary>Null for anything but the text of a transfer.</summary>
    public static CoinTransfer? Read(string text) =>
        text.Split(' ') is [string currency, string amount, string before, string receipt]
        && int.TryParse(amount, out int moved) && int.TryParse(before, out int balance)
            ? new CoinTransfer(currency, moved, balance, receipt)
            : null;

    public string ToText() => $"{Currency} {Amount} {BalanceBefore} {Receipt}";
}
