namespace Quorvanta.Backend;

/// <summary>How a <see cref="NorvekClient"/> is set up. Its constructor enforces the ranges given here.</summary>
public sealed record NorvekOptions(string BaseUrl, string PublishableKey)
{
    /// <summary>What every publishable key begins with, before the name of its environment.</summary>
    public const string KeyMarker = "pk_";

    /// <summary>A finite, acyclic JSON object. Like the four targeting values below, it is checked and never sent.</summary>
    public IReadOnlyDictionary<string, object?>? BundledDefaults { get; init; } = new JsonMap();

    public string? MarketCountry { get; init; }
    public string? Store { get; init; }
    public string? AppVersion { get; init; }
    public int? Build { get; init; }

    /// <summary>
    /// Hears the failures that no caller could act on. May be called on any thread, and with the client's lock held.
    /// Tracking from here can recurse without end: a full queue or a broken disk reports again.
    /// </summary>
    public Action<NorvekError>? ErrorListener { get; init; }

    /// <summary>1 to 50,000. Beyond it the oldest events are dropped.</summary>
    public int MaximumQueuedEvents { get; init; } = 10_000;

    /// <summary>Events per request, 1 to 500.</summary>
    public int BatchSize { get; init; } = 100;

    /// <summary>How long background delivery gathers events before it sends them.</summary>
    public TimeSpan FlushInterval { get; init; } = TimeSpan.FromSeconds(1);

    /// <summary>Attempts per request, 1 to 20.</summary>
    public int MaximumAttempts { get; init; } = 4;

    public TimeSpan RetryBaseDelay { get; init; } = TimeSpan.FromMilliseconds(500);

    /// <summary>The longest wait between two attempts of one request; not below the base delay.</summary>
    public TimeSpan RetryMaximumDelay { get; init; } = TimeSpan.FromSeconds(8);

    /// <summary>The longest wait between two background flushes; not below the base delay.</summary>
    public TimeSpan RecoveryMaximumDelay { get; init; } = TimeSpan.FromMinutes(5);

    /// <summary>0 to 1: the share by which a wait may be shorter or longer.</summary>
    public double RetryJitterRatio { get; init; } = 0.2;
}
