/*
 * Turns an ad service's HTTP answers into callbacks. CheckKey and Load start a request and hand
 * its task to Answer, which reports either the result or the error's message. A load takes two
 * requests, one for the offer and one for its picture, and then works out the picture's colours in
 * the background. Key and HasConsent are read as each address is built, so they must be set before
 * the call.
 */
using System.Net;
using System.Text.Json;
using Quorvanta.Engine.Net;
using Quorvanta.Game.Ads.Showing;
using SkiaSharp;

namespace Quorvanta.Game.Ads.Networks;

/// <summary>How a network talks to its ad service. Every answer comes on the main thread, in a later frame.</summary>
internal sealed class AdServerClient(string address)
{
    private const double LongestAdSeconds = 120;

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(20);

    public string Key { get; set; } = "";

    /// <summary>Until the network is told otherwise, the player has agreed to nothing.</summary>
    public bool HasConsent { get; set; }

    /// <summary>
    /// The answer's body is ignored: any success but 204 (No Content) accepts the key.
    /// </summary>
    public void CheckKey(Action onAccepted, Action<string> onFailure) =>
        Answer(GetAsync(AddressOf("start", "")), _ => onAccepted(), onFailure).Forget();

    public void Load(AdTypeEnum type, string placement, Action<Creative> onLoaded, Action<string> onFailure) =>
        Answer(LoadAsync(type, placement), onLoaded, onFailure).Forget();

    private static async Task Answer<T>(Task<T> work, Action<T> onSuccess, Action<string> onFailure)
    {
        T result;
        try
        {
            // Even a task that has already failed or finished is reported only after the caller
            // has returned.
            await Task.Yield();
            result = await work;
        }
        catch (Exception e)
        {
            // Whatever the service has sent, the adapter must get its answer: it waits without a time-out.
            onFailure(e.Message);
            return;
        }

        // Stands outside the try, so an exception from the success callback does not set off the
        // failure callback as well.
        onSuccess(result);
    }

    private static async Task<byte[]> GetAsync(string url)
    {
        if (!App.Current.IsNetworkReachable)
            throw new HttpRequestException("No network");
        HttpResult answer = await App.Current.Http.GetAsync(url, Timeout);
        // Status 204 is a success without a body, and is turned into the failure "No ad".
        if (answer is { IsSuccess: true, StatusCode: not (int)HttpStatusCode.NoContent })
            return answer.Body;
        throw new HttpRequestException(answer.IsSuccess ? "No ad" : answer.Error);
    }

    /// <summary>
    /// The query is appended after the key, so it must be empty or begin with "&amp;".
    /// </summary>
    private string AddressOf(string call, string query) => $"{address.TrimEnd('/')}/{call}?key={Uri.EscapeDataString(Key)}{query}";

    private async Task<Creative> LoadAsync(AdTypeEnum type, string placement)
    {
        string query = $"&format={type}&placement={Uri.EscapeDataString(placement)}&consent={(HasConsent ? 1 : 0)}";
        using var offer = JsonDocument.Parse(await GetAsync(AddressOf("next", query)));
        JsonElement ad = offer.RootElement;
        double seconds = ad.GetProperty("seconds").GetDouble();
        // 120 passes, 0 and 121 do not; a banner's seconds are not checked. A missing property
        // throws as well, and Answer reports it as a failed load.
        if (type != AdTypeEnum.Banner && seconds is not (> 0 and <= LongestAdSeconds))
            throw new HttpRequestException($"An ad of {seconds} seconds");

        byte[] picture = await GetAsync(ad.GetProperty("picture").GetString() ?? "");
        // Null means that the picture cannot be read, so the load fails here and not when the ad
        // is shown.
        SKColor[] colours = await App.Current.RunInBackground(() => Creative.ColoursOf(picture))
            ?? throw new HttpRequestException("The ad's picture cannot be read");
        return new Creative(picture, colours, seconds, ad.GetProperty("link").GetString() ?? "");
    }
}
