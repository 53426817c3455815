/*
 * Walks a rewarded-ad request from quickest source to last resort. Show fails it at once if the
 * app is inactive, plays a network that readiness reports as loaded, or begins an attempt and
 * hands it to TryToShowRewardedAd, which goes through mediation.Networks by index, starting and
 * loading each in turn. Whichever way an ad is found, Play shows it and wires its callbacks to the
 * caller's. The Order travels through every step with the caller's callbacks and the telemetry
 * request, and the Attempt decides whether a late answer still counts.
 */
using Quorvanta.Game.Ads.Fallback;

namespace Quorvanta.Game.Ads.Roads;

/// <summary>
/// The ads that pay. It shows an ad that is loaded already; else it loads one now, under a single time-out for all networks; else it plays
/// a clip of the game's own.
/// </summary>
internal sealed class RewardedRoad(
    Mediation mediation, AdRules rules, AdLoadAttempts attempts, RewardedReadiness readiness, BannerRoad banner,
    LocalRewardedAdService fallback)
{
    /// <summary>
    /// The key under which the fallback suppresses the banner. Suppress and Resume must be given
    /// the same one.
    /// </summary>
    private const string LocalRewardedAdBannerBlocker = "LocalRewardedAdService";

    /// <summary>
    /// Raised when an ad pays its reward, not when it opens, so an ad closed early does not raise
    /// it.
    /// </summary>
    public event Action? OnRewardedAdShown;

    public void Show(string placement, Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure)
    {
        MyDebug.Verbose("ShowRewardedAd");
        var request = new AdRequest(mediation.Telemetry, AdTypeEnum.Rewarded, placement);
        var order = new Order(request, onOpened, onClosed, onRewarded, onFailure);
        if (!mediation.IsAppActive)
        {
            order.Fail("load", "app_inactive");
        }
        else if (readiness.LoadedNetwork is { } loaded)
        {
            // Nothing has to be loaded here, so no attempt is begun and no time-out runs.
            ShowFromNetwork(loaded, order);
        }
        else
        {
            MyDebug.Verbose("ShowRewardedAd : Try to load then show");
            // The same attempt is passed along the whole walk, so a slow first network uses up the
            // time of those after it.
            TryToShowRewardedAd(0, order, attempts.Begin(AdTypeEnum.Rewarded, network: null, seconds => TimeOut(order, seconds)));
        }
    }

    /// <summary>
    /// Each call deals with one network and moves on by calling itself with the next index. With
    /// two networks, a failed load at 0 leads to 1, a failed initialization there leads to 2, and 2
    /// equals Count, so the fallback gets its turn.
    /// </summary>
    private void TryToShowRewardedAd(int index, Order order, AdLoadAttempts.Attempt attempt)
    {
        if (attempt.IsCompleted)
            return;
        Log($"index: {index}");
        if (index >= mediation.Networks.Count)
        {
            Log("Failure trying");
            // Completing the attempt first makes WhileWaiting drop whatever a network still
            // answers.
            attempts.Complete(attempt);
            if (!TryShowRewardedFallback(order))
                order.Fail("load", "mediation_exhausted");
            readiness.CompletedRewardAdLoadingProcess();
            return;
        }

        IAdService network = mediation.Networks[index];
        if (!mediation.CanWork(network))
        {
            Log("Skip service with incompatible network: " + network.ServiceName);
            TryToShowRewardedAd(index + 1, order, attempt);
        }
        else if (network.IsInitialized)
        {
            (readiness.RewardAdIsLoading, attempt.ActiveService) = (true, network);
            network.LoadRewardedAd(WhileWaiting(Loaded), WhileWaiting(LoadFailed));
        }
        else
        {
            Log("Initialize service: " + network.ServiceName);
            // The network answers later through one of the two callbacks; until then the walk
            // stands still at this index.
            mediation.Start(network, WhileWaiting(Initialized), WhileWaiting(InitializationFailed));
        }

        // Wraps each answer of a network so that it does nothing once the attempt is completed.
        // Without it, an ad that loads late could open on top of the fallback.
        Action WhileWaiting(Action answer) => () =>
        {
            if (!attempt.IsCompleted)
                answer();
        };

        void Initialized()
        {
            Log("Service initialized: " + network.ServiceName);
            // The index stays the same: the next pass tests IsInitialized again and goes on to the
            // load.
            TryToShowRewardedAd(index, order, attempt);
        }

        void InitializationFailed()
        {
            MyDebug.LogWarning("TryToShowRewardedAd : Service initialization failed: " + network.ServiceName);
            order.Request.Failed("initialize", "initialization_failed", network);
            TryToShowRewardedAd(index + 1, order, attempt);
        }

        void Loaded()
        {
            Log("Loaded");
            attempts.Complete(attempt);
            // The player may have left while the ad was loading, so activity is tested a second
            // time, and the failure is reported for the show stage.
            if (mediation.IsAppActive)
                ShowFromNetwork(network, order);
            else
                order.Fail("show", "app_inactive", network);
            readiness.CompletedRewardAdLoadingProcess();
        }

        void LoadFailed()
        {
            attempt.ActiveService = null;
            Log("Failure");
            order.Request.Failed("load", "load_failed", network);
            TryToShowRewardedAd(index + 1, order, attempt);
        }

        static void Log(string line) => MyDebug.Verbose("TryToShowRewardedAd : " + line);
    }

    private void TimeOut(Order order, float seconds)
    {
        MyDebug.Verbose($"ShowRewardedAd : Online initialize/load timed out after {seconds:0.##} seconds");
        order.Request.Failed("load", "load_timeout");
        // The time-out is already recorded above, so only the caller is told. Order.Fail would
        // record a second failure.
        if (!TryShowRewardedFallback(order))
            order.OnFailure?.Invoke();
        readiness.CompletedRewardAdLoadingProcess();
    }

    private void ShowFromNetwork(IAdService network, Order order)
    {
        order.Request.Loaded(network);
        // If the network cannot show its ad, the same order goes to the fallback, and the caller
        // hears of a failure only when that is not ready either.
        Play(network, order, order.OnClosed, onFailure: () =>
        {
            order.Request.Failed("show", "show_failed", network);
            if (!TryShowRewardedFallback(order))
                order.OnFailure?.Invoke();
        });
    }

    private bool TryShowRewardedFallback(Order order)
    {
        if (!readiness.IsRewardedFallbackReady())
            return false;

        order.Request.Loaded(fallback);
        banner.Suppress(LocalRewardedAdBannerBlocker);
        // Both endings release the banner, and do so before the caller is told. A failure here
        // ends the order, with no further source tried.
        Play(fallback, order, onClosed: ReleaseBanner + order.OnClosed, onFailure: () =>
        {
            ReleaseBanner();
            order.Fail("show", "show_failed", fallback);
        });
        return true;

        void ReleaseBanner() => banner.Resume(LocalRewardedAdBannerBlocker);
    }

    /// <summary>
    /// Shared by networks and fallback, so telemetry and rules treat them alike. The caller's
    /// onRewarded comes last, after the rules and the telemetry have taken note.
    /// </summary>
    private void Play(IAdService network, Order order, Action? onClosed, Action onFailure) => network.ShowRewardedAd(
        onOpened: () =>
        {
            order.Request.Shown(network);
            order.OnOpened?.Invoke();
        },
        onClosed,
        onRewarded: () =>
        {
            // The player has watched: no listener's failure may cost the reward.
            Guard.Run(() => OnRewardedAdShown?.Invoke());
            rules.RewardedAdShown();
            order.Request.Rewarded(network);
            order.OnRewarded?.Invoke();
        },
        onFailure);

    private sealed record Order(AdRequest Request, Action? OnOpened, Action? OnClosed, Action? OnRewarded, Action? OnFailure)
    {
        public void Fail(string stage, string reason, IAdService? network = null)
        {
            Request.Failed(stage, reason, network);
            OnFailure?.Invoke();
        }
    }
}
