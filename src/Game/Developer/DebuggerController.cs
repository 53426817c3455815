/*
 * Creates and destroys the on-screen console and keeps the choice in the plain store, so that it
 * returns when the component is next enabled. Build registers the console's template under the
 * asset name, which ShowConsoleAsync later instantiates. Both the toggle and the restore on
 * enabling go through SetShowConsoleStatusAsync.
 */
namespace Quorvanta.Game.Developer;

/// <summary>Switches the <see cref="LogConsole"/> on and off, and remembers which.</summary>
public sealed class DebuggerController : Component
{
    public const string InGameDebugConsoleAsset = "InGameDebugConsole";

    private const string ActiveConsoleKey = "debugger.show-console";

    private SceneObject? _console;
    private bool _isLoading;

    public static DebuggerController Instance => App.Service<DebuggerController>();

    private static bool IsSwitchedOn
    {
        get => App.Current.Store.Plain.GetBool(ActiveConsoleKey);
        set => App.Current.Store.Plain.SetBool(ActiveConsoleKey, value);
    }

    public void ToggleShowConsoleStatus() => SetShowConsoleStatusAsync(!IsSwitchedOn).Forget();

    public async Task SetShowConsoleStatusAsync(bool status)
    {
        if (status)
            await ShowConsoleAsync();
        else
            HideConsole();
    }

    protected override void Build() => App.Current.Assets.RegisterTemplate(InGameDebugConsoleAsset, console => console.Add<LogConsole>());

    protected override void OnEnabled() => SetShowConsoleStatusAsync(IsSwitchedOn).Forget();

    private async Task ShowConsoleAsync()
    {
        // _console stays null until the load has finished, so _isLoading is what keeps a second
        // call in that time from creating another console.
        if (_console is not null || _isLoading)
            return;

        _isLoading = true;
        try
        {
            _console = await App.Current.Assets.InstantiateAsync(InGameDebugConsoleAsset, Object);
            // Recorded only after the console exists, so a failed load leaves the stored choice as
            // it was.
            IsSwitchedOn = true;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            MyDebug.LogError($"Failed to instantiate Debug Console: {e.Message}");
        }
        finally
        {
            // Cleared on failure and cancellation too, or no later call could load the console.
            _isLoading = false;
        }
    }

    /// <summary>This does not stop a console that is still loading: that one appears all the same.</summary>
    private void HideConsole()
    {
        _console?.Destroy();
        _console = null;
        IsSwitchedOn = false;
    }
}
