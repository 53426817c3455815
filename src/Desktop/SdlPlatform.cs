/*
 * Gives the game the system's clipboard, links, pictures folder and notifications, and lets other
 * threads wake the window loop. Wake pushes a user event that ends the loop's wait, and the loop
 * answers with NoteWoken; one lock guards the flags they share.
 */
using SDL;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

internal sealed unsafe class SdlPlatform(INotificationCentre notifications) : IPlatform
{
    private readonly Lock _waking = new();
    private bool _isWakePending;
    private bool _isClosed;

    public string ClipboardText
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public INotificationCentre Notifications => notifications;

    /// <summary>
    /// The path is returned even if the folder does not exist.
    /// </summary>
    public string PicturesFolder =>
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    public bool CopyPicture(byte[] png) => SdlClipboard.SetPng(png);

    public Task<bool> OpenUrlAsync(string url) =>
        SafeLink.Parse(url) is not { } link ? Task.FromResult(false)
        : OperatingSystem.IsLinux() ? Task.Run(() => LinuxDesktop.TryOpen(link, "xdg-open"))
        : Task.FromResult<bool>(SDL_OpenURL(link.AbsoluteUri));

    public void Wake()
    {
        lock (_waking)
        {
            if (_isWakePending || _isClosed)
                return;
            var wake = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
            // At most one wake-up is pending at a time. If the push fails, the flag stays false
            // and the next call tries again.
            _isWakePending = SDL_PushEvent(&wake);
        }
    }

    public void NoteWoken()
    {
        lock (_waking)
            _isWakePending = false;
    }

    /// <summary>Background work may still end after SDL has.</summary>
    public void Close()
    {
        lock (_waking)
            _isClosed = true;
    }
}
