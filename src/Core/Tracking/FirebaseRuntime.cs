namespace Quorvanta.Core.Tracking;

/// <summary>What crash reports and push messages wait for. On the desktop it depends on nothing and is ready one frame later.</summary>
public static class FirebaseRuntime
{
    public static event Action<bool>? InitializationCompleted
    {
        add => Shared.InitializationCompleted += value;
        remove => Shared.InitializationCompleted -= value;
    }

    public static bool IsReady => Shared.IsReady;

    private static State Shared => App.Shared<State>();

    public static void Initialize()
    {
        if (IsReady)
        {
            Complete();
        }
        else if (!Shared.IsStarted)
        {
            Shared.IsStarted = true;
            App.Current.Post(Complete);
        }
    }

    private static void Complete()
    {
        Shared.IsReady = true;
        Shared.InitializationCompleted?.Invoke(true);
    }

    private sealed class State
    {
        public bool IsStarted { get; set; }

        public bool IsReady { get; set; }

        public Action<bool>? InitializationCompleted { get; set; }
    }
}
