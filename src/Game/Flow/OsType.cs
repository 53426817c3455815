namespace Quorvanta.Game.Flow;

/// <summary>Where a flow may appear. The desktop counts as <see cref="Android"/>.</summary>
public enum OsType
{
    Android,
    iOS,
    Both,
}
