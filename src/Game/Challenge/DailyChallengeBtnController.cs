namespace Quorvanta.Game.Challenge;

/// <summary>The home screen's way into the challenge. Neither the button nor the calendar behind it is there yet.</summary>
public static class DailyChallengeBtnController
{
    /// <summary>Whether the challenge is open to the player. Never, so far: no prompt may point at a button that is missing.</summary>
    public static bool CanShowDcButton() => false;
}
