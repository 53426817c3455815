namespace Quorvanta.Core.Connectivity;

public enum NetworkStatus
{
    /// <summary>The device has no network at all, or nothing has been probed yet.</summary>
    NoNetwork,

    /// <summary>There is a network, but no probed site answers.</summary>
    NoInternet,
    DomesticOnly,
    InternationalOnly,
    FullAccess,
}
