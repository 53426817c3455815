namespace Quorvanta.Shell;

public static class ScreenOpening
{
    /// <summary>Builds the screen in one frame and shows it in the next: both together are too much for one.</summary>
    public static async Task OpenAsync(this IUiManager uiManager, string mainView)
    {
        await uiManager.GetView(mainView);
        await Wait.NextFrame();
        await uiManager.ShowMain(mainView);
    }
}
