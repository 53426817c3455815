using Quorvanta.Backend;
using Quorvanta.Backend.Platform;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Backend;

/// <summary>
/// Holds a sign-in back until the store is on the disk. Saving only takes effect at the end of the frame, and a secret that the
/// backend has learnt but a kill has taken would lock its device id out for good.
/// </summary>
internal sealed class CommitBeforeSignIn(Store store, INorvekTransport transport) : INorvekTransport
{
    public async Task<NorvekHttpResponse> SendAsync(NorvekHttpRequest request, CancellationToken cancellation)
    {
        if (request.Url.EndsWith(NorvekClient.SignInPath, StringComparison.Ordinal))
            await store.CommitDurablyAsync();
        return await transport.SendAsync(request, cancellation);
    }
}
