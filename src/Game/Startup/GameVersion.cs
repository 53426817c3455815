namespace Quorvanta.Game.Startup;

/// <summary>The fixed version texts that every installation has stored since the first release.</summary>
internal static class GameVersion
{
    public const string Android = "1.0.0";
    public const string Ios = "1.0";
    public const string WindowsPhone = "1.0.0.0";
}
