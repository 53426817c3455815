using System.Net;

namespace Quorvanta.Services.Ads;

/// <summary>Serves the pictures of ads and house banners from the game's own.</summary>
public sealed class PictureEndpoint(ServiceContext context) : IEndpoint
{
    public Route Route { get; } = new("ads.*", "/pictures/*.webp");

    public ServiceResponse Answer(ServiceRequest request)
    {
        // Only plain names may become part of a path.
        string[] names = request.Address.AbsolutePath[1..^".webp".Length].Split('/');
        string path = Path.Combine([context.ContentFolder, .. names]) + ".webp";
        return names.All(name => name.All(c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_')) && File.Exists(path)
            ? new ServiceResponse(HttpStatusCode.OK, File.ReadAllBytes(path), "image/webp")
            : ServiceResponse.Empty(HttpStatusCode.NotFound);
    }
}
