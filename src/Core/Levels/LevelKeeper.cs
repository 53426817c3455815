using Quorvanta.Core.Levels.Storage;

namespace Quorvanta.Core.Levels;

/// <summary>
/// All that is known about the levels of one language. A change of language starts a new keeper, so whatever an overtaken
/// load still does, it does to a keeper that nobody asks any more.
/// </summary>
internal sealed class LevelKeeper(string language, LevelStorageService storage)
{
    public string Language => language;

    public LevelStorageService Storage => storage;

    public LevelProgressionService Progression { get; } = new();

    /// <summary>None while the pack list is unknown, or does not name the pack.</summary>
    public LevelsAsset? MainLevels { get; private set; }

    /// <inheritdoc cref="MainLevels"/>
    public LevelsAsset? DailyLevels { get; private set; }

    public bool MainLevelsReady =>
        MainLevels is { HasUsableLevelsData: true } main && Progression.OrderedLevelsCount == main.AllLevelsCount;

    /// <summary>The game's own text on maps and seasons, once a load has read it.</summary>
    public string? SeasonsText { get; set; }

    /// <summary>Lays the main levels out in maps and seasons; due whenever their number has changed.</summary>
    public void RebuildOrder() => Progression.Rebuild(MainLevels?.AllLevelsCount ?? 0, SeasonsText);

    /// <summary>Replaces the packs by those of a list; they start out empty.</summary>
    public void UpdateInformation(LevelsInformation information, LevelsInformation builtIn)
    {
        MainLevels = Create(LevelsAsset.MainLabel);
        DailyLevels = Create(LevelsAsset.DailyLabel);

        LevelsAsset? Create(string label)
        {
            if (information.Find(label) is not { } entry)
                return null;

            LevelsInformation.Entry? shipped = builtIn.Find(label);
            var pack = new LevelsAsset(language, label, entry.Version) { BuiltIn = (shipped?.Version ?? 0, shipped?.ReadCount() ?? 0) };
            pack.SetTotalLevelsCount(entry.ReadCount());
            return pack;
        }
    }
}
