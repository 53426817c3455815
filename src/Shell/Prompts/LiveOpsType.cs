namespace Quorvanta.Shell;

public enum LiveOpsType
{
    /// <summary>Opens the view named by <see cref="LiveOpsModel.PanelName"/>.</summary>
    Basic,
    Bundle,
}
