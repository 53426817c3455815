namespace Quorvanta.Core.Levels;

/// <summary>The class of a level's difficulty score.</summary>
public enum Difficulty
{
    Undefined = 0,
    Normal = 1,
    Hard = 2,
    VeryHard = 3,
}
