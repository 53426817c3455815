namespace Quorvanta.Shell;

/// <summary>Opens a link when its owner says so. It makes no sound.</summary>
public sealed class ButtonOpenURL : Component
{
    public string? Url { get; set; }

    public void OpenURL()
    {
        if (!string.IsNullOrWhiteSpace(Url))
            App.Current.Platform.OpenUrl(Url);
    }
}
