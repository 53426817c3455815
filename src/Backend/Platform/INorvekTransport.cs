namespace Quorvanta.Backend.Platform;

public interface INorvekTransport
{
    /// <summary>Every answer is a response, whatever its status. Fails when none arrives; only the token cancels.</summary>
    Task<NorvekHttpResponse> SendAsync(NorvekHttpRequest request, CancellationToken cancellation);
}
