/*
 * Parses a received link in steps: check that it is absolute, read its parameters, follow one
 * nested link, then derive target and campaign. Query and fragment feed one dictionary that
 * ignores the case of keys. The key lists at the top decide which parameter is taken when several
 * are present.
 */
using System.Diagnostics.CodeAnalysis;
using static Quorvanta.Core.Tracking.AnalyticsText;
using Parameters = System.Collections.Generic.Dictionary<string, string>;

namespace Quorvanta.Core.DeepLinks;

/// <summary>Turns any text into a link's record, or refuses it. It never throws.</summary>
public static class DeepLinkParser
{
    /// <summary>
    /// The order is the precedence: First goes through these names, not through the link, and skips
    /// blank values.
    /// </summary>
    private static readonly string[] NestedLinkKeys = ["deep_link", "deeplink", "_dl", "_ddl", "link", "url"];
    private static readonly string[] TargetKeys = ["target", "route", "screen", "destination", "deeplink_target"];
    private static readonly string[] CampaignKeys = ["campaign_id", "campaign", "utm_campaign"];

    public static bool TryParse(RawDeepLink raw, [NotNullWhen(true)] out DeepLinkData? data)
    {
        data = null;
        string text = raw.Url?.Trim() ?? "";
        if (Absolute(text) is not { } uri)
            return false;

        // Link shorteners wrap the real link in a parameter. One level is followed, and its parameters win.
        Parameters parameters = ParseParameters(uri);
        if (Absolute(First(parameters, NestedLinkKeys)) is { } nested)
        {
            uri = nested;
            // Outer parameters that the nested link does not name remain, so a campaign given only
            // on the wrapper is kept.
            foreach ((string key, string value) in ParseParameters(nested))
                parameters[key] = value;
        }

        data = new DeepLinkData(
            uri,
            text,
            NormalizeToken(ResolveTarget(uri, parameters)),
            NormalizeToken(raw.Source),
            NormalizeToken(raw.Provider),
            raw.IsDeferred,
            First(parameters, CampaignKeys) is { } campaign ? NormalizeToken(campaign, maxLength: IdLength) : null,
            parameters);
        return true;
    }

    /// <summary>It must name its scheme itself: on Linux, "/levels/12" would pass for a link to a file.</summary>
    private static Uri? Absolute(string? text)
    {
        try
        {
            return Uri.TryCreate(text, UriKind.Absolute, out Uri? uri)
                && text.TrimStart().StartsWith(uri.Scheme + ":", StringComparison.OrdinalIgnoreCase) ? uri : null;
        }
        catch (IndexOutOfRangeException)
        {
            return null; // .NET stumbles over "//" before an invisible mark of the writing direction.
        }
    }

    private static Parameters ParseParameters(Uri uri)
    {
        var parameters = new Parameters(StringComparer.OrdinalIgnoreCase);
        AddQuery(uri.Query, parameters);
        // For "#/shop?id=5" only "id=5" is read. Without a question mark the index is -1, the
        // slice starts at 0 and the whole fragment is read. Coming second, the fragment wins over
        // the query.
        AddQuery(uri.Fragment[(uri.Fragment.IndexOf('?') + 1)..], parameters);
        return parameters;
    }

    private static void AddQuery(string query, Parameters parameters)
    {
        // Splitting into at most two pieces keeps later equals signs: "a=b=c" gives "b=c". A bare
        // "flag" gets an empty value, and a repeated key keeps its last one.
        foreach (string[] pair in query.TrimStart('?', '#').Split('&').Select(piece => piece.Split('=', 2)))
        {
            if (Decode(pair[0]) is var key && !string.IsNullOrWhiteSpace(key))
                parameters[key] = pair is [_, var value] ? Decode(value) : "";
        }
    }

    /// <summary>
    /// The plus is replaced before unescaping, so an escaped "%2B" still ends up as a real plus.
    /// </summary>
    private static string Decode(string value) => Uri.UnescapeDataString(value.Replace('+', ' '));

    private static string? First(Parameters parameters, string[] keys) =>
        keys.Select(parameters.GetValueOrDefault).FirstOrDefault(value => !string.IsNullOrWhiteSpace(value));

    private static string ResolveTarget(Uri uri, Parameters parameters)
    {
        if (First(parameters, TargetKeys) is { } named)
            return named;

        // A custom scheme names its target in the host, so "shop" is taken there. On the web the
        // host is just the site, so the path decides.
        string? host = string.IsNullOrWhiteSpace(uri.Host) ? null : uri.Host;
        if (host is not null && uri.Scheme is not ("http" or "https"))
            return host;

        string path = uri.AbsolutePath.Trim('/');
        // The path "levels/12" gives "levels"; an empty path falls back to the host, and without a
        // host to "root".
        return string.IsNullOrWhiteSpace(path) ? host ?? "root" : path.Split('/')[0];
    }
}
