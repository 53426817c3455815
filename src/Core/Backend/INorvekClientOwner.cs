using Quorvanta.Backend.Errors;

namespace Quorvanta.Core.Backend;

/// <summary>A consumer's counted reference to the game's one backend client. Works from any thread, and logs nothing.</summary>
public interface INorvekClientOwner
{
    /// <summary>What the client reports instead of throwing. May come from any thread.</summary>
    event Action<NorvekError>? Error;

    bool IsInitialized { get; }
    bool IsIdentified { get; }

    /// <summary>Null for an anonymous identity.</summary>
    string? IdentifiedUserId { get; }

    Task InitializeAsync();

    /// <summary>Events queued under another id are delivered first. If that or the sign-in fails, the identity held so far stays.</summary>
    /// <param name="userId">Blank for whichever identity the installation has, or a new anonymous one.</param>
    Task IdentifyAsync(string? userId, CancellationToken cancellation = default);

    /// <summary>The event's id; null when it was refused or no identity is held.</summary>
    string? Track(string name, IReadOnlyDictionary<string, object?>? properties = null);

    /// <summary>Sends one batch, provided an identity is held.</summary>
    Task FlushAsync(CancellationToken cancellation = default);

    /// <summary>Gives the reference back. The last one disposes the client.</summary>
    void Release();
}
