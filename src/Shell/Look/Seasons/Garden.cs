namespace Quorvanta.Shell.Look;

public enum Garden
{
    /// <summary>With the pavilion: home, map and splash.</summary>
    Home,

    /// <summary>Without it, under a calmer sky.</summary>
    Play,
}
