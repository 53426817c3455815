namespace Quorvanta.Core.DeepLinks;

/// <summary>One way in which links reach the game.</summary>
public interface IDeepLinkProvider : IDisposable
{
    event Action<RawDeepLink>? LinkReceived;

    /// <summary>For the log.</summary>
    string Name { get; }

    /// <summary>May deliver a link within the call. Throws when the provider cannot work.</summary>
    void Initialize();
}
