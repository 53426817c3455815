namespace Quorvanta.Shell;

/// <summary>Opens a link when its owner says so. It makes no sound.</summary>
public sealed class ButtonOpenURL : Component
{
    private IUiManager _uiManager = null!;

    public string? Url { get; set; }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void OpenURL()
    {
        if (!string.IsNullOrWhiteSpace(Url))
            _uiManager.OpenLink(Url).Forget();
    }
}
