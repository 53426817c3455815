namespace Quorvanta.Shell;

/// <summary>Opens links in the player's other programs. Not every desktop has a browser or a mail program set up.</summary>
public static class Links
{
    extension(IUiManager uiManager)
    {
        /// <summary>Where nothing opens the link, its address is copied and a toast says so.</summary>
        /// <returns>Whether a program took the link.</returns>
        public async Task<bool> OpenLink(string url)
        {
            // A double click would open the page twice.
            UiPanel.IgnoreRepeatedClick();
            url = Complete(url.Trim());
            if (await App.Current.Platform.OpenUrlAsync(url))
                return true;

            if (AddressIn(url) is { } address)
            {
                App.Current.Platform.ClipboardText = address;
                uiManager.ShowAlertToast(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.AddressCopiedAlert)).Forget();
            }
            else
            {
                uiManager.Complain(LocalizeStringKey.Alert.GeneralProblemAlert);
            }
            return false;
        }
    }

    /// <summary>Whoever writes an address often leaves out its beginning.</summary>
    private static string Complete(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out _) ? url
        : url.Contains('@') && !url.Contains('/') ? $"mailto:{url}"
        : $"https://{url}";

    /// <summary>What a player can paste into a browser or a mail, or null.</summary>
    private static string? AddressIn(string url) => Uri.TryCreate(url, UriKind.Absolute, out Uri? link) ? link.Scheme switch
    {
        "http" or "https" => link.AbsoluteUri,
        "mailto" => link.GetComponents(UriComponents.UserInfo | UriComponents.Host, UriFormat.UriEscaped),
        _ => null,
    } : null;
}
