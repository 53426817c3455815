namespace Quorvanta.Engine;

/// <summary>One failing step must not take the frame, or the steps after it, down with it.</summary>
public static class Guard
{
    /// <param name="report">Without one, the failure goes to <see cref="App.ReportFailure"/>.</param>
    public static void Run(Action step, Action<Exception>? report = null) => RunWith(step, static call => call(), report);

    /// <summary>For code that runs in every frame: a static lambda and its argument allocate nothing.</summary>
    public static void RunWith<T>(T argument, Action<T> step, Action<Exception>? report = null)
    {
        try
        {
            step(argument);
        }
        catch (Exception failure)
        {
            (report ?? App.Current.ReportFailure)(failure);
        }
    }

    /// <summary>Calls each listener on its own, so that one that fails does not keep the news from the others. Allocates nothing.</summary>
    public static void RunEach(Action? listeners, Action<Exception>? report = null) =>
        CallEach(listeners, argument: 0, static call => call.Listener(), report);

    /// <inheritdoc cref="RunEach(Action, Action{Exception})"/>
    public static void RunEach<T>(Action<T>? listeners, T argument, Action<Exception>? report = null) =>
        CallEach(listeners, argument, static call => call.Listener(call.Argument), report);

    private static void CallEach<TListener, T>(
        TListener? listeners, T argument, Action<(TListener Listener, T Argument)> call, Action<Exception>? report)
        where TListener : Delegate
    {
        foreach (TListener listener in Delegate.EnumerateInvocationList(listeners))
            RunWith((listener, argument), call, report);
    }
}
