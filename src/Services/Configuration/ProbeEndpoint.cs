using System.Net;

namespace Quorvanta.Services.Configuration;

/// <summary>The web sites that the game asks to learn whether the internet answers.</summary>
public sealed class ProbeEndpoint : IEndpoint
{
    public Route Route { get; } = new("*.probe.example", "/");

    public ServiceResponse Answer(ServiceRequest request) => ServiceResponse.Empty(HttpStatusCode.OK);
}
