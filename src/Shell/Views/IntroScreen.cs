/*
 * Waits for its view to reach Shown, then restarts the interface one frame later. Construct must
 * have supplied the manager by then.
 */
using R3;

namespace Quorvanta.Shell;

/// <summary>Shows nothing: going here starts the interface over from the splash.</summary>
public sealed class IntroScreen : Component
{
    private IUiManager _uiManager = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build() => Object.Get<UiView>().OnStateChanged
        .Where(state => state == DisplayableLayoutStateEnum.Shown)
        .Subscribe(_ => RunWhileEnabled(RestartAsync));

    private async Task RestartAsync(CancellationToken disabled)
    {
        // Lets the state notification finish before RestartUI destroys the views, this one
        // included.
        await Wait.NextFrame(disabled);
        _uiManager.RestartUI();
    }
}
