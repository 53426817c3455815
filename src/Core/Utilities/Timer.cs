namespace Quorvanta.Core.Utilities;

public static class Timer
{
    /// <summary>Runs the task after a delay in game time, unless its host is disabled first.</summary>
    public static void Schedule(Component? behaviour, float delaySeconds, Action task)
    {
        if (behaviour is not { IsActiveAndEnabled: true })
        {
            App.Current.Console.Error(behaviour is null ? "Timer behaviour is null" : "Timer behaviour is not active");
            return;
        }

        behaviour.RunWhileEnabled(async disabled =>
        {
            await Wait.Seconds(delaySeconds, disabled);
            task();
        });
    }
}
