using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>Makes its button the way into a day: it breathes, tells whether the day costs a video, and waits for that video.</summary>
public sealed class DayEntryButton(Icon freeIcon) : Component
{
    public const string NoVideo = "rewarded_ad_unavailable";

    private const float RewardedAdResponseSeconds = 10;

    private AdManager _adManager = null!;
    private IUiManager _uiManager = null!;
    private Tween? _timeout;

    /// <summary>Identifies the video request that is awaited; null once it has paid or been given up.</summary>
    private object? _awaited;

    public FaceButton Face { get; private set; } = null!;

    public ButtonBreathe Breathe { get; private set; } = null!;

    public bool NeedsVideo
    {
        get;
        set
        {
            field = value;
            Face.Icon = value ? Icons.Video : freeIcon;
        }
    }

    /// <summary>False during a level or a running challenge: a video's reward may come late, and must not start a day then.</summary>
    public bool MayStartNow => _uiManager.CurrentMain != ViewNames.Main
        && !(_uiManager.CurrentMain == ViewNames.DailyChallenge && MonthlyChallengeRuntimeContext.IsMonthlyAttemptActive);

    public void Construct(AdManager adManager, IUiManager uiManager) => (_adManager, _uiManager) = (adManager, uiManager);

    /// <param name="onRewarded">Runs once, even when the wait was given up before, or the button has been hidden.</param>
    /// <param name="onFailed">Is given the reason as analytics names it, and what to tell the player.</param>
    public void WatchVideo(string placement, Action onRewarded, Action<string, LocalizeKey> onFailed)
    {
        if (!_adManager.RewardAdIsReady())
        {
            onFailed(NoVideo, LocalizeStringKey.Alert.VideoUnavailableAlert);
            return;
        }

        object request = _awaited = new();
        bool isRewarded = false;
        Face.IsWaiting = true;
        _timeout = Tween.After(RewardedAdResponseSeconds, () => Fail("rewarded_ad_timeout", LocalizeStringKey.Alert.VideoUnavailableAlert))
            .Unscaled().BoundTo(WhileAlive);
        _adManager.ShowRewardedAd(
            placement, Opened, onClosed: () => Fail("rewarded_ad_closed", LocalizeStringKey.Alert.VideoNotCompleteAlert), Rewarded,
            onFailure: () => Fail("rewarded_ad_failed", LocalizeStringKey.Alert.GeneralProblemAlert));

        void Opened()
        {
            if (_awaited == request)
                EndLoading();
        }

        void Rewarded()
        {
            if (isRewarded || IsDestroyed)
                return;
            isRewarded = true;
            if (_awaited == request)
                StopWaiting();
            onRewarded();
        }

        void Fail(string reason, LocalizeKey message)
        {
            if (_awaited != request)
                return;
            StopWaiting();
            onFailed(reason, message);
        }
    }

    protected override void Build()
    {
        Face = Object.Get<FaceButton>();
        Breathe = Object.Add(new ButtonBreathe { Scale = Tokens.Motion.IdleBreathScale, HalfCycle = Tokens.Motion.IdleBreath.Seconds / 2 });
    }

    protected override void OnDisabled() => StopWaiting();

    private void StopWaiting()
    {
        _awaited = null;
        EndLoading();
    }

    private void EndLoading()
    {
        _timeout?.Kill();
        Face.IsWaiting = false;
    }
}
