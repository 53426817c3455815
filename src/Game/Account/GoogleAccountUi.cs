namespace Quorvanta.Game.Account;

public static class GoogleAccountUi
{
    /// <summary>A domestic network alone does not reach Google.</summary>
    public static bool HasGoogleInternet(IInternetConnectivityService connectivity) =>
        connectivity.FirstChecked && connectivity.Status.CurrentValue is NetworkStatus.InternationalOnly or NetworkStatus.FullAccess;
}
