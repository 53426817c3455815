namespace Quorvanta.Game.Account;

public static class GoogleAccountUi
{
    /// <summary>A domestic network alone does not reach Google. Before the first probes have ended, a request finds out.</summary>
    public static bool HasGoogleInternet(IInternetConnectivityService connectivity) =>
        !connectivity.FirstChecked || connectivity.Status.CurrentValue is NetworkStatus.InternationalOnly or NetworkStatus.FullAccess;
}
