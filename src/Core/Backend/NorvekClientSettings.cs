/*
 * Holds the backend settings as raw text and turns them into a tidied NorvekClientConfiguration.
 * Load reads them, or answers null when the backend is off; NorvekClientOwner.Acquire then calls
 * CreateConfiguration, which checks, trims and limits them.
 */
using Quorvanta.Backend;

namespace Quorvanta.Core.Backend;

/// <summary>The "Backend" section of the settings, as it was written.</summary>
public sealed record NorvekClientSettings
{
    private const int DefaultQueuedEvents = 10_000;

    public string ApiBaseUrl { get; init; } = "";
    public string? PublishableKey { get; init; }
    public string? MarketCountry { get; init; } = "IR";
    public string? Store { get; init; }
    public bool DevMode { get; init; } = true;
    public int MaximumQueuedEvents { get; init; } = DefaultQueuedEvents;

    /// <summary>A first look only. The client checks more strictly, so acquiring it may still fail.</summary>
    public bool HasValidConfiguration =>
        Uri.TryCreate(ApiBaseUrl, UriKind.Absolute, out Uri? address) && address.Scheme is "https" or "http"
        && NormalizeOptional(PublishableKey)?.StartsWith(NorvekOptions.KeyMarker, StringComparison.Ordinal) == true;

    /// <summary>Null unless "Backend.Enabled" is set.</summary>
    public static NorvekClientSettings? Load(Settings settings) => !settings.GetBool("Backend.Enabled") ? null : new()
    {
        ApiBaseUrl = settings.Get("Backend.ApiBaseUrl"),
        PublishableKey = settings.Get("Backend.PublishableKey"),
        MarketCountry = settings.Get("Backend.MarketCountry"),
        Store = settings.Get("Backend.Store"),
        DevMode = settings.GetBool("Backend.DevMode", defaultValue: true),
        MaximumQueuedEvents = settings.GetInt("Backend.MaximumQueuedEvents", DefaultQueuedEvents),
    };

    /// <summary>
    /// The check comes first, so PublishableKey cannot be null past it. A development build is in
    /// DevMode even if the setting says false; a queue limit of 0 becomes 1, and one of 60,000
    /// becomes 50,000.
    /// </summary>
    public NorvekClientConfiguration CreateConfiguration() => HasValidConfiguration
        ? new NorvekClientConfiguration(
            ApiBaseUrl.Trim(), PublishableKey!.Trim(), NormalizeOptional(MarketCountry), NormalizeOptional(Store), App.Current.Version,
            DevMode || App.Current.IsDevelopmentBuild, Math.Clamp(MaximumQueuedEvents, 1, 50_000))
        : throw new InvalidOperationException("Norvek client settings are incomplete or invalid.");

    /// <summary>
    /// Blank and missing count as the same: "  " gives null, " IR " gives "IR". NorvekClientOwner
    /// passes user ids through it too, so a blank id is treated as none.
    /// </summary>
    internal static string? NormalizeOptional(string? text) => string.IsNullOrWhiteSpace(text) ? null : text.Trim();
}
