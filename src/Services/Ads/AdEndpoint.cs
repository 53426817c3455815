/*
 * Answers the start and next requests of ad networks from settings and a fixed list of
 * advertisers. Answer checks the path, then the network's key, then format and placement, and each
 * failure ends the request with its own status; only a request that passes them all gets a
 * creative.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Ads;

/// <summary>
/// The ad service of both networks. It knows the keys and placements of the settings under "Ads.", hands out its creatives in turn,
/// and has none for a network whose setting "SoldOut" is true.
/// </summary>
public sealed class AdEndpoint(ServiceContext context) : IEndpoint
{
    private static readonly string[] Advertisers = ["tea-house", "kite-maker", "flower-seeds"];

    /// <summary>
    /// Shared by all networks and advanced by every format but banners: 0, 1 and 2 give the three
    /// advertisers in order, and 3 starts again with the first.
    /// </summary>
    private int _served;

    public Route Route { get; } = new("ads.*", "/ads/*");

    public ServiceResponse Answer(ServiceRequest request)
    {
        // The leading slash yields the empty first part, so "/ads/x/next" splits into four.
        if (request.Address.AbsolutePath.Split('/') is not ["", "ads", string network, "start" or "next"] path)
            return ServiceResponse.Empty(HttpStatusCode.NotFound);
        if (!IsKnown(network, "Key", request.Query("key")))
            return ServiceResponse.Empty(HttpStatusCode.Unauthorized);
        if (path[^1] == "start")
            return ServiceResponse.Json("{}");

        string? format = request.Query("format");
        if (format is not ("Rewarded" or "Interstitial" or "Banner") || !IsKnown(network, format, request.Query("placement")))
            return ServiceResponse.Empty(HttpStatusCode.NotFound);
        // A missing or unreadable setting counts as not sold out.
        if (bool.TryParse(context.Setting($"Ads.{network}.SoldOut"), out bool isSoldOut) && isSoldOut)
            return ServiceResponse.Empty(HttpStatusCode.NoContent);

        string advertiser = format == "Banner" ? "kite-maker" : Advertisers[_served++ % Advertisers.Length];
        return ServiceResponse.Json(new JsonObject
        {
            ["picture"] = new Uri(request.Address, $"/pictures/ads/ad-{(format == "Banner" ? "banner" : advertiser)}.webp").AbsoluteUri,
            ["seconds"] = format switch { "Rewarded" => 10, "Interstitial" => 3, _ => 0 },
            ["link"] = $"https://{advertiser}.example/",
        }.ToJsonString());
    }

    private bool IsKnown(string network, string setting, string? value) =>
        !string.IsNullOrEmpty(value) && value == context.Setting($"Ads.{network}.{setting}");
}
