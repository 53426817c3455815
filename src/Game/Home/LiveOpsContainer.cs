using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Home;

/// <summary>The place of the live offers on both sides of the pavilion. There are none yet.</summary>
[SuppressMessage("Performance", "CA1822", Justification = "The home screen holds the container, which will own the offers' buttons.")]
public sealed class LiveOpsContainer : Component
{
    /// <summary>Called at every visit to the home screen, just before the flow director chooses its prompt.</summary>
    public void Initialize()
    {
    }
}
