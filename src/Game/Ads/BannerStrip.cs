namespace Quorvanta.Game.Ads;

/// <summary>The window's lower edge, which the stage leaves free for the networks' banner.</summary>
internal static class BannerStrip
{
    public const float Height = 160;
}
