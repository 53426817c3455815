using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Diagnostics;

/// <summary>Switches the in-game log console. The console itself is not there yet: a request is logged, and it stays hidden.</summary>
[SuppressMessage("Performance", "CA1822", Justification = "Callers hold the service, which will own a window.")]
public sealed class DebuggerController : Component
{
    public static DebuggerController Instance => App.Service<DebuggerController>();

    public void ToggleShowConsoleStatus() => MyDebug.LogWarning("InGameDebugConsoleAsset is not valid!");
}
