namespace Quorvanta.Desktop;

/// <summary>Links come from servers and messages too; the system must never be handed a file, a program or an option through one.</summary>
public static class SafeLink
{
    private static readonly string[] Schemes = ["http", "https", "mailto", "market", "bazaar", "myket", "itms-apps"];

    /// <returns>Null for what may not be opened.</returns>
    public static Uri? Parse(string url) =>
        !url.Any(char.IsControl) && Uri.TryCreate(url, UriKind.Absolute, out Uri? link) && Schemes.Contains(link.Scheme) ? link : null;
}
