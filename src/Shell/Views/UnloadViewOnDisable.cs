namespace Quorvanta.Shell;

/// <summary>On a view that should not stay in memory: unloads it at the end of the frame that hid it, unless it is back by then.</summary>
public sealed class UnloadViewOnDisable : Component
{
    private IUiManager _uiManager = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void OnDisabled() => RunWhileAlive(async alive =>
    {
        await Wait.EndOfFrame(alive);
        if (!Object.ActiveInHierarchy)
            _uiManager.UnloadView(Object.Get<UiView>().ViewName);
    });
}
