/*
 * Takes raw links from the providers, parses them and passes each new one on. Initialize
 * subscribes to the providers and starts them; from then on Handle does the work: it drops links
 * that do not parse or were seen recently, then tracks the link, publishes it through DeepLinks
 * and raises LinkOpened last. Dispose removes the subscriptions and disposes the providers, and
 * does nothing unless Initialize ran first.
 */
namespace Quorvanta.Core.DeepLinks;

/// <summary>Hears every provider, and reports and publishes each link that is not one of the last few.</summary>
public sealed class DeepLinkService(IReadOnlyList<IDeepLinkProvider> providers, DeepLinks deepLinks, bool logReceivedLinks = false)
    : IDisposable
{
    internal const string LogTag = "[Velmora.DeepLinking]";

    private const int MaxRememberedLinks = 64;

    private readonly Queue<string> _seenLinks = new();
    private bool _initialized;

    /// <summary>After the handlers of <see cref="DeepLinks"/>.</summary>
    public event Action<DeepLinkData>? LinkOpened;

    public void Initialize()
    {
        if (_initialized)
            return;

        _initialized = true;
        foreach (IDeepLinkProvider provider in providers)
        {
            // Subscribed before the provider starts, because it may deliver a link within
            // Initialize.
            provider.LinkReceived += Handle;
            Guard.Run(
                provider.Initialize,
                failure => MyDebug.LogError($"{LogTag} Provider '{provider.Name}' failed to initialize: {failure.Message}"));
        }
    }

    public void Dispose()
    {
        if (!_initialized)
            return;

        _initialized = false;
        foreach (IDeepLinkProvider provider in providers)
        {
            provider.LinkReceived -= Handle;
            Guard.Run(provider.Dispose, failure => MyDebug.LogError(failure));
        }
    }

    private void Handle(RawDeepLink raw)
    {
        if (!DeepLinkParser.TryParse(raw, out DeepLinkData? link))
        {
            MyDebug.LogWarning($"{LogTag} Ignored an invalid link from '{raw.Provider}'.");
            return;
        }

        // Compared by absolute URI alone, so the same link from a second provider is ignored too.
        if (_seenLinks.Contains(link.Uri.AbsoluteUri))
            return;
        _seenLinks.Enqueue(link.Uri.AbsoluteUri);
        // The 65th distinct link pushes out the oldest, which counts as new if it comes again.
        if (_seenLinks.Count > MaxRememberedLinks)
            _seenLinks.Dequeue();

        if (logReceivedLinks)
            MyDebug.Info($"{LogTag} Opened target='{link.Target}', provider='{link.Provider}', deferred={link.IsDeferred}.");
        ProductAnalytics.TrackDeepLinkOpened(
            link.Target, link.Source, isDeferred: link.IsDeferred, provider: link.Provider, campaignId: link.CampaignId);
        deepLinks.Publish(link);
        DeepLinks.InvokeSafely(LinkOpened, link);
    }
}
