/*
 * Keeps two address lists and a status text that decides which of them count.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The addresses that tell whether the internet answers.</summary>
public sealed record NetworkConfig
{
    public string NetworkStatus { get; set; } = "";
    public List<string> DomesticUrls { get; set; } = [];
    public List<string> InternationalUrls { get; set; } = [];

    /// <summary>
    /// The match is exact, so "both", like an empty or unknown text, gives Automatic.
    /// RemoteConfigRules.IsNetworkConfigValid then looks through both lists.
    /// </summary>
    public NetworkConnectionType ConnectionType() => NetworkStatus switch
    {
        "Both" => NetworkConnectionType.Both,
        "Domestic" => NetworkConnectionType.Domestic,
        "International" => NetworkConnectionType.International,
        _ => NetworkConnectionType.Automatic,
    };
}
