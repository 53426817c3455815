namespace Quorvanta.Game.Startup;

/// <summary>Tells the player when their progress has not reached the disk for a while, and says it again once a minute.</summary>
internal sealed class SaveWatch : Component
{
    private const float PatienceSeconds = 5;
    private const float RepeatSeconds = 60;

    private IUiManager _ui = null!;
    private volatile bool _hasFailed;

    private bool IsBehind => _hasFailed || App.Current.Store.IsWriting;

    public void Construct(IUiManager ui) => _ui = ui;

    protected override void OnCreated() => App.Current.Store.WriteFailed += OnWriteFailed;

    protected override void OnStart() => RunWhileAlive(WatchAsync);

    protected override void OnDestroyed() => App.Current.Store.WriteFailed -= OnWriteFailed;

    private void OnWriteFailed() => _hasFailed = true;

    private async Task WatchAsync(CancellationToken cancellation)
    {
        while (true)
        {
            await Wait.Until(() => IsBehind, cancellation);
            await Wait.RealSeconds(PatienceSeconds, cancellation);
            if (!IsBehind)
                continue;

            // The toast waits until the splash has ended, because that hides every panel.
            await Wait.Until(() => _ui.CurrentMain is not ("" or ViewNames.SplashScreen) && !App.Current.IsQuitting, cancellation);
            _hasFailed = false;
            if (await IsSavedInTimeAsync(cancellation))
                continue;

            // A toast breaks off the word that the player is swiping.
            await Wait.Until(() => !App.Current.Input.IsPointerDown, cancellation);
            _ui.Complain("STORAGE/CANNOT_SAVE");
            await Wait.RealSeconds(RepeatSeconds - PatienceSeconds, cancellation);
        }
    }

    /// <summary>Every commit takes along what earlier ones could not write, so one that succeeds means that nothing is lost.</summary>
    private static async Task<bool> IsSavedInTimeAsync(CancellationToken cancellation)
    {
        Task<bool> saved = App.Current.Store.TryCommitAsync();
        return await Task.WhenAny(saved, Wait.RealSeconds(PatienceSeconds, cancellation)) == saved && await saved;
    }
}
