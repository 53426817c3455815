namespace Quorvanta.Core.Configuration;

/// <summary>What a hint costs and what levels, seasons and the wheel pay.</summary>
public sealed record InGameCurrenciesConfig
{
    public int HintPrice { get; set; }
    public List<PrizeRange> SeasonPrizeRange { get; set; } = [];
    public List<PrizeRange> LevelPrizeRange { get; set; } = [];
    public List<int> WheelOfFortune { get; set; } = [];
}
