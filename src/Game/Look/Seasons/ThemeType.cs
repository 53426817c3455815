/*
 * Names the four seasonal themes; an unset value reads as Spring.
 */
namespace Quorvanta.Game.Look;

public enum ThemeType
{
    Spring,
    Summer,
    Fall,
    Winter,
}
