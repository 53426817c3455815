namespace Quorvanta.Core.DeepLinks;

/// <summary>A link as its provider received it.</summary>
/// <param name="IsDeferred">It led to the installation, and was handed in afterwards.</param>
public readonly record struct RawDeepLink(string? Url, string? Source, string? Provider, bool IsDeferred = false);

/// <summary>A parsed link. Target, source, provider and campaign are tokens that analytics can take as they are.</summary>
/// <param name="Uri">The nested link, where one was followed.</param>
/// <param name="RawUrl">Always the outer link.</param>
/// <param name="Parameters">Of query and fragment; the case of their keys does not count.</param>
public sealed record DeepLinkData(
    Uri Uri,
    string RawUrl,
    string Target,
    string Source,
    string Provider,
    bool IsDeferred,
    string? CampaignId,
    IReadOnlyDictionary<string, string> Parameters);
