using SDL;
using SkiaSharp;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Quorvanta.Desktop;

/// <summary>Runs a game in its window: a frame, the pixels that changed, then a wait that costs nothing.</summary>
internal sealed class WindowLoop(App app, GameWindow window, SdlPlatform platform)
{
    private const string IconKey = "app-icon";

    private readonly WindowInput _input = new(app, window);
    private TimeSpan _frameDue;
    private bool _hasFocus = true;
    private bool _wasResized = true;
    private bool _wasExposed;

    private static TimeSpan Now => TimeSpan.FromTicks((long)(SDL_GetTicksNS() / 100));

    public int Run(Action onFirstFrame)
    {
        RunFrame();
        app.Console.Info("[Window] The first frame is shown.");
        onFirstFrame();
        SetIconAsync().Forget();
        while (app.ExitCode is null)
        {
            WaitForNextFrame();
            RunFrame();
        }
        return app.ExitCode.Value;
    }

    private void RunFrame()
    {
        bool hasNewPixels = _wasResized && window.FetchSurface();
        if (hasNewPixels)
        {
            _wasResized = false;
            app.Stage.Resize(window.PixelSize.Width, window.PixelSize.Height);
        }

        // Only here, not with each event: going full screen takes the focus away and gives it back in one breath.
        app.SetFocus(_hasFocus);
        app.RunFrame();
        _input.FollowScene();
        if (_wasResized || (app.IsPaused && !hasNewPixels))
            return;

        ReadOnlySpan<SKRectI> changed = app.Draw(window.Canvas, everything: hasNewPixels);
        if (_wasExposed)
            window.PresentAll();
        else if (!changed.IsEmpty)
            window.Present(changed);
        _wasExposed = false;
    }

    private unsafe void WaitForNextFrame()
    {
        // An event brings the frame forward, but not beyond the full rate: a fast mouse reports a thousand times a second.
        TimeSpan fullRate = TimeSpan.FromSeconds(1.0 / app.TargetFrameRate);
        TimeSpan due = _frameDue + app.FrameInterval;
        SDL_Event e;
        while (SDL_WaitEventTimeout(&e, (int)Math.Max(0, Math.Round((due - Now).TotalMilliseconds))))
        {
            Handle(e);
            due = _frameDue + fullRate;
        }

        // Counted from when it was due, so that rounding does not slow the rate; a late frame is not made up for.
        TimeSpan now = Now;
        _frameDue = now - due < fullRate / 2 ? due : now;
    }

    private void Handle(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_USER:
                platform.NoteWoken();
                break;
            case SDL_EVENT_QUIT:
                app.Quit();
                break;
            case SDL_EVENT_LOW_MEMORY:
                app.ReportLowMemory();
                break;
            case SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                _wasResized = true;
                break;
            case SDL_EVENT_WINDOW_MOVED or SDL_EVENT_WINDOW_RESIZED:
                window.NoteMovedOrResized();
                break;
            case SDL_EVENT_WINDOW_EXPOSED:
                _wasExposed = true;
                break;
            case SDL_EVENT_WINDOW_MINIMIZED:
                app.SetPaused(true);
                break;
            case SDL_EVENT_WINDOW_RESTORED or SDL_EVENT_WINDOW_MAXIMIZED:
                app.SetPaused(false);
                break;
            case SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EVENT_WINDOW_FOCUS_LOST:
                _hasFocus = e.Type == SDL_EVENT_WINDOW_FOCUS_GAINED;
                break;
            default:
                _input.Handle(e);
                break;
        }
    }

    private async Task SetIconAsync()
    {
        using AssetHandle<SKImage> icon = await app.Assets.LoadAsync<SKImage>(IconKey);
        window.SetIcon(icon.Value);
    }
}
