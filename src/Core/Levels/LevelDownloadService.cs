using System.Globalization;
using Quorvanta.Engine.Net;

namespace Quorvanta.Core.Levels;

/// <summary>Fetches the files of one language from the data host. A cancelled download is one that failed: the load goes on.</summary>
internal sealed class LevelDownloadService(string language, CancellationToken cancellation)
{
    private static readonly TimeSpan ListTimeout = TimeSpan.FromSeconds(4);
    private static readonly TimeSpan PackTimeout = TimeSpan.FromSeconds(6);

    public Task<HttpResult> DownloadListAsync() => DownloadAsync("LevelsInformation.txt", ListTimeout);

    public Task<HttpResult> DownloadPackAsync(LevelsAsset pack) => DownloadAsync(pack.ZipFileName, PackTimeout);

    private async Task<HttpResult> DownloadAsync(string fileName, TimeSpan timeout)
    {
        string baseUrl = LevelsInfoConfig.GetLevelsUrl().Replace("{0}", language, StringComparison.Ordinal);
        if (baseUrl.Length == 0)
            return Failure("No address is set for level downloads");

        // No two addresses alike, so that no cache on the way answers with an old file.
        string url = string.Create(CultureInfo.InvariantCulture, $"{baseUrl}{fileName}?p={App.Current.Chance.NextDouble():0.#########}");
        MyDebug.Verbose($"Starting levels download from {url}");
        try
        {
            return await App.Current.Http.GetAsync(url, timeout, cancellation);
        }
        catch (OperationCanceledException)
        {
            return Failure("Request aborted");
        }
    }

    private static HttpResult Failure(string error) => new(HttpOutcome.ConnectionError, 0, [], error);
}
