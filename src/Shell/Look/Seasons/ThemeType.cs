/*
 * The four seasons that ThemeHandler picks from and Tokens.Of looks up.
 */
namespace Quorvanta.Shell.Look;

public enum ThemeType
{
    Spring,
    Summer,
    Fall,
    Winter,
}
