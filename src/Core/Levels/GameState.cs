using Microsoft.Extensions.DependencyInjection;

namespace Quorvanta.Core.Levels;

/// <summary>Where the player is right now. Never saved. Levels, seasons and maps count from 0.</summary>
public static class GameState
{
    public enum LevelsType
    {
        /// <summary>A main level.</summary>
        Normal,

        /// <summary>The daily challenge.</summary>
        DC,
        None,
    }

    /// <summary>The main level in play, set by whoever opens it. Map and season follow only while the levels are ready.</summary>
    public static int CurrentLevel
    {
        get => Current.Level;
        set
        {
            Current.Level = value;
            if (App.Current.Services?.GetService<LevelsManager>() is { MainLevelsReady: true } levels)
                (Current.Map, Current.Season) = (levels.GetMapOfThisLevel(value), levels.GetSeasonOfThisLevel(value));
        }
    }

    public static int CurrentMap => Current.Map;

    /// <summary>Counted within the map.</summary>
    public static int CurrentSeason => Current.Season;

    public static LevelsType CurrentLevelsType
    {
        get => Current.Type;
        set => Current.Type = value;
    }

    /// <summary>The highest level that can be played in the current language.</summary>
    public static int UnlockedLevel => Prefs.UnlockedLevel;

    /// <summary>The highest unlocked level of all languages.</summary>
    public static int MaxUnlockedLevel => Prefs.MaxUnlockedLevel;

    private static Position Current => App.Shared<Position>();

    private sealed class Position
    {
        public int Level { get; set; }
        public int Map { get; set; }
        public int Season { get; set; }
        public LevelsType Type { get; set; } = LevelsType.None;
    }
}
