namespace Quorvanta.Shell;

public enum DisplayableLayoutStateEnum
{
    /// <summary>Created, and never shown or hidden.</summary>
    Unknown = 0,
    Showing = 2,
    Shown,
    Hiding,
    Hidden,
}
