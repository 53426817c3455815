namespace Quorvanta.Game.Configuration;

public sealed record LevelsInfoConfig
{
    /// <summary>The base address of the level packs, with "{0}" for the language. When empty, it is derived from the host.</summary>
    public string Url { get; set; } = "";

    public int MinLevelToUnlockDailyChallenge { get; set; }
    public int MinLevelToUnlockLevelSuggest { get; set; }
}
