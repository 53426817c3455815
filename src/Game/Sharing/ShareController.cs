using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Sharing;

/// <summary>Sharing the game with others. There is no share sheet yet: a request is logged, and counts as no invitation.</summary>
[SuppressMessage("Performance", "CA1822", Justification = "Callers hold the service, which will own a window.")]
public sealed class ShareController : Component
{
    public static ShareController Instance => App.Service<ShareController>();

    public void ShareWithPosterImage() => MyDebug.LogWarning("[Share] Nothing was shared: sharing is not available yet.");
}
