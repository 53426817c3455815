using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>Makes its button play a failed day again: at once, or after a video where the rules ask for one.</summary>
public sealed class ChallengeRetry : Component
{
    private readonly DayEntryButton _button = new(Icons.Replay);
    private IMonthlyChallengeService _service = null!;
    private IUiManager _uiManager = null!;
    private MonthlyChallengeAttemptContext? _failed;
    private bool _isInProgress;

    /// <summary>Once the failed attempt has ended.</summary>
    public bool IsPossible => _failed is { } failed && FindInCalendar(failed) is not null;

    public void Construct(IMonthlyChallengeService service, IUiManager uiManager) => (_service, _uiManager) = (service, uiManager);

    public void Offer(MonthlyChallengeAttemptContext? failed) =>
        (_failed, _isInProgress, _button.NeedsVideo) = (failed, false, failed is { RetryRequiresRewardedAd: true });

    protected override void Build() => Object.Add(_button).Face.Button.OnTapped(Retry);

    private void Retry()
    {
        if (_isInProgress)
            return;

        // Midnight has passed, so the retry now costs a video. This click only makes the button say so; the next one plays the video.
        if (!_button.NeedsVideo && _failed is { } failed && FindInCalendar(failed) is { RequiresRewardedAd: true })
        {
            _button.NeedsVideo = true;
            UiPanel.IgnoreRepeatedClick();
            return;
        }

        _isInProgress = true;
        _button.Breathe.Stop();
        ProductAnalytics.TrackMonthlyChallengeRetrySelected(
            _failed?.TrackId, _failed?.CalendarId, _failed?.CalendarYear ?? 0, _failed?.CalendarMonth ?? 0, _failed?.Day ?? 0,
            _failed?.AttemptId, _button.NeedsVideo ? "rewarded_video" : "free");
        ChallengeAnalytics.TrackAnswer("monthly_challenge_ending", "retry", attempt: _failed);
        Start(_failed, rewardedAdCompleted: false);
    }

    /// <summary>
    /// Null if the day cannot be played again, and once its month has ended: its number then stands for another day.
    /// </summary>
    private MonthlyChallengeDayPresentation? FindInCalendar(MonthlyChallengeAttemptContext attempt)
    {
        MonthlyChallengePanelModel month = _service.GetPanelModel(0);
        return month.IsMonth(attempt.CalendarYear, attempt.CalendarMonth) && month.Days[attempt.Day - 1] is { IsPlayable: true } day
            ? day
            : null;
    }

    /// <param name="day">Carried along: the reward may come when the screen has been used for another day.</param>
    private void Start(MonthlyChallengeAttemptContext? day, bool rewardedAdCompleted)
    {
        if (rewardedAdCompleted && !_button.MayStartNow)
            return;

        if (day is not null && FindInCalendar(day) is null)
        {
            if (IsActiveAndEnabled)
                _uiManager.LeaveFor(ViewNames.DailyStreak).Forget();
            return;
        }

        MonthlyChallengeStartResult result = _service.StartFailedEndingRetry(day?.Day ?? 0, rewardedAdCompleted);
        if (result.Success)
        {
            ChallengeAnalytics.TrackStarted(result.AttemptContext, attemptNumber: 0);
        }
        else if (result.FailureReason == MonthlyChallengeStartFailureReason.RewardedAdRequired)
        {
            _button.WatchVideo("MonthlyChallengeFailedRetry", onRewarded: () => Start(day, rewardedAdCompleted: true), Fail);
        }
        else
        {
            MyDebug.LogWarning($"[MonthlyChallenge] Failed-ending retry failed: {result.FailureReason}");
            Fail(result.FailureReason.ToString(), LocalizeStringKey.Alert.GeneralProblemAlert);
        }

        void Fail(string reason, LocalizeKey message)
        {
            ProductAnalytics.TrackMonthlyChallengeAttemptStartFailed(
                day?.TrackId, day?.CalendarId, day?.CalendarYear ?? 0, day?.CalendarMonth ?? 0, day?.Day ?? 0, "failed_ending", reason);
            _isInProgress = false;
            _button.Breathe.Play();
            MonthlyChallengeToast.Show(_uiManager, message);
        }
    }
}
