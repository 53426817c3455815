using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

/// <summary>The native window and the pixels that Skia draws straight into.</summary>
internal sealed unsafe class GameWindow : IDisposable
{
    private readonly SDL_Cursor*[] _cursors = new SDL_Cursor*[(int)SDL_SystemCursor.SDL_SYSTEM_CURSOR_COUNT];
    private SDL_SystemCursor _cursor = SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT;
    private SKRectI _normalBounds;
    private SKSurface? _surface;

    private GameWindow(SDL_Window* handle, SKRectI bounds)
    {
        Handle = handle;
        _normalBounds = bounds;
    }

    /// <summary>The first library for an X display that the system lacks, if any. SDL's error calls that a missing display.</summary>
    public static string? MissingLibrary =>
        OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
            ? Array.Find(["libX11.so.6", "libXext.so.6"], library => !NativeLibrary.TryLoad(library, out _))
            : null;

    public SDL_Window* Handle { get; }

    /// <summary>Pixels per window unit, in which the pointer is reported.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(Handle);

    public SKSizeI PixelSize { get; private set; }

    public SKCanvas Canvas => _surface!.Canvas;

    public WindowPlacement Placement =>
        new(_normalBounds, Has(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED), Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN));

    /// <returns>False when no display can be had; SDL's error says why.</returns>
    public static bool StartVideo(string title)
    {
        // Otherwise SDL starts OpenGL underneath the window surface.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Otherwise Windows leaves a covered window where it is when a second start asks for it.
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1"u8);
        // Through XInput2, a very short click arrives twice under window managers that hold a press back, such as openbox and i3.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2"u8, "0"u8);
        // Left to itself, SDL falls back on a driver without a display, and the game would run unseen.
        // Wayland has no window surface without OpenGL, so its X server is asked first.
        if (OperatingSystem.IsLinux())
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11,wayland"u8);
        SDL_SetAppMetadata(title, "", title.ToLowerInvariant());
        return SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <returns>Null when no display can be had; SDL's error says why.</returns>
    public static GameWindow? Open(string title, WindowPlacement? remembered)
    {
        if (!StartVideo(title))
            return null;
        if (SDL_GetCurrentVideoDriver() == "wayland")
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "1"u8);

        var placement = WindowPlacement.Choose(remembered, Screens(), Math.Max(1, SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay())));
        SDL_WindowFlags flags =
            SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        SDL_Window* handle = SDL_CreateWindow(title, placement.Bounds.Width, placement.Bounds.Height, flags);
        if (handle is null)
            return null;

        SDL_SetWindowPosition(handle, placement.Bounds.Left, placement.Bounds.Top);
        SDL_SetWindowMinimumSize(handle, WindowPlacement.MinimumSize.Width, WindowPlacement.MinimumSize.Height);
        if (placement.IsMaximised)
            SDL_MaximizeWindow(handle);
        if (placement.IsFullScreen)
            SDL_SetWindowFullscreen(handle, true);
        SDL_ShowWindow(handle);

        var window = new GameWindow(handle, placement.Bounds);
        return window.FetchSurface() ? window : null;
    }

    /// <summary>After a resize the old pixels are gone.</summary>
    public bool FetchSurface()
    {
        SDL_Surface* pixels = SDL_GetWindowSurface(Handle);
        int width, height;
        if (pixels is not null && SDL_GetWindowSizeInPixels(Handle, &width, &height) && (pixels->w, pixels->h) != (width, height))
        {
            // Under Wayland a window that opens maximised gets its size while SDL makes the surface, and would stretch the picture.
            SDL_DestroyWindowSurface(Handle);
            pixels = SDL_GetWindowSurface(Handle);
        }

        SKColorType? colours = pixels is null ? null : pixels->format switch
        {
            SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 => SKColorType.Bgra8888,
            SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888 => SKColorType.Rgba8888,
            SDL_PixelFormat.SDL_PIXELFORMAT_XRGB2101010 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB2101010 => SKColorType.Bgra1010102,
            SDL_PixelFormat.SDL_PIXELFORMAT_RGB565 => SKColorType.Rgb565,
            _ => null,
        };
        if (colours is null)
            return false;

        _surface?.Dispose();
        PixelSize = new SKSizeI(pixels->w, pixels->h);
        _surface =
            SKSurface.Create(new SKImageInfo(pixels->w, pixels->h, colours.Value, SKAlphaType.Premul), pixels->pixels, pixels->pitch);
        return true;
    }

    public void Present(ReadOnlySpan<SKRectI> changed)
    {
        SDL_Rect* rects = stackalloc SDL_Rect[changed.Length];
        for (int i = 0; i < changed.Length; i++)
            rects[i] = new SDL_Rect { x = changed[i].Left, y = changed[i].Top, w = changed[i].Width, h = changed[i].Height };
        SDL_UpdateWindowSurfaceRects(Handle, rects, changed.Length);
    }

    public void PresentAll() => SDL_UpdateWindowSurface(Handle);

    public void NoteMovedOrResized()
    {
        if (Has(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MINIMIZED))
            return;

        int x, y, width, height;
        SDL_GetWindowPosition(Handle, &x, &y);
        SDL_GetWindowSize(Handle, &width, &height);
        _normalBounds = SKRectI.Create(x, y, width, height);
    }

    public void ToggleFullScreen() => SDL_SetWindowFullscreen(Handle, !Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN));

    public void ComeToFront()
    {
        if (Has(SDL_WindowFlags.SDL_WINDOW_MINIMIZED))
            SDL_RestoreWindow(Handle);
        SDL_RaiseWindow(Handle);
    }

    public void ShowCursor(SDL_SystemCursor cursor)
    {
        if (cursor == _cursor)
            return;

        _cursor = cursor;
        if (_cursors[(int)cursor] is null)
            _cursors[(int)cursor] = SDL_CreateSystemCursor(cursor);
        SDL_SetCursor(_cursors[(int)cursor]);
    }

    public void SetIcon(SKImage icon)
    {
        using var pixels = new SKBitmap(icon.Width, icon.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        icon.ReadPixels(pixels.Info, pixels.GetPixels());
        SDL_Surface* surface = SDL_CreateSurfaceFrom(
            pixels.Width, pixels.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, pixels.GetPixels(), pixels.RowBytes);
        SDL_SetWindowIcon(Handle, surface);
        SDL_DestroySurface(surface);
    }

    public void Dispose()
    {
        _surface?.Dispose();
        SDL_DestroyWindow(Handle);
        SDL_Quit();
    }

    private static List<SKRectI> Screens()
    {
        using SDLArray<SDL_DisplayID> displays = SDL_GetDisplays()!;
        List<SKRectI> screens = [];
        foreach (SDL_DisplayID display in displays)
        {
            SDL_Rect area;
            SDL_GetDisplayUsableBounds(display, &area);
            screens.Insert(display == SDL_GetPrimaryDisplay() ? 0 : screens.Count, SKRectI.Create(area.x, area.y, area.w, area.h));
        }
        return screens;
    }

    private bool Has(SDL_WindowFlags anyOf) => (SDL_GetWindowFlags(Handle) & anyOf) != 0;
}
