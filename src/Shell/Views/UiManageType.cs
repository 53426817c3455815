namespace Quorvanta.Shell;

/// <summary>The device's memory class. Under <see cref="Low"/> nothing is preloaded and hidden views are destroyed.</summary>
public enum UiManageType
{
    Auto,
    High,
    Medium,
    Low,
}
