using System.Text.RegularExpressions;
using SDL;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

/// <summary>For a player who started the game from an icon, and has no terminal to read.</summary>
internal static partial class FailureBox
{
    /// <summary>Returns when the box is closed, and at once where there is no display.</summary>
    public static unsafe void Show(string message)
    {
        // SDL breaks no lines, and a long one would push the button off the screen.
        if (GameWindow.StartVideo("Quorvanta"))
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Quorvanta", FullLine.Replace(message, "$1\n"), null);
    }

    [GeneratedRegex(@"(?=.{81})(.{1,80}) ")]
    private static partial Regex FullLine { get; }
}
