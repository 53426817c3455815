/*
 * Watches the connection in an endless loop that Initialize starts and Dispose cancels. Each round
 * checks the device's network, probes the two lists of sites, publishes the result and then sets
 * the wait before the next round. The loop's methods share the status, the interval and the
 * failure count. Call Initialize once, since each call starts another loop over the same fields.
 */
using R3;

namespace Quorvanta.Core.Connectivity;

/// <summary>Probes lists of sites, one request at a time, and less often while none answers.</summary>
public sealed class InternetConnectivityService : IInternetConnectivityService
{
    private static readonly TimeSpan ProbeTimeout = TimeSpan.FromSeconds(3);

    /// <summary>
    /// The starting value is only a placeholder: a first result of NoNetwork raises no change, and
    /// FirstChecked alone tells the two apart.
    /// </summary>
    private readonly ReactiveProperty<NetworkStatus> _status = new(NetworkStatus.NoNetwork);
    private readonly CancellationTokenSource _disposed = new();
    private IReadOnlyList<string> _domesticUrls = [];
    private IReadOnlyList<string> _internationalUrls = [];
    private float _baseIntervalSeconds;
    private float _maxIntervalSeconds;
    private float _backoffFactor;
    private float _quickRecoverySeconds;
    private float _intervalSeconds;
    private int _consecutiveFailures;

    public ReadOnlyReactiveProperty<NetworkStatus> Status => _status;

    public NetworkStatus NetworkStatus => _status.Value;

    public bool FirstChecked { get; private set; }

    public bool AvailableLocalNetwork => App.Current.IsNetworkReachable;

    public bool ConnectToAnyNetwork => NetworkStatus is not (NetworkStatus.NoNetwork or NetworkStatus.NoInternet);

    public bool IsOffline => FirstChecked && !ConnectToAnyNetwork;

    public void Initialize(
        IReadOnlyList<string> domesticUrls,
        IReadOnlyList<string> internationalUrls,
        NetworkConnectionType mode,
        float baseIntervalSeconds,
        float maxIntervalSeconds,
        float backoffFactor,
        int quickRecoverySeconds)
    {
        // An emptied list counts as not answering, so in Domestic mode the best possible status is
        // DomesticOnly. Automatic and Both keep both lists.
        _domesticUrls = mode == NetworkConnectionType.International ? [] : domesticUrls;
        _internationalUrls = mode == NetworkConnectionType.Domestic ? [] : internationalUrls;
        // The base has a floor of half a second and is settled first, because the maximum may not
        // lie below it.
        _intervalSeconds = _baseIntervalSeconds = Math.Max(baseIntervalSeconds, 0.5f);
        _maxIntervalSeconds = Math.Max(maxIntervalSeconds, _baseIntervalSeconds);
        _backoffFactor = Math.Clamp(backoffFactor, 1.1f, 5f);
        _quickRecoverySeconds = quickRecoverySeconds;
        Log($"Mode : {mode}");
        // Runs on the caller until its first real wait: without a local network, the first status
        // is already published when Initialize returns.
        ProbeForeverAsync(_disposed.Token).Forget();
    }

    public void Dispose() => _disposed.Cancel();

    private static void Log(string line) => MyDebug.Info($"[Connectivity] {line}");

    private static async Task<bool> AnyAnswersAsync(IReadOnlyList<string> urls, CancellationToken cancellation)
    {
        // The first success ends the search, so put the sites likeliest to answer first. Each
        // silent site can cost the full timeout: four of them take up to 12 seconds.
        foreach (string url in urls)
        {
            if ((await App.Current.Http.HeadAsync(url, ProbeTimeout, cancellation)).IsSuccess)
                return true;
        }

        return false;
    }

    private async Task ProbeForeverAsync(CancellationToken cancellation)
    {
        while (true)
        {
            // Must be read before Publish overwrites the status, or a reconnection could not be
            // told from a lasting connection.
            bool wasConnected = ConnectToAnyNetwork;
            Publish(await CheckAsync(cancellation));
            AdjustInterval(wasConnected);
            await Wait.Seconds(_intervalSeconds, cancellation);
        }
    }

    private async Task<NetworkStatus> CheckAsync(CancellationToken cancellation)
    {
        if (!AvailableLocalNetwork)
            return NetworkStatus.NoNetwork;

        bool domestic = await AnyAnswersAsync(_domesticUrls, cancellation);
        bool international = await AnyAnswersAsync(_internationalUrls, cancellation);
        return (domestic, international) switch
        {
            (true, true) => NetworkStatus.FullAccess,
            (true, false) => NetworkStatus.DomesticOnly,
            (false, true) => NetworkStatus.InternationalOnly,
            _ => NetworkStatus.NoInternet,
        };
    }

    private void Publish(NetworkStatus status)
    {
        // Set before the status changes, so that observers told of the first result already see it
        // as checked, and set even if the status stays the same.
        FirstChecked = true;
        if (status == _status.Value)
            return;

        // R3 hands an observer's exception to its error handler: the other observers are still told, and the probing goes on.
        _status.Value = status;
        Log($"Status Changed → {status}");
    }

    private void AdjustInterval(bool wasConnected)
    {
        float previous = _intervalSeconds;
        _consecutiveFailures = ConnectToAnyNetwork ? 0 : _consecutiveFailures + 1;
        if (!ConnectToAnyNetwork)
        {
            // With base 5, factor 2 and maximum 60, failures in a row give waits of 10, 20, 40 and
            // then 60 seconds. The cap also catches a power that has grown to infinity.
            _intervalSeconds = Math.Min(_maxIntervalSeconds, _baseIntervalSeconds * MathF.Pow(_backoffFactor, _consecutiveFailures));
            if (_intervalSeconds != previous)
                Log($"Backoff ↑ (fail x{_consecutiveFailures}) → interval = {_intervalSeconds:0.###}s");
        }
        else if (!wasConnected)
        {
            // Holds for one wait after the connection returns, to confirm it soon; the next
            // success restores the base. The first successful round counts as a return too.
            _intervalSeconds = Math.Min(_quickRecoverySeconds, _baseIntervalSeconds);
            Log($"Quick Recovery → interval = {_intervalSeconds:0.###}s");
        }
        else if (previous != _baseIntervalSeconds)
        {
            _intervalSeconds = _baseIntervalSeconds;
            Log($"Backoff reset → interval = {_intervalSeconds:0.###}s");
        }
    }
}
