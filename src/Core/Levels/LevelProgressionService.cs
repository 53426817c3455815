using System.Text.Json;

namespace Quorvanta.Core.Levels;

/// <summary>Groups the main levels into seasons, and the seasons into maps. Levels, seasons and maps all count from 0.</summary>
public sealed class LevelProgressionService
{
    private const int GeneratedSeasonSize = 20;
    private const int GeneratedSeasonsPerMap = 4;

    /// <summary>The season sizes of each map.</summary>
    private List<int[]> _maps = [];

    /// <summary>The number of levels that the order covers; 0 while it is empty or has a season without levels.</summary>
    public int OrderedLevelsCount { get; private set; }

    public void Reset() => (_maps, OrderedLevelsCount) = ([], 0);

    /// <summary>Lays the levels out as <paramref name="levelsInfo"/> says, and those it does not cover in seasons of twenty.</summary>
    public void Rebuild(int allLevelsCount, string? levelsInfo)
    {
        Reset();
        if (allLevelsCount < 1)
        {
            MyDebug.LogWarning("HandleLevelsOrder failed because main levels count is zero.");
            return;
        }

        int remaining = allLevelsCount;
        foreach (int[] sizes in ReadMaps(levelsInfo))
            AddMap(sizes);
        while (remaining > 0)
            AddMap(Enumerable.Repeat(GeneratedSeasonSize, GeneratedSeasonsPerMap));

        OrderedLevelsCount = _maps.All(map => map.All(size => size > 0)) ? allLevelsCount : 0;

        void AddMap(IEnumerable<int> sizes)
        {
            List<int> map = [];
            foreach (int size in sizes.TakeWhile(_ => remaining > 0))
            {
                map.Add(Math.Clamp(size, 0, remaining));
                remaining -= map[^1];
            }

            if (map.Count > 0)
                _maps.Add([.. map]);
        }
    }

    public int GetAvailableMapsCount() => _maps.Count;

    public int GetAvailableSeasonCount() => _maps.Sum(map => map.Length);

    public int GetSeasonCountOfMap(int map) => map >= 0 && map < _maps.Count ? _maps[map].Length : 0;

    public int GetLevelCountOfThisSeason(int map, int season) => season >= 0 && season < GetSeasonCountOfMap(map) ? _maps[map][season] : 0;

    /// <summary>The index of the last level; -1 while the order is empty.</summary>
    public int GetLastLevelNumber() => LevelsBeforeMap(_maps.Count) - 1;

    /// <summary>A level beyond the end belongs to the last map.</summary>
    public int GetMapOfThisLevel(int level) => Locate(level).Map;

    /// <summary>The season within the level's map; 0 for a level beyond the end.</summary>
    public int GetSeasonOfThisLevel(int level) => Locate(level).Season;

    /// <summary>One season past a map's end is the start of the next map; one map past the last is the number of levels.</summary>
    public int GetStartLevelOfThisSeason(int map, int season, int fallbackLevel)
    {
        if (map > _maps.Count || season > GetSeasonCountOfMap(map))
        {
            MyDebug.LogError("GetStartLevelOfThisSeason found no such season. "
                + $"Map: {map}, Season: {season}, Fallback: {fallbackLevel}, Maps: {_maps.Count}");
            return fallbackLevel;
        }

        return LevelsBeforeMap(map) + (season > 0 ? _maps[map].Take(season).Sum() : 0);
    }

    public int GetLastLevelOfThisSeason(int map, int season, int fallbackLevel)
    {
        if (season + 1 < GetSeasonCountOfMap(map))
            return GetStartLevelOfThisSeason(map, season + 1, fallbackLevel) - 1;

        return map + 1 < _maps.Count ? GetStartLevelOfThisSeason(map + 1, 0, fallbackLevel) - 1 : GetLastLevelNumber();
    }

    private static List<int[]> ReadMaps(string? levelsInfo)
    {
        if (levelsInfo is null)
        {
            MyDebug.LogWarning("Resources/Levels/MainLevelsInfo not found. Using generated order.");
            return [];
        }

        try
        {
            return [.. JsonElement.Parse(levelsInfo).GetProperty("LevelsInfo").EnumerateArray()
                .Select(map => map.EnumerateArray().Select(size => size.GetInt32()).ToArray())];
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException or FormatException)
        {
            MyDebug.LogError($"HandleLevelsOrder failed while reading MainLevelsInfo. Using generated order. {e}");
            return [];
        }
    }

    private int LevelsBeforeMap(int map) => _maps.Take(map).Sum(sizes => sizes.Sum());

    private (int Map, int Season) Locate(int level)
    {
        if (level < 0 || OrderedLevelsCount == 0)
            return (0, 0);

        for (int map = 0; map < _maps.Count; map++)
        {
            for (int season = 0; season < _maps[map].Length; season++)
            {
                level -= _maps[map][season];
                if (level < 0)
                    return (map, season);
            }
        }

        return (_maps.Count - 1, 0);
    }
}
