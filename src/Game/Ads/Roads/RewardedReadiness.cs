/*
 * Tells whether a rewarded ad can be played, from a network or from the local fallback, and loads
 * ads ahead of need. While the app is active, a loop looks every 10 seconds and, if no network
 * holds an ad, asks all suitable ones in one batch. CountAnswer counts their answers, and the last
 * one ends the batch and informs the listeners. A generation number marks each batch, so answers
 * to an abandoned one are ignored.
 */
using Quorvanta.Game.Ads.Fallback;

namespace Quorvanta.Game.Ads.Roads;

/// <summary>Knows whether a rewarded ad can be played now, and keeps one loaded while the player is there.</summary>
internal sealed class RewardedReadiness(Mediation mediation, LocalRewardedAdService fallback, IInternetConnectivityService connectivity)
{
    private const double CheckPeriodSeconds = 10;

    private readonly Routine _loop = new(mediation.Owner);
    private int _generation;
    private int _pendingLoads;

    public event Action<bool>? OnReadyRewardedAd;

    /// <summary>While this is true, no background load starts. Background loads have no time-out.</summary>
    public bool RewardAdIsLoading { get; set; }

    public bool HasInternetConnection => connectivity is { FirstChecked: true, ConnectToAnyNetwork: true };

    public IAdService? LoadedNetwork => mediation.First(static network => network.IsRewardedAdLoaded());

    public bool IsAnyRewardedAdReady() => LoadedNetwork is not null || IsRewardedFallbackReady();

    public bool IsRewardedFallbackReady()
    {
        if (!HasInternetConnection)
            return false;
        // The fallback is started by the first question asked with a connection, so a mere
        // readiness check can set it going.
        if (!fallback.IsInitialized)
            fallback.Initialize(null, null);
        return fallback.IsStableNetwork(connectivity.NetworkStatus) && fallback.IsRewardedAdLoaded();
    }

    public void Announce() => OnReadyRewardedAd?.Invoke(IsAnyRewardedAdReady());

    public void CompletedRewardAdLoadingProcess()
    {
        // The flag falls even while the app is inactive, or no later batch could start. Only the
        // announcement is held back.
        RewardAdIsLoading = false;
        if (mediation.IsAppActive)
            Announce();
    }

    /// <summary>
    /// Needs another call after a network starts or the app's activity changes: without an
    /// initialised network no loop begins.
    /// </summary>
    public void RefreshPreloadLoop()
    {
        if (!mediation.IsAppActive)
            StopPreloadLoop();
        else if (!_loop.IsRunning && mediation.Networks.Any(network => network.IsInitialized))
            _loop.Start(CheckToReadyRewardedAdAsync);
    }

    public void StopPreloadLoop()
    {
        _loop.Stop();
        (RewardAdIsLoading, _pendingLoads) = (false, 0);
        // Disowns the batch under way. If it was number 4, its late answers no longer match 5 and
        // cannot lower the count of a later batch.
        _generation++;
    }

    private async Task CheckToReadyRewardedAdAsync(CancellationToken stopped)
    {
        MyDebug.Verbose("CheckToReadyRewardedAd : Check and load reward ad");
        await Wait.NextFrame(stopped);
        while (mediation.IsAppActive)
        {
            if (LoadedNetwork is null)
                LoadRewardAd();

            // A listener that fails must not end the preloading for the rest of the run.
            Guard.Run(Announce);
            await Wait.Seconds(CheckPeriodSeconds, stopped);
        }

        // Ends only the loop. A batch still under way keeps its generation, so its answers go on
        // counting.
        _loop.Stop();
    }

    /// <summary>Asks all suitable networks at once.</summary>
    private void LoadRewardAd()
    {
        IAdService[] candidates = [.. mediation.Networks.Where(network => network.IsInitialized && mediation.CanWork(network))];
        if (RewardAdIsLoading || candidates.Length == 0)
            return;

        // Number and full count are set before any network is asked, because one may answer within
        // the call. Counting up per network would let such an answer reach zero and end the batch
        // early.
        int generation = ++_generation;
        (RewardAdIsLoading, _pendingLoads) = (true, candidates.Length);
        foreach (IAdService network in candidates)
        {
            var request = new AdRequest(mediation.Telemetry, AdTypeEnum.Rewarded, "background_preload", network);
            network.LoadRewardedAd(
                onLoaded: () =>
                {
                    request.Loaded(network);
                    CountAnswer(generation);
                },
                onFailure: () =>
                {
                    request.Failed("load", "load_failed", network);
                    CountAnswer(generation);
                });
        }
    }

    private void CountAnswer(int generation)
    {
        // Successes and failures count alike: with three networks the count goes 3, 2, 1, 0, and
        // the third answer ends the batch.
        if (generation == _generation && (_pendingLoads = Math.Max(0, _pendingLoads - 1)) == 0)
            CompletedRewardAdLoadingProcess();
    }
}
