using System.ComponentModel;
using System.Diagnostics;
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

    public string PicturesFolder =>
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    public bool CopyPicture(byte[] png) => SdlClipboard.SetPng(png);

    public bool OpenUrl(string url) => SafeLink.Parse(url) is { } link && HasHandler(link.Scheme) && SDL_OpenURL(link.AbsoluteUri);

    public void Wake()
    {
        lock (_waking)
        {
            if (_isWakePending || _isClosed)
                return;
            var wake = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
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

    /// <summary>On Linux SDL says yes as soon as the opener has started, but a caller must learn that no store is installed.</summary>
    private static bool HasHandler(string scheme)
    {
        if (!OperatingSystem.IsLinux() || scheme is "http" or "https")
            return true;

        try
        {
            using Process query = Process.Start(new ProcessStartInfo("xdg-mime", ["query", "default", $"x-scheme-handler/{scheme}"])
            {
                RedirectStandardOutput = true,
            })!;
            return query.WaitForExit(TimeSpan.FromSeconds(1)) && query.StandardOutput.ReadToEnd().Trim().Length > 0;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
