using System.Text.Json;
using Quorvanta.Core.Levels.Storage;

namespace Quorvanta.Core.Levels;

/// <summary>One pack of one language: what the pack list says about it, and those of its levels that are in memory.</summary>
public sealed class LevelsAsset(string language, string label, int currentVersion)
{
    public const string MainLabel = "MainLevels";
    public const string DailyLabel = "DailyLevels";

    public string Label => label;

    /// <summary>The version that the pack list announces.</summary>
    public int CurrentVersion => currentVersion;

    /// <summary>The version that was last put to use on this device.</summary>
    public int LastVersion
    {
        get => Prefs.GetLevelVersion($"{language}_{label}");
        set => Prefs.SetLevelVersion($"{language}_{label}", value);
    }

    public bool IsOutdated => LastVersion < CurrentVersion;

    /// <summary>What the game's own list says about the pack that it ships.</summary>
    public (int Version, int Count) BuiltIn { get; init; }

    public string BuiltInAddress => $"levels/{language}/{JsonFileName}";

    public bool IsMainLevels => label == MainLabel;

    public string JsonFileName => label + ".json";

    public string ZipFileName => JsonFileName + ".gz";

    /// <summary>The load of this pack has ended, whether or not it found anything.</summary>
    public bool IsLoaded { get; set; }

    /// <summary>The whole pack or, of the main pack, usually just the chunk in play.</summary>
    public LevelPack? LevelsData { get; private set; }

    /// <summary><see cref="LevelsData"/> is the whole pack, so the disk need not be asked.</summary>
    public bool HoldsWholePack { get; private set; }

    public int AllLevelsCount { get; private set; }

    public bool HasUsableLevelsData => IsLoaded && LevelsData is not null && AllLevelsCount > 0;

    /// <summary>Takes a whole pack. Its own count holds over the list's, which may describe a pack that never arrived.</summary>
    public void SetLevelsData(LevelPack pack) => (LevelsData, HoldsWholePack, AllLevelsCount) = (pack, true, pack.Count);

    /// <summary>Takes one chunk.</summary>
    public void SetRuntimeLevelsData(LevelPack chunk) => (LevelsData, HoldsWholePack) = (chunk, false);

    public void ClearRuntimeData() => (LevelsData, HoldsWholePack) = (null, false);

    public void SetTotalLevelsCount(int count)
    {
        if (count > 0)
            AllLevelsCount = count;
    }

    /// <summary>Only ever upwards: a stored pack that the server's list leaves out may be newer than the built-in one.</summary>
    public void UpdateVersion() => LastVersion = Math.Max(LastVersion, CurrentVersion);

    /// <summary>The built-in pack is in use. If it stands in for a downloaded one, that is due to be fetched again.</summary>
    public void FallBackToBuiltInVersion() => LastVersion = Math.Min(LastVersion, BuiltIn.Version);

    /// <summary>The last resort in the middle of play: the game's own pack, held in memory for the rest of the run.</summary>
    public void StandInBuiltIn()
    {
        try
        {
            SetLevelsData(LevelPack.Parse(App.Current.Assets.ReadBytes(BuiltInAddress)));
            FallBackToBuiltInVersion();
            MyDebug.LogWarning($"The stored {label} cannot be played; the built-in pack stands in.");
        }
        catch (Exception e) when (LevelStorageService.IsPackFailure(e))
        {
            MyDebug.LogException(e, $"Failed to load the built-in level file. Address: {BuiltInAddress}");
        }
    }

    /// <summary>Looks a level up among those in memory. A missing or broken one is logged and gives none.</summary>
    public GameLevel? GetGameLevelSafe(string key, string difficultyKey = LevelReader.NormalDifficultyKey)
    {
        if (LevelsData is null)
        {
            MyDebug.LogWarning($"No levels data available for level {key}");
            return null;
        }

        if (!LevelsData.Contains(key))
        {
            MyDebug.Info($"Specific level {key} not found");
            return null;
        }

        try
        {
            return LevelReader.Read(LevelsData[key], difficultyKey);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // In the exception too: the context alone only reaches the crash report, not the log.
            string context = $"GetGameLevel failed. Asset: {label}, Level: {key}, Difficulty: {difficultyKey}";
            MyDebug.LogException(new InvalidDataException(context, e), context);
            return null;
        }
    }

    /// <summary>The level that the index selects in the second half of those in memory, or else a random one.</summary>
    public GameLevel? PickUniqueAfterSecondHalf(int index)
    {
        if (DataFor(nameof(PickUniqueAfterSecondHalf)) is not { } data)
            return null;

        int half = data.Count / 2;
        return GetGameLevelSafe(data.Keys[half + Math.Abs(index % (data.Count - half))]) ?? PickRandomFromAnyLevel();
    }

    /// <summary>The level that the index selects among those in memory, or else a random one.</summary>
    public GameLevel? PickIndex(int index) => DataFor(nameof(PickIndex)) is { } data
        ? GetGameLevelSafe(data.Keys[Math.Abs(index % data.Count)]) ?? PickRandomFromAnyLevel()
        : null;

    public GameLevel? PickRandomFromAnyLevel()
    {
        if (DataFor(nameof(PickRandomFromAnyLevel)) is not { } data)
            return null;

        string key = data.Keys[App.Current.Chance.Next(data.Count)];
        if (GetGameLevelSafe(key) is { } level)
            return level;

        string[] difficulties = LevelReader.GetDifficultyKeys(data[key]);
        if (difficulties.Length == 0)
            return null;

        string difficulty = difficulties[App.Current.Chance.Next(difficulties.Length)];
        MyDebug.Verbose($"Using random level {key} with random difficulty {difficulty}");
        return GetGameLevelSafe(key, difficulty);
    }

    private LevelPack? DataFor(string picker)
    {
        if (LevelsData is null)
            MyDebug.LogWarning($"No levels data available for {picker}");
        return LevelsData;
    }
}
