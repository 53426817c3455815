using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Core.Configuration;

/// <summary>
/// Chooses the server host: the domestic one in Iran; elsewhere one generated for the month, for as long as it has not failed
/// as often as the configuration allows, and then the international one.
/// </summary>
public static class WebsiteFinder
{
    public const string IranCountryCode = "IR";

    private const string LabelDigits = "0123456789abcdefghijklmnopqrstuvwxyz";
    private const int LabelLength = 12;
    private const int DaysBetweenRefreshes = 7;

    /// <summary>Whether the last <see cref="FindBareServerUrl"/> chose the generated host. Only its failures are counted.</summary>
    public static bool UsingGeneratedUrl => App.Shared<State>().UsingGeneratedUrl;

    public static bool AmILocatedInIrNow => Prefs.IsIranian || RemoteConfigController.Instance.RealTimeCountryCode == IranCountryCode;

    private static int FailureLimit => RemoteConfigController.Instance.ForcedRemoteConfigSetting.GeneratedURLFailureCountLimit;

    private static DateTime Today => TimeController.GetCurrentTime(DateTimeKind.Local);

    /// <summary>The host to use now, without scheme or "www."; empty when the settings name none.</summary>
    public static string FindBareServerUrl()
    {
        App.Shared<State>().UsingGeneratedUrl = CanUseMonthlyUrl();
        return UsingGeneratedUrl
            ? GetUrlForMonth(Today.Year, Today.Month)
            : HostOf(App.Current.Settings.Get(AmILocatedInIrNow ? "Hosts.Domestic" : "Hosts.International"));
    }

    /// <summary>For a setting that may have been written as an address.</summary>
    public static string HostOf(string setting) => MakeUrlBare(setting.Trim().TrimEnd('/'));

    public static string AddHttpsToUrl(string url) => "https://" + MakeUrlBare(url);

    public static string MakeUrlBare(string url)
    {
        foreach (string prefix in (ReadOnlySpan<string>)["https://", "http://", "www."])
            url = url.StartsWith(prefix, StringComparison.Ordinal) ? url[prefix.Length..] : url;
        return url;
    }

    public static void RecordGeneratedFailure()
    {
        if (UsingGeneratedUrl)
            Prefs.GeneratedURLFailureCount++;
    }

    public static void RefreshGeneratedFailure()
    {
        if (!UsingGeneratedUrl)
            return;

        Prefs.LastURLRefreshDate = Today.Day;
        Prefs.GeneratedURLFailureCount = 0;
    }

    public static string GetUrlForMonth(int year, int month) =>
        GenerateWebsite(Fingerprint($"{year}{month}{App.Current.Settings.Get("Hosts.MonthlySalt")}"));

    public static string GetDebugInfo() => string.Join(
        '\n',
        $"Current Month: {Today.Year}-{Today.Month:D2}",
        $"Current URL: {GetUrlForMonth(Today.Year, Today.Month)}",
        $"Failure Count: {Prefs.GeneratedURLFailureCount}",
        $"Failure Limit: {FailureLimit}",
        $"Can Use Monthly: {CanUseMonthlyUrl()}",
        $"Using Generated: {UsingGeneratedUrl}",
        $"Is Iranian: {AmILocatedInIrNow}");

    /// <summary>The last eight bytes of the text's SHA-256.</summary>
    internal static ulong Fingerprint(string text) =>
        BinaryPrimitives.ReadUInt64BigEndian(SHA256.HashData(Encoding.UTF8.GetBytes(text)).AsSpan(^sizeof(ulong)..));

    /// <summary>Base 36, least significant digit first: the operator registers the hosts by the same rule.</summary>
    internal static string GenerateWebsite(ulong fingerprint)
    {
        string label = "";
        for (; fingerprint != 0; fingerprint /= (ulong)LabelDigits.Length)
            label += LabelDigits[(int)(fingerprint % (ulong)LabelDigits.Length)];
        return label.PadLeft(LabelLength, '0')[^LabelLength..] + ".com";
    }

    private static bool CanUseMonthlyUrl()
    {
        DateTime today = Today;
        bool isCountedMonth = Prefs.LastGeneratedUrlMonth == today.Month && Prefs.LastGeneratedUrlYear == today.Year;
        if (isCountedMonth && today.Day % DaysBetweenRefreshes == 0 && Prefs.LastURLRefreshDate != today.Day)
            RefreshGeneratedFailure();
        if (AmILocatedInIrNow)
            return false;

        if (!isCountedMonth)
        {
            Prefs.GeneratedURLFailureCount = 0;
            Prefs.LastGeneratedUrlMonth = today.Month;
            Prefs.LastGeneratedUrlYear = today.Year;
            MyDebug.Verbose($"Reset URL failures for new month: {today.Year}-{today.Month:D2}");
        }

        return Prefs.GeneratedURLFailureCount < FailureLimit;
    }

    private sealed class State
    {
        public bool UsingGeneratedUrl { get; set; }
    }
}
