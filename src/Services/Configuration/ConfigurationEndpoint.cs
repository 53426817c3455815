using System.Net;

namespace Quorvanta.Services.Configuration;

/// <summary>The configuration server. Its sample document switches on what the game's built-in one leaves empty.</summary>
public sealed class ConfigurationEndpoint(ServiceContext context) : IEndpoint
{
    private readonly TokenVerifier _tokens = new(context);

    public Route Route { get; } = new("*", "/remoteconfig/fetch");

    /// <summary>What a correctly signed request is given.</summary>
    public string Document
    {
        get => field ??= ReadSample();
        set;
    }

    public ServiceResponse Answer(ServiceRequest request) =>
        _tokens.Verify(request.Query("data")) is null ? ServiceResponse.Empty(HttpStatusCode.Unauthorized) : ServiceResponse.Json(Document);

    private static string ReadSample()
    {
        using var reader = new StreamReader(typeof(ConfigurationEndpoint).Assembly.GetManifestResourceStream("sample.json")!);
        return reader.ReadToEnd();
    }
}
