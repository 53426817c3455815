namespace Quorvanta.Shell;

/// <summary>The points of the game at which the player may be prompted.</summary>
public enum GateState
{
    AppStart,
    HomeStart,
    GameStart,
    GameEnd,

    /// <summary>Entered by the director itself, once the prompt of <see cref="GameStart"/> is out of the way.</summary>
    InGame,
}
