namespace Quorvanta.Game.Economy.Flight;

/// <summary>Flies coins to the counter, one request after another.</summary>
public interface ICoinRewardFeedback
{
    /// <summary>A coin has landed.</summary>
    event Action? CoinReceived;

    /// <summary>Ends when the last coin has landed or none can fly. Never fails.</summary>
    Task PlayAsync(CoinFeedbackRequest request);
}
