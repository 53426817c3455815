/*
 * Names the moments a back end can turn into vibrations; HapticDispatcher drops None before it
 * gets that far.
 */
namespace Quorvanta.Shell.Haptics;

public enum HapticEvent
{
    None = 0,
    Tick = 1,
    Click = 2,
    ClickStrong = 3,
    Soft = 4,
    Success = 5,
    Warning = 6,
    Extra = 7,
    CellLand = 10,
    WordCorrect = 11,
    WordWrong = 12,
    CoinSparkle = 13,
    LevelComplete = 14,
    Button = 15,
    CoinTick = 16,
    LetterSelect = 17,
}
