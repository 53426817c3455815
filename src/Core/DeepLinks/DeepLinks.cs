using R3;

namespace Quorvanta.Core.DeepLinks;

/// <summary>Where a feature would hear of links: all of them, or those of one target.</summary>
public sealed class DeepLinks
{
    private readonly List<(string Target, Action<DeepLinkData> Handler)> _targetHandlers = [];

    public event Action<DeepLinkData>? Opened;

    public DeepLinkData? LastOpened { get; private set; }

    /// <param name="replayLast">Also calls the handler now, if the last link had this target.</param>
    /// <returns>Dispose it to hear no more.</returns>
    public IDisposable RegisterHandler(string target, Action<DeepLinkData> handler, bool replayLast = false)
    {
        ArgumentNullException.ThrowIfNull(handler);
        string token = AnalyticsText.NormalizeToken(target, fallback: "");
        if (token == "")
            throw new ArgumentException("A valid deep-link target is required.", nameof(target));

        _targetHandlers.Add((token, handler));
        if (replayLast && LastOpened?.Target == token)
            InvokeSafely(handler, LastOpened);
        return Disposable.Create(() => _targetHandlers.Remove((token, handler)));
    }

    /// <summary>One listener's failure does not keep the link from the others.</summary>
    internal static void InvokeSafely(Action<DeepLinkData>? listeners, DeepLinkData link) =>
        Guard.RunEach(listeners, link, failure => MyDebug.LogError(failure));

    internal void Publish(DeepLinkData link)
    {
        LastOpened = link;
        InvokeSafely(Opened, link);
        foreach ((_, Action<DeepLinkData> handler) in _targetHandlers.FindAll(registered => registered.Target == link.Target))
            InvokeSafely(handler, link);
    }
}
