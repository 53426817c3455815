namespace Quorvanta.Game.Economy.Flight;

/// <param name="ShowToast">"+N" rises first, and the coins start from it.</param>
/// <param name="OnCoinReceived">Told how many coins have landed, and how many fly in all. Far fewer may fly than were paid.</param>
public readonly record struct CoinFeedbackRequest(int Amount, Vector2? Origin, bool ShowToast, Action<int, int>? OnCoinReceived = null);
