namespace Quorvanta.Game.Ads.Roads;

/// <summary>The loads that somebody waits for. Networks answer late, twice or never, so each has a time-out and ends only once.</summary>
internal sealed class AdLoadAttempts(Mediation mediation)
{
    private const float DefaultAdLoadTimeoutSeconds = 5;

    private readonly List<Attempt> _open = [];

    public event Action<bool>? OnRewardedAdRequestLoadingChanged;

    public bool IsRewardedAdRequestLoading => _open.Exists(static attempt => attempt.AdType == AdTypeEnum.Rewarded);

    private float TimeoutSeconds =>
        mediation.Config?.RewardedAdLoadTimeoutSeconds is > 0 and <= float.MaxValue and var seconds
            ? (float)seconds
            : DefaultAdLoadTimeoutSeconds;

    /// <param name="onTimeout">Is told the seconds that have passed.</param>
    public Attempt Begin(AdTypeEnum type, IAdService? network, Action<float> onTimeout)
    {
        var attempt = new Attempt(type, new Routine(mediation.Owner)) { ActiveService = network };
        bool wasLoading = IsRewardedAdRequestLoading;
        _open.Add(attempt);
        float seconds = TimeoutSeconds;
        attempt.Timeout.After(stopped => Wait.RealSeconds(seconds, stopped), () =>
        {
            Cancel(attempt);
            onTimeout(seconds);
        });
        NotifyIfChanged(wasLoading);
        return attempt;
    }

    /// <summary>False when the attempt is over already: the answer came too late, or for the second time.</summary>
    public bool Complete(Attempt attempt)
    {
        bool wasLoading = IsRewardedAdRequestLoading;
        if (!_open.Remove(attempt))
            return false;
        (attempt.IsCompleted, attempt.ActiveService) = (true, null);
        attempt.Timeout.Stop();
        NotifyIfChanged(wasLoading);
        return true;
    }

    /// <summary>Cancels the open loads of one kind, or of all kinds. Their callbacks are never called.</summary>
    public void CancelAll(AdTypeEnum? type = null)
    {
        foreach (Attempt attempt in _open.FindAll(open => open.AdType == (type ?? open.AdType)))
            Cancel(attempt);
    }

    /// <summary>Asks one network after the other, each under a time-out of its own, until one has the ad.</summary>
    /// <param name="request">Null for a load in the background, which leaves no events.</param>
    public void Waterfall(
        AdTypeEnum type, string logName, AdRequest? request, Action<IAdService>? onLoaded, Action? onFailure, int index = 0)
    {
        MyDebug.Verbose($"{logName} : index: {index}");
        if (index >= mediation.Networks.Count)
        {
            MyDebug.Verbose($"{logName} : Failure trying");
            request?.Failed("load", "mediation_exhausted");
            onFailure?.Invoke();
            return;
        }

        IAdService network = mediation.Networks[index];
        Attempt attempt = Begin(type, network, seconds =>
        {
            MyDebug.LogWarning($"{type} load timed out after {seconds:0.##} seconds.");
            MyDebug.LogWarning($"{logName} : {network.ServiceName} load timed out.");
            GoOn("load_timeout");
        });
        if (type == AdTypeEnum.Banner)
            network.LoadBannerAd(Loaded, Failed);
        else
            network.LoadInterstitialAd(Loaded, Failed);

        void Loaded()
        {
            if (!Complete(attempt))
                return;
            MyDebug.Verbose($"{logName} : Loaded");
            request?.Loaded(network);
            onLoaded?.Invoke(network);
        }

        void Failed()
        {
            if (!Complete(attempt))
                return;
            MyDebug.Verbose($"{logName} : Failure");
            GoOn("load_failed");
        }

        void GoOn(string reason)
        {
            request?.Failed("load", reason, network);
            Waterfall(type, logName, request, onLoaded, onFailure, index + 1);
        }
    }

    private void Cancel(Attempt attempt)
    {
        // Completed first: a network may answer its cancellation with a failure, which must not move a waterfall on.
        IAdService? network = attempt.ActiveService;
        Complete(attempt);
        if (attempt.AdType == AdTypeEnum.Rewarded)
            (network as IRewardedAdLoadCancellation)?.CancelPendingRewardedAdLoad();
        else if (attempt.AdType == AdTypeEnum.Interstitial)
            (network as IInterstitialAdLoadCancellation)?.CancelPendingInterstitialAdLoad();
        else
            (network as IBannerAdLoadCancellation)?.CancelPendingBannerAdLoad();
    }

    private void NotifyIfChanged(bool wasLoading)
    {
        if (wasLoading == IsRewardedAdRequestLoading)
            return;
        Guard.RunEach(
            OnRewardedAdRequestLoadingChanged, !wasLoading, e => MyDebug.LogError($"Rewarded request loading subscriber failed: {e}"));
    }

    /// <summary>A whole rewarded request, or one network's load of an interstitial or a banner.</summary>
    public sealed class Attempt(AdTypeEnum adType, Routine timeout)
    {
        public AdTypeEnum AdType => adType;
        public Routine Timeout => timeout;
        public bool IsCompleted { get; set; }
        public IAdService? ActiveService { get; set; }
    }
}
