/*
 * Checks the coin prices and prizes of a configuration and supplies a built-in one. A prize range
 * is a list of upper bounds, each with its prize, which AreValidPrizeRanges walks in order.
 * Amounts run from 0 to 1,000,000, and the wheel needs exactly eight of them.
 */
namespace Quorvanta.Core.Levels;

public static partial class GameplayDataValidator
{
    public const int WheelSegmentCount = 8;
    public const int MaximumCurrencyAmount = 1_000_000;

    private const int AndAbove = -1;

    public static bool IsValidInGameCurrenciesConfig(InGameCurrenciesConfig? config) =>
        config is { WheelOfFortune.Count: WheelSegmentCount }
        && IsAmount(config.HintPrice)
        && config.WheelOfFortune.TrueForAll(IsAmount)
        && AreValidPrizeRanges(config.SeasonPrizeRange)
        && AreValidPrizeRanges(config.LevelPrizeRange);

    public static InGameCurrenciesConfig CreateSafeInGameCurrenciesConfig() => new()
    {
        HintPrice = 100,
        SeasonPrizeRange = [UpTo(5, prize: 50), UpTo(10, prize: 100), UpTo(15, prize: 150), UpTo(20, prize: 200)],
        LevelPrizeRange = [UpTo(20, prize: 5), UpTo(100, prize: 10), UpTo(300, prize: 15), UpTo(AndAbove, prize: 20)],
        WheelOfFortune = [125, 75, 45, 75, 50, 35, 100, 25],
    };

    private static bool AreValidPrizeRanges(List<PrizeRange> ranges)
    {
        if (ranges is [])
            return false;

        int previousBound = 0;
        for (int i = 0; i < ranges.Count; i++)
        {
            if (ranges[i] is not { } range || !IsAmount(range.Prize))
                return false;
            // The open-ended entry must be the last: 20, 100, 300, -1 passes, while -1 before 300
            // fails.
            if (range.Value == AndAbove)
                return i == ranges.Count - 1;
            // Bounds must rise strictly from 1, so 20, 20 fails and so does a first bound of 0.
            if (range.Value <= previousBound || range.Value > MaximumCurrencyAmount)
                return false;
            previousBound = range.Value;
        }

        return true;
    }

    private static bool IsAmount(int coins) => coins is >= 0 and <= MaximumCurrencyAmount;

    private static PrizeRange UpTo(int bound, int prize) => new() { Value = bound, Prize = prize };
}
