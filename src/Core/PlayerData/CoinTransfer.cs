namespace Quorvanta.Core.PlayerData;

/// <summary>The note of an amount that is on its way from one of the account's currencies to the player.</summary>
/// <param name="BalanceBefore">What the account held when the note was written.</param>
/// <param name="Receipt">Goes out with the subtraction, so that the service can tell later whether it arrived.</param>
public sealed record CoinTransfer(string Currency, int Amount, int BalanceBefore, string Receipt);
