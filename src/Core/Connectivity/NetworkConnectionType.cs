namespace Quorvanta.Core.Connectivity;

/// <summary>Which lists of addresses are probed.</summary>
public enum NetworkConnectionType
{
    /// <summary>The configuration does not say; both lists are probed.</summary>
    Automatic,
    Domestic,
    International,
    Both,
}
