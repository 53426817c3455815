namespace Quorvanta.Game.Chapters;

/// <summary>Of a chapter, a season or a level.</summary>
public enum LevelStatus
{
    Locked,
    InProgress,
    Completed,
}
