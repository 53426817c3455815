using System.Security.Cryptography;
using System.Text;
using Quorvanta.Engine.Net;
using Quorvanta.Engine.Storage;
using SkiaSharp;

namespace Quorvanta.Core.Utilities;

/// <summary>Downloaded pictures, kept on the device. Nothing expires: a new picture needs a new address.</summary>
public static class ImageCache
{
    private const string FolderName = "images";
    private const double SecondsBetweenTries = 300;

    private static readonly TimeSpan Timeout = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Null when there is no picture to be had. While its server cannot be reached or is in trouble, it is asked again every few minutes,
    /// and when the network is back. The caller disposes the picture, which is decoded off the main thread.
    /// </summary>
    public static async Task<SKImage?> LoadAsync(string? url, bool useCache, CancellationToken cancel = default)
    {
        if (GetLocalPath(url) is not { } path)
            return null;
        if (useCache && await App.Current.RunInBackground(() => TryLoadFromLocal(path)) is { } cached)
            return cached;

        HttpResult answer;
        while (!(answer = await App.Current.Http.GetAsync(url!, Timeout, cancel)).IsSuccess)
        {
            MyDebug.Verbose($"Image download failed. Error: {answer.Error}, URL: {url}");
            if (answer.StatusCode is > 0 and < 500)
                return null;
            await WaitForNextTryAsync(cancel);
        }

        return await App.Current.RunInBackground(() =>
        {
            SKImage? picture = ForeignPicture.Decode(answer.Body);
            if (useCache && picture is not null)
                TrySaveToCache(path, answer.Body);
            return picture;
        });
    }

    /// <summary>Makes sure that the file is on the device.</summary>
    public static async Task<bool> CacheAsync(string? url, CancellationToken cancel = default)
    {
        if (GetLocalPath(url) is not { } path)
            return false;
        if (File.Exists(path))
            return true;

        HttpResult answer = await App.Current.Http.GetAsync(url!, Timeout, cancel);
        if (!answer.IsSuccess)
            MyDebug.Verbose($"Image cache download failed. Error: {answer.Error}, URL: {url}");
        return answer.IsSuccess && TrySaveToCache(path, answer.Body);
    }

    public static bool Exists(string? url) => File.Exists(GetLocalPath(url));

    public static bool Remove(string? url) =>
        GetLocalPath(url) is { } path && File.Exists(path) && TryOnFile(path, "remove image cache", () => File.Delete(path));

    /// <summary>Null for what is no address on the web.</summary>
    public static string? GetLocalPath(string? url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out Uri? address) || address.Scheme is not ("http" or "https"))
            return null;

        string name = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(address.AbsoluteUri)));
        return Path.Combine(App.Current.DataFolder, FolderName, name);
    }

    private static async Task WaitForNextTryAsync(CancellationToken cancel)
    {
        GameTime time = App.Current.Time;
        double due = time.RealNow + SecondsBetweenTries;
        var network = App.Service<IInternetConnectivityService>();
        await Wait.Until(() => network.FirstChecked, cancel);

        // With a network the server itself has failed, and is left alone for the whole time.
        bool wasOffline = !network.ConnectToAnyNetwork;
        await Wait.Until(() => time.RealNow >= due || (wasOffline && network.ConnectToAnyNetwork), cancel);
    }

    private static SKImage? TryLoadFromLocal(string path)
    {
        byte[] bytes = [];
        return File.Exists(path) && TryOnFile(path, "load cached image", () => bytes = File.ReadAllBytes(path))
            ? ForeignPicture.Decode(bytes)
            : null;
    }

    private static bool TrySaveToCache(string path, byte[] bytes) =>
        bytes.Length > 0 && TryOnFile(path, "save image cache", () => AtomicFile.Write(path, bytes));

    private static bool TryOnFile(string path, string purpose, Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.Verbose($"Failed to {purpose}. Path: {path}, Exception: {e}");
            return false;
        }
    }
}
