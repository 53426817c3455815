/*
 * Stands in for the desktop in headless runs: links and pictures are kept for the test to read,
 * and settable properties decide what the game is told.
 */
using Quorvanta.Desktop;

namespace Quorvanta.Headless;

/// <summary>A system that only remembers what it was asked.</summary>
public sealed class FakePlatform : IPlatform
{
    public List<string> OpenedUrls { get; } = [];
    public bool TakesLinks { get; set; } = true;
    public string ClipboardText { get; set; } = "";
    public byte[]? ClipboardPicture { get; private set; }
    public string PicturesFolder { get; set; } = "";
    public FakeNotifications Notifications { get; } = new();

    /// <summary>
    /// Explicit, so that tests see the fake's own members through the property above.
    /// </summary>
    INotificationCentre IPlatform.Notifications => Notifications;

    public void Wake()
    {
    }

    public Task<bool> OpenUrlAsync(string url)
    {
        // A link that SafeLink cannot parse is refused and not recorded. One refused through
        // TakesLinks still is.
        if (SafeLink.Parse(url) is null)
            return Task.FromResult(false);
        OpenedUrls.Add(url);
        return Task.FromResult(TakesLinks);
    }

    public bool CopyPicture(byte[] png)
    {
        ClipboardPicture = png;
        return true;
    }
}
