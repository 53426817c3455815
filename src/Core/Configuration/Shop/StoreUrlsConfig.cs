namespace Quorvanta.Core.Configuration;

public sealed class StoreUrlsConfig
{
    /// <summary>The base address of the web API.</summary>
    public string? Api { get; set; }

    /// <summary>The path of the word telemetry under <see cref="Api"/>.</summary>
    public string? DataLake { get; set; }
}
