/*
 * Shows and hides the networks' banner and brings it back after failures and interruptions. Show
 * notes the wish and starts a request, which uses a network that already has a banner or else runs
 * the waterfall. A failure schedules a retry, which enters the same path without the caller's
 * callbacks. Hide ends the wish, whereas Suppress and Withdraw only take the banner down, so a
 * later retry can restore it.
 */
namespace Quorvanta.Game.Ads.Roads;

/// <summary>
/// The networks' banner. While it is wanted and missing it is asked for again: at once when a network starts, the connection returns or the
/// last blocker goes, and at growing intervals after failures.
/// </summary>
internal sealed class BannerRoad(Mediation mediation, AdRules rules, AdLoadAttempts attempts)
{
    private static readonly float[] BannerRetryDelaysSeconds = [5, 15, 30, 60];

    /// <summary>
    /// Names, not a count: the same blocker added twice is removed by one Resume. With A and B
    /// present, resuming A leaves the banner blocked.
    /// </summary>
    private readonly HashSet<string> _blockers = [];
    private readonly Routine _retry = new(mediation.Owner);
    private bool _isRequested;

    /// <summary>On the screen, or on its way there.</summary>
    private bool _isShowing;
    private int _retryAttempt;

    public event Action? Opened;

    /// <summary>
    /// Checked when a retry is planned and again when it fires, because the player may have hidden
    /// the banner or a blocker may have arrived in between.
    /// </summary>
    private bool ShouldRetry => _isRequested && !_isShowing && rules.CanShowBannerAd && _blockers.Count == 0
        && mediation.Networks.Any(network => network.IsBannerAdLoaded() || mediation.CanWork(network));

    public void Show(Action? onOpened, Action? onFailure, bool resetIfShown)
    {
        _isRequested = true;
        ResetRetries();
        TryStartBannerRequest(onOpened, onFailure, resetIfShown);
    }

    public void Hide(Action? onHidden, Action? onFailure, bool force)
    {
        _isRequested = false;
        ResetRetries();
        TakeDown(onHidden, onFailure, force);
    }

    /// <summary>
    /// Hides the banner from a player who no longer qualifies, as after a switch to an account at a lower level. The request for it stands,
    /// so it can come back later.
    /// </summary>
    public void Withdraw()
    {
        if (_isShowing)
            TakeDown(null, null, force: true);
    }

    public void Suppress(string? blocker)
    {
        if (string.IsNullOrWhiteSpace(blocker) || !_blockers.Add(blocker))
            return;
        _retry.Stop();
        TakeDown(null, null, force: true);
    }

    public void Resume(string? blocker)
    {
        if (blocker is not null && _blockers.Remove(blocker))
            ScheduleRetry(immediate: true);
    }

    public void ScheduleRetry(bool immediate)
    {
        // A delayed retry that is already waiting is left alone, so repeated failures do not push
        // it back or use up a step. An immediate one goes ahead regardless.
        if (!ShouldRetry || (_retry.IsRunning && !immediate))
            return;

        // Successive failures wait 5, 15, 30 and 60 seconds, and 60 from then on. An immediate
        // retry does not advance the step.
        float delay = immediate ? 0 : BannerRetryDelaysSeconds[Math.Min(_retryAttempt++, BannerRetryDelaysSeconds.Length - 1)];
        MyDebug.Verbose($"Banner retry scheduled in {delay:0.##} seconds (attempt {_retryAttempt}).");
        _retry.After(stopped => immediate ? Wait.NextFrame(stopped) : Wait.RealSeconds(delay, stopped), () =>
        {
            if (ShouldRetry)
                TryStartBannerRequest(null, null, resetIfShown: false);
        });
    }

    public void ResetRetries()
    {
        _retry.Stop();
        _retryAttempt = 0;
    }

    private void TryStartBannerRequest(Action? onOpened, Action? onFailure, bool resetIfShown)
    {
        // The caller hears of a failure, but the wish for a banner stands, so the last blocker's
        // Resume tries again.
        if (_blockers.Count > 0)
        {
            MyDebug.Verbose("ShowBannerAd : blocked by active UI");
            onFailure?.Invoke();
            return;
        }

        MyDebug.Verbose($"ShowBannerAd : can: {rules.CanShowBannerAd}");
        var request = new AdRequest(mediation.Telemetry, AdTypeEnum.Banner, "banner_default");
        // Unforced, so for a player who no longer qualifies this does nothing, and the request is
        // then refused as "already_visible".
        if (resetIfShown && _isShowing)
            TakeDown(null, null, force: false);
        if (_isShowing || !rules.CanShowBannerAd)
        {
            request.Refused(_isShowing ? "already_visible" : "not_eligible");
            onFailure?.Invoke();
            return;
        }

        // Set before loading, so that a second Show during the waterfall is refused instead of
        // starting another one.
        _isShowing = true;
        if (mediation.First(network => network.IsBannerAdLoaded()) is { } loaded)
        {
            request.Loaded(loaded);
            ShowFrom(loaded);
            return;
        }

        MyDebug.Verbose("ShowBannerAd : Try to load and show");
        attempts.Waterfall(AdTypeEnum.Banner, "TryToShowBannerAd", request, ShowFrom, Fail);

        void ShowFrom(IAdService network) => network.ShowBannerAd(
            onOpened: () =>
            {
                // After a success the next failure starts again at 5 seconds.
                _retryAttempt = 0;
                request.Shown(network);
                Opened?.Invoke();
                onOpened?.Invoke();
            },
            onFailure: () =>
            {
                request.Failed("show", "show_failed", network);
                Fail();
            });

        void Fail()
        {
            // Must be cleared before the retry is scheduled, since ShouldRetry is false while a
            // banner counts as showing.
            _isShowing = false;
            onFailure?.Invoke();
            ScheduleRetry(immediate: false);
        }
    }

    private void TakeDown(Action? onHidden, Action? onFailure, bool force)
    {
        if (!force && !rules.CanShowBannerAd)
            return;

        _isShowing = false;
        // Cancelled loads call nobody back, so taking the banner down does not run Fail and plans
        // no retry.
        attempts.CancelAll(AdTypeEnum.Banner);
        foreach (IAdService network in mediation.Networks)
        {
            MyDebug.Verbose("Hidden banner ads : " + network.ServiceName);
            // Each network gets the callbacks, so with two networks onHidden can run twice.
            network.HideBannerAd(onHidden, onFailure);
        }
    }
}
