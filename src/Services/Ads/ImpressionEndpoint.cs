/*
 * Adds one to a banner's stored count on each request, taking the banner's name from the last
 * segment of the address.
 */
using System.Net;

namespace Quorvanta.Services.Ads;

/// <summary>Counts how often each house banner has been seen.</summary>
public sealed class ImpressionEndpoint(ServiceContext context) : IEndpoint
{
    private const string Shelf = "impressions";

    public Route Route { get; } = new("ads.*", "/impressions/*");

    /// <summary>
    /// A banner without a readable count starts from 0, so its first request stores 1.
    /// </summary>
    public int CountOf(string banner) => int.TryParse(context.Store.Get(Shelf, banner), out int count) ? count : 0;

    public ServiceResponse Answer(ServiceRequest request)
    {
        string banner = request.Address.Segments[^1];
        context.Store.Set(Shelf, banner, (CountOf(banner) + 1).ToString());
        return ServiceResponse.Empty(HttpStatusCode.NoContent);
    }
}
