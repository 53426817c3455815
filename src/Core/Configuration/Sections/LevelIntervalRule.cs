namespace Quorvanta.Core.Configuration;

/// <summary>How many levels lie between two interstitials within a range of levels.</summary>
public sealed record LevelIntervalRule
{
    public int MinLevel { get; set; }

    /// <summary>-1 leaves the range open.</summary>
    public int MaxLevel { get; set; }

    public int LevelInterval { get; set; }
}
