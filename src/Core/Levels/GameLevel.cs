using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Levels;

/// <summary>One level, as a pack's level object names it. Every lookup makes a new one, which its caller may change.</summary>
/// <remarks>Packs come from a server too, so a member that is missing or null there is empty here.</remarks>
public sealed class GameLevel
{
    /// <summary>The letters of the wheel; every answer is built from them.</summary>
    [AllowNull]
    public string MainWord { get; set => field = value ?? ""; } = "";

    /// <summary>One grid row each.</summary>
    [AllowNull]
    public string[] AnswerWords { get; set => field = value ?? []; } = [];

    /// <summary>Real words that fit the wheel and have no row.</summary>
    [AllowNull]
    public string[] ExtraWords { get; set => field = value ?? []; } = [];

    /// <summary>The shortest word that counts.</summary>
    public int MinLength { get; set; }

    public string? Suggester { get; set; }

    public string? Name { get; set; }

    /// <summary>Counted from 1.</summary>
    public int LevelNumber { get; set; }

    /// <summary>The language's name, such as "Persian".</summary>
    [AllowNull]
    public string Language { get; set => field = value ?? ""; } = "";

    /// <summary>The difficulty score.</summary>
    public int Difficulty { get; set; }

    /// <summary>Derived from the score by the lookup; undefined when the level object has no score.</summary>
    public Difficulty DifficultyType { get; set; }
}
