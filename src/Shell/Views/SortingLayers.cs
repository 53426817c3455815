namespace Quorvanta.Shell;

/// <summary>The layers of <see cref="Sorting"/>, from the back to the front. The scenery lies behind all of them.</summary>
public static class SortingLayers
{
    public const int Main = 1;
    public const int Content = 2;
    public const int Panel = 3;
    public const int Effects = 4;
    public const int Banner = 5;
    public const int Ads = 6;
    public const int Console = 7;
}
