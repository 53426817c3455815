/*
 * Turns a look into its glaze; Season, White and Soft depend on the season at the call, so a kept
 * glaze goes stale when that changes.
 */
namespace Quorvanta.Shell.Look;

public static class ButtonLooks
{
    /// <summary>
    /// Locked has no arm and takes the disabled glaze.
    /// </summary>
    public static Glaze ToGlaze(this ButtonLook look) => look switch
    {
        ButtonLook.Primary => Tokens.Button.Primary,
        ButtonLook.Season => ThemeHandler.Season.Accent,
        ButtonLook.Positive => Tokens.Button.Positive,
        ButtonLook.Danger => Tokens.Button.Danger,
        ButtonLook.Lapis => Tokens.Button.Lapis,
        ButtonLook.Quiet => Tokens.Button.Quiet,
        ButtonLook.White => ThemeHandler.Season.White,
        ButtonLook.Soft => ThemeHandler.Season.Soft,
        _ => Tokens.Button.Disabled,
    };
}
