/*
 * Passes SDL events to the app's input, and in each frame fits the cursor and text input to what
 * is hovered and focused. Handle gets the events that the window loop does not treat itself;
 * FollowScene runs after the app's frame and so sees its outcome. SDL counts in window units and
 * the stage in pixels, so positions are multiplied by the pixel density on the way in and divided
 * by it on the way out.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Quorvanta.Desktop;

/// <summary>
/// Turns SDL's pointer and key events into the game's, and shows the cursor and the system's text input that fit the scene.
/// </summary>
internal sealed unsafe class WindowInput(App app, GameWindow window)
{
    /// <summary>
    /// The area last given to SDL, in window units; null while text input is off.
    /// </summary>
    private SKRectI? _typingArea;

    public void Handle(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_MOUSE_MOTION:
                app.Input.PointerMove(Pixel(e.motion.x, e.motion.y));
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.Button == SDLButton.SDL_BUTTON_LEFT:
                app.Input.PointerDown(Pixel(e.button.x, e.button.y));
                break;
            case SDL_EVENT_MOUSE_BUTTON_UP when e.button.Button == SDLButton.SDL_BUTTON_LEFT:
                app.Input.PointerUp(Pixel(e.button.x, e.button.y));
                break;
            case SDL_EVENT_MOUSE_WHEEL:
                app.Input.Wheel(Pixel(e.wheel.mouse_x, e.wheel.mouse_y), e.wheel.y);
                break;
            // With a button held, a drag may go on outside the window, so the pointer stays where
            // it was. SDL_GetMouseState returns 0 when no button is down.
            case SDL_EVENT_WINDOW_MOUSE_LEAVE when !app.Input.IsPointerDown && SDL_GetMouseState(null, null) == 0:
                app.Input.PointerMove(new Vector2(-1000)); // Or the last control would stay hovered.
                break;
            // Stands before the general key case, so the game does not hear of F11. Repeats are
            // dropped, or holding the key would switch back and forth.
            case SDL_EVENT_KEY_DOWN when e.key.key == SDL_Keycode.SDLK_F11:
                if (!e.key.repeat)
                    window.ToggleFullScreen();
                break;
            case SDL_EVENT_KEY_DOWN:
                // Ctrl or the GUI key counts as Command only without Alt, because AltGr can arrive
                // as Ctrl with Alt while it types a character.
                app.Input.KeyDown(new KeyPress(
                    KeyOf(e.key),
                    Shift: (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0,
                    Command: (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0
                        && (e.key.mod & SDL_Keymod.SDL_KMOD_ALT) == 0,
                    e.key.repeat));
                break;
            case SDL_EVENT_TEXT_INPUT:
                app.Input.TypeText(e.text.GetText() ?? "");
                break;
        }
    }

    public void FollowScene()
    {
        window.ShowCursor(app.Input.Hovered switch
        {
            TextInput { CanBeUsed: true } => SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT,
            Control { CanBeUsed: true, TakesFocus: true } => SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER,
            _ => SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT,
        });

        // A read-only field can have the focus, but brings up no text input.
        SKRectI? area = app.Input.Focus is TextInput { IsReadOnly: false } field ? InWindowUnits(field.Object.WorldRect) : null;
        if (area == _typingArea)
            return;

        if (area is { } box)
        {
            // The system puts its candidate list, or its keyboard, beside this area.
            var rect = new SDL_Rect { x = box.Left, y = box.Top, w = box.Width, h = box.Height };
            SDL_SetTextInputArea(window.Handle, &rect, 0);
            // Started only when there was no area before; a field that moves, or a change to
            // another field, just updates the area.
            if (_typingArea is null)
                SDL_StartTextInput(window.Handle);
        }
        else
        {
            // Reached only if text input was on: two nulls are equal and have returned above.
            SDL_StopTextInput(window.Handle);
        }
        _typingArea = area;
    }

    // On a Persian or Arabic keyboard SDL reports the Latin letter of the same key, so the shortcuts work there too.
    private static Key KeyOf(in SDL_KeyboardEvent e) => e.key switch
    {
        SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_AC_BACK => Key.Escape,
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_A => Key.A,
        SDL_Keycode.SDLK_C => Key.C,
        SDL_Keycode.SDLK_V => Key.V,
        SDL_Keycode.SDLK_X => Key.X,
        _ => Key.Other,
    };

    /// <summary>
    /// At a density of 2, the window position (100, 50) is the pixel (200, 100).
    /// </summary>
    private Vector2 Pixel(float x, float y) => new Vector2(x, y) * window.PixelDensity;

    private SKRectI InWindowUnits(SKRect world)
    {
        // The casts drop fractions: at a density of 2, pixel 301 becomes 150. Movements within one
        // unit therefore do not count as a new area.
        Vector2 from = app.Stage.ToPixels(new Vector2(world.Left, world.Top)) / window.PixelDensity;
        Vector2 to = app.Stage.ToPixels(new Vector2(world.Right, world.Bottom)) / window.PixelDensity;
        return new SKRectI((int)from.X, (int)from.Y, (int)to.X, (int)to.Y);
    }
}
