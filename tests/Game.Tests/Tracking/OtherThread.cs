namespace Quorvanta.Game.Tests.Tracking;

internal static class OtherThread
{
    /// <summary>As a library's own thread would, which knows of no running game. Waits for the end.</summary>
    public static void Run(Action? work)
    {
        var thread = new Thread(() => work?.Invoke());
        thread.UnsafeStart();
        thread.Join();
    }
}
