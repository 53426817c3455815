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
}
