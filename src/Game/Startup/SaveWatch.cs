namespace Quorvanta.Game.Startup;

/// <summary>Tells the player, once a run, when the disk goes on refusing their progress.</summary>
internal sealed class SaveWatch : Component
{
    private const float PatienceSeconds = 5;

    private IUiManager _ui = null!;
    private volatile bool _hasFailed;

    public void Construct(IUiManager ui) => _ui = ui;

    protected override void OnCreated() => App.Current.Store.WriteFailed += OnWriteFailed;

    protected override void OnStart() => RunWhileAlive(WatchAsync);

    protected override void OnDestroyed() => App.Current.Store.WriteFailed -= OnWriteFailed;

    private void OnWriteFailed() => _hasFailed = true;

    private async Task WatchAsync(CancellationToken cancellation)
    {
        // Every commit takes along what earlier ones could not write, so one that succeeds means that nothing is lost.
        do
        {
            await Wait.Until(() => _hasFailed, cancellation);
            await Wait.RealSeconds(PatienceSeconds, cancellation);

            // The toast waits until the splash has ended, because that hides every panel.
            await Wait.Until(() => _ui.CurrentMain is not ("" or ViewNames.SplashScreen) && !App.Current.IsQuitting, cancellation);
            _hasFailed = false;
        }
        while (await App.Current.Store.TryCommitAsync());

        cancellation.ThrowIfCancellationRequested();
        await _ui.ShowErrorToast(LocalizationUtils.GetLocalizedString("STORAGE/CANNOT_SAVE"));
    }
}
