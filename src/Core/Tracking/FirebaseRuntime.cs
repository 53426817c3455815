namespace Quorvanta.Core.Tracking;

/// <summary>Checks once per run whether Firebase can be used. Its analytics, the crash reports and push messages wait for that.</summary>
public static class FirebaseRuntime
{
    /// <summary>With whether Firebase is ready. Once it is, every further <see cref="Initialize"/> raises this again.</summary>
    public static event Action<bool>? InitializationCompleted
    {
        add => Shared.InitializationCompleted += value;
        remove => Shared.InitializationCompleted -= value;
    }

    public static bool IsReady => Shared.Outcome == true;

    public static bool IsFailed => Shared.Outcome == false;

    private static State Shared => App.Shared<State>();

    public static void Initialize()
    {
        if (IsReady)
        {
            Announce(isReady: true);
        }
        else if (!Shared.IsStarted)
        {
            Shared.IsStarted = true;
            CheckAsync(App.Shared<TrackingSdks>().Firebase).Forget();
        }
    }

    private static async Task CheckAsync(IFirebaseApp firebase)
    {
        bool isReady = false;
        Exception? failure = null;
        try
        {
            // The answer comes in a later frame, however quick the check is.
            isReady = await firebase.CheckAndFixDependenciesAsync()
                .ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding)
                == DependencyStatus.Available;
            if (isReady)
                firebase.CreateDefaultApp();
        }
        catch (Exception e)
        {
            (isReady, failure) = (false, e);
        }

        Shared.Outcome = isReady;
        if (!isReady)
            App.Current.Console.Warning($"[Velmora.Firebase] Firebase dependencies are unavailable: {failure}");
        Announce(isReady);
    }

    private static void Announce(bool isReady) => Guard.RunEach(Shared.InitializationCompleted, isReady);

    private sealed class State
    {
        public bool IsStarted { get; set; }

        public bool? Outcome { get; set; }

        public Action<bool>? InitializationCompleted { get; set; }
    }
}
