using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;

namespace Quorvanta.Game.Challenge;

/// <summary>Gives the running attempt up.</summary>
public sealed class ChallengeExit(IMonthlyChallengeService service, GameplaySession session, ICoinGrantFlow coinGrantFlow)
{
    /// <summary>Ends it as failed and pays the stars it has earned. The screen stays; without an attempt nothing happens.</summary>
    public void EndRunningAttempt()
    {
        if (session.Controller is { } play && LevelInPlay.IsChallenge)
            play.AbandonProgressionAttempt("back_to_menu");
        if (service.GetActiveAttempt() is not { } attempt)
            return;

        int coins = service.FinalizeActiveAttempt(success: false, $"{attempt.AttemptId}:exit").CoinsGranted;
        coinGrantFlow.Present(coins, origin: null, animate: false);
    }
}
