using Quorvanta.Backend.Errors;
using Quorvanta.Core.Backend;
using static Quorvanta.Core.Tracking.AnalyticsProviderState;

namespace Quorvanta.Core.Tracking;

/// <summary>
/// Carries events to the game's own backend. It does not touch the client before consent, and is ready once that holds an identity:
/// the user's where the backend allows it, otherwise the installation's anonymous one.
/// </summary>
public sealed class NorvekAnalyticsProvider : IAnalyticsProvider
{
    private readonly INorvekClientOwner _owner;
    private readonly GameConsole _console = App.Current.Console;
    private readonly CancellationTokenSource _lifetime = new();
    private AnalyticsConsent _consent = AnalyticsConsent.Denied;
    private string? _confirmedUserId;
    private bool _userIdArrivedDuringRun;
    private bool _initializeRequested;
    private bool _readinessInProgress;
    private bool _flushInProgress;
    private bool _released;

    /// <param name="owner">A counted reference, which <see cref="Shutdown"/> gives back.</param>
    public NorvekAnalyticsProvider(INorvekClientOwner owner)
    {
        ArgumentNullException.ThrowIfNull(owner);
        _owner = owner;
        owner.Error += HandleSdkError;
    }

    public string Name => AnalyticsRoutingPolicy.NorvekProvider;

    public AnalyticsProviderState State { get; private set; }

    private bool IsWanted => !_released && _initializeRequested && _consent.AnalyticsStorage;

    public void Initialize()
    {
        _initializeRequested = true;
        StartReadinessIfPossible();
    }

    public void Track(AnalyticsEvent analyticsEvent)
    {
        if (!IsWanted || State != Ready)
            return;

        if (!NorvekEventMapper.TryMap(analyticsEvent, out string name, out IReadOnlyDictionary<string, object?>? properties))
            AnalyticsLog.Warning($"Norvek mapping rejected event '{analyticsEvent.Name}'.");
        else if (string.IsNullOrWhiteSpace(_owner.Track(name, properties)))
            AnalyticsLog.Warning($"Norvek SDK rejected event '{name}'.");
    }

    public void SetUserId(string? userId)
    {
        _confirmedUserId = NorvekClientSettings.NormalizeOptional(userId);
        _userIdArrivedDuringRun = _readinessInProgress;
        StartReadinessIfPossible();
    }

    public void SetUserProperty(string name, string value)
    {
    }

    public void SetConsent(AnalyticsConsent consent)
    {
        _consent = consent;
        if (_released)
            return;

        State = consent.AnalyticsStorage ? NotInitialized : Disabled;
        StartReadinessIfPossible();
    }

    public void Flush()
    {
        if (IsWanted && State == Ready && !_flushInProgress)
            FlushCoreAsync().Forget();
    }

    public void Shutdown()
    {
        if (_released)
            return;

        (State, _released) = (Disabled, true);
        _owner.Error -= HandleSdkError;
        _lifetime.Cancel();
        _lifetime.Dispose();
        _owner.Release();
    }

    private void StartReadinessIfPossible()
    {
        if (!IsWanted)
            return;

        State = Initializing;
        if (!_readinessInProgress)
            BecomeReadyAsync(_lifetime.Token).Forget();
    }

    /// <summary>A run that leaves the state at initialising is followed by another, and the events go on waiting.</summary>
    private async Task BecomeReadyAsync(CancellationToken cancellation)
    {
        (_readinessInProgress, _userIdArrivedDuringRun) = (true, false);
        try
        {
            await _owner.InitializeAsync();

            // An id that this installation is refused must find an identity to fall back on, or the events would have none.
            if (IsWanted && !_owner.IsIdentified)
                await _owner.IdentifyAsync(null, cancellation);

            string? userId = _confirmedUserId;
            _userIdArrivedDuringRun = false;
            if (IsWanted && userId is not null && userId != _owner.IdentifiedUserId)
                await MoveToAsync(userId, cancellation);

            if (IsWanted && userId == _confirmedUserId)
                State = Ready;
        }
        catch (Exception e)
        {
            if (!_released)
                HandleFailedRun(e);
        }

        _readinessInProgress = false;
        if (State == Initializing)
            StartReadinessIfPossible();
    }

    private async Task MoveToAsync(string userId, CancellationToken cancellation)
    {
        await _owner.FlushAsync(cancellation);
        if (IsWanted)
            await _owner.IdentifyAsync(userId, cancellation);
    }

    private void HandleFailedRun(Exception failure)
    {
        AnalyticsLog.Warning(_owner.IsIdentified
            ? $"Norvek identity upgrade failed; continuing with the previous identity: {failure.Message}"
            : $"Norvek initialization/anonymous identity failed: {failure}");
        if (IsWanted && !_userIdArrivedDuringRun)
            State = _owner.IsIdentified ? Ready : Failed;
    }

    private async Task FlushCoreAsync()
    {
        _flushInProgress = true;
        try
        {
            await _owner.FlushAsync(_lifetime.Token);
        }
        catch (Exception e)
        {
            if (!_released)
                AnalyticsLog.Warning($"Norvek flush failed: {e.Message}");
        }

        _flushInProgress = false;
    }

    // May come on a thread that knows of no game, hence the console that was kept.
    private void HandleSdkError(NorvekError error) => _console.Warning($"{AnalyticsLog.Prefix}Norvek SDK: {error.Code} - {error.Message}");
}
