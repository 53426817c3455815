namespace Quorvanta.Game.Economy.Flight;

public sealed class CoinRewardFeedback : Component, ICoinRewardFeedback
{
    // By then a counter in a view that is just opening has reached its place.
    private const int FramesBeforeFlight = 10;

    private ICoinTargetRegistry _targetRegistry = null!;
    private CoinParticle _coinParticle = null!;
    private ItemToast _coinToast = null!;
    private Task _lastRequest = Task.CompletedTask;

    public event Action? CoinReceived;

    public void Construct(UiManager uiManager, ICoinTargetRegistry targetRegistry, HomeQuestions questions)
    {
        questions.AreCoinsFlying = () => !_lastRequest.IsCompleted;
        _targetRegistry = targetRegistry;
        Object.SetParent(uiManager.EffectsRoot);

        // The coins fly above every panel, and would cross what it says.
        uiManager.PanelOpened += Land;
        WhileAlive.Register(() => uiManager.PanelOpened -= Land);
    }

    public Task PlayAsync(CoinFeedbackRequest request) =>
        request.Amount <= 0 ? Task.CompletedTask : _lastRequest = PlayAfterAsync(_lastRequest, request, WhileEnabled);

    protected override void Build()
    {
        _coinParticle = Object.AddChild("Coin Particle").Add<CoinParticle>();
        _coinToast = Object.AddChild("Coin Toast").Add<ItemToast>();
    }

    /// <summary>Ends every request so far, also those that wait for their turn, and leaves the next ones alone.</summary>
    private void Land()
    {
        Object.SetActive(false);
        Object.SetActive(true);
    }

    private async Task PlayAfterAsync(Task earlier, CoinFeedbackRequest request, CancellationToken landing)
    {
        try
        {
            await Wait.Frames(FramesBeforeFlight, landing);
            await earlier;
            landing.ThrowIfCancellationRequested();
            if (!_targetRegistry.TryGetPosition(out Vector2 destination))
            {
                MyDebug.LogWarning("Coin reward feedback skipped because no active coin target is registered.");
                return;
            }

            Vector2? origin = request.ShowToast
                ? await _coinToast.Setup(request.Amount, request.Origin ?? Object.WorldCentre)
                : request.Origin;
            await _coinParticle.FlyAsync(
                request.Amount, origin, destination, (received, total) => OnCoinReceived(request, received, total));
        }
        catch (OperationCanceledException)
        {
            // A flight that was cut short has ended too: whoever asked for it now shows the rest.
        }
        catch (Exception failure)
        {
            // Every later request waits for this task, so it must not fail.
            App.Current.ReportFailure(failure);
        }
    }

    private void OnCoinReceived(CoinFeedbackRequest request, int received, int total)
    {
        try
        {
            request.OnCoinReceived?.Invoke(received, total);
            CoinReceived?.Invoke();
        }
        catch (Exception failure)
        {
            MyDebug.LogError(failure.ToString());
        }
    }
}
