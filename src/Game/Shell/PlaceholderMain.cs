namespace Quorvanta.Game.Shell;

/// <summary>Stands in for a screen that is not built yet.</summary>
public sealed class PlaceholderMain : Component
{
    private IUiManager _uiManager = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build() => Object.AddChild("Home").Stretch().Add<Button>().Clicked += () => _uiManager.ShowMain("Home").Forget();
}
