namespace Quorvanta.Core.Connectivity;

public static class NetworkUtility
{
    /// <summary>A GET whose answer matters only as success or failure, such as the count of a banner's impression.</summary>
    public static void SendGetRequest(string url, Action? onSuccess = null, Action? onFailure = null) =>
        SendAsync(url, onSuccess, onFailure).Forget();

    private static async Task SendAsync(string url, Action? onSuccess, Action? onFailure)
    {
        bool isSuccess = (await App.Current.Http.GetAsync(url, Timeout.InfiniteTimeSpan)).IsSuccess;
        (isSuccess ? onSuccess : onFailure)?.Invoke();
    }
}
