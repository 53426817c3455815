/*
 * Runs one timed play of a day's level, from the moment the view is shown until its result view
 * opens or the player leaves. Initialize reads the active attempt, resets the state of the last
 * play, loads the level and starts RunClockAsync, which alternates between a countdown and an
 * offer of extra time. _isGameFreezing and IsGameComplete steer that loop: the offer's callbacks
 * change them, and the loop sees the change when its wait ends. Meanwhile the board reports
 * progress to SetProcessBar, which records new stars. TimeFinished opens the result through
 * OpenFinishDialogAsync, which hands DailyChallengeEnding the outcome and this play's stars.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Flight;
using Quorvanta.Game.Play;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// The view "DailyChallenge": a day's level against the clock. It reports the stars as they are reached; the attempt is ended by
/// the result or by the question on leaving.
/// </summary>
public sealed class DailyChallengeController : BaseMainController
{
    /// <summary>
    /// A countdown's end is noticed up to about this much late, because RunsOutAsync looks at the
    /// level's clock only this often.
    /// </summary>
    private const float TimerCheckSeconds = 0.1f;
    private const float TimeUpBeatSeconds = 0.75f;
    private const float ExtraTimeRollSeconds = 0.7f;
    private const float MissingLevelLeaveSeconds = 1;

    private IMonthlyChallengeService _service = null!;
    private IInternetConnectivityService _connectivity = null!;
    private UiButtons _buttons = null!;
    private GameTimer _timer = null!;
    private DailyChallengeProcessBar _processBar = null!;
    private ItemToast _timerToast = null!;
    private MonthlyChallengeAttemptContext? _day;
    private TimeAllowance _time = null!;
    /// <summary>
    /// Set when a countdown runs out, when the level is completed and when no level could be
    /// loaded. Only gaining extra time or a new Initialize clears it.
    /// </summary>
    private bool _isGameFreezing;
    private bool _challengeCompleted;
    /// <summary>
    /// The highest star count this play has reported, without stars from earlier plays of the day.
    /// </summary>
    private int _runStars;

    /// <summary>
    /// True from the end of a countdown until the player gets time or the play is over. The offer's
    /// callbacks check it first, so a late or repeated answer does nothing.
    /// </summary>
    private bool IsWaitingOnExtraTimeOffer => _isGameFreezing && !IsGameComplete;

    public void Construct(IMonthlyChallengeService service, IInternetConnectivityService connectivity) =>
        (_service, _connectivity) = (service, connectivity);

    public override bool IsGameFreezing() => _isGameFreezing;

    public override void BackButtonClicked()
    {
        Sound.Instance.PlayButton();
        UiManager.ShowPanel(ViewNames.DailyChallengeExit, ShowOrder.OVERRIDE_CURRENT).Forget();
    }

    public override void OnComplete()
    {
        if (IsGameComplete)
            return;
        // _challengeCompleted is what later tells the result view that the level was solved;
        // TimeFinished leaves it false.
        _isGameFreezing = _challengeCompleted = true;
        Attempt?.Complete(TimeOfFinishLevel);
        _timer.Stop();
        base.OnComplete();
    }

    protected override PlayBoard BuildBoard() =>
        PlayBoard.AddTo(Object, voices => new DailyWordRegion(voices, SetProcessBar), headroom: 135);

    protected override void Build()
    {
        base.Build();
        _buttons = Object.AddChild("Buttons").Stretch().Add(new UiButtons(BackButtonClicked) { IsTimed = true });
        Object.Add(new DailyExtraWord(_buttons.ExtraWordButton));
        _processBar = Object.AddChild("Progress").Sized(860, 84).At(Anchor.Top, 0, 212).Add<DailyChallengeProcessBar>();
        SceneObject timer = Object.AddChild("Timer").Sized(350, 112).At(Anchor.Top, 0, UiButtons.TopLine);
        _timerToast = Object.AddChild("AddedTime").Add<ItemToast>();
        _timer = timer.Add(new GameTimer(Object.AddChild("DC_LowTimeVignette").Add<LowTimeVignette>()));
        // Tied to the view being shown, not to Build, so every showing starts with fresh state.
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Shown, Initialize);
    }

    protected override void OnDisabled()
    {
        // The screen was left neither by its result nor by its exit panel. The attempt stops counting as running, so that the service
        // closes it and pays its stars when the month is next read.
        if (_day is not null && _service.GetActiveAttempt() == _day)
            _service.ClearRuntimeAttempt();
        _day = null;
        base.OnDisabled();
    }

    protected override void OnApplicationQuit() => AbandonProgressionAttempt("app_closed");

    protected override GameLevel? GetCurrentLevel() => LevelsManager.Instance.GetDailyLevel();

    protected override void HandleCurrentLevel()
    {
        GameLevel? level = GetCurrentLevel();
        if (TryLoadLevel(level, expectedNumber: null, out string error))
            return;

        if (level is null)
        {
            MyDebug.LogWarning("Failed to load daily level, showing error to user");
        }
        else
        {
            MyDebug.LogException(
                new InvalidDataException("Daily Challenge level data validation failed"), $"Daily level was rejected before load. {error}");
        }

        // Marks the play as over, so that neither an offer of extra time nor OnComplete can act on
        // a level that never loaded.
        _isGameFreezing = IsGameComplete = true;
        // The attempt is closed as failed, or it would stay active without a level. For the
        // attempt id "a1" the result id is "a1:failed", the same form that DailyChallengeEnding
        // builds.
        if (_day is not null)
            _service.FinalizeActiveAttempt(success: false, $"{_day.AttemptId}:failed");
        LeaveWithProblem(ViewNames.DailyStreak, level is null ? MissingLevelLeaveSeconds : LeaveDelay);
    }

    protected override void CalculateScore() => ScoreHandler.FinalizeNormalGameplayScore();

    protected override void OnLevelFinished() => RunWhileEnabled(OpenFinishDialogAsync);

    private void Initialize()
    {
        GameState.CurrentLevelsType = GameState.LevelsType.DC;
        // Read before anything that depends on it: the time allowance, the star thresholds and the
        // attempt id below.
        _day = _service.GetActiveAttempt();
        _time = new TimeAllowance(_day, _connectivity);
        (_isGameFreezing, _challengeCompleted, _runStars, Attempt) = (false, false, 0, null);
        BaseInitialize();
        _timer.ResetTimer();
        _processBar.SetupStars(_day?.StarProgressThresholds ?? []);
        HandleCurrentLevel();
        // HandleCurrentLevel has already arranged the way out, so no progression attempt is made
        // and no clock starts.
        if (GameLevel is null)
            return;

        Attempt = new ProgressionAttempt(MonthlyChallengeRuntimeContext.GetProgressionLevel(), GameLevel, 0, _day?.AttemptId)
        {
            ProgressPercent = 0,
        };
        _buttons.PlayIntro();
        RunWhileEnabled(RunClockAsync);
        if (!Prefs.SeenDailyChallengeGameplayTutorial)
            RunWhileEnabled(ShowIntroMessageAsync);
    }

    /// <summary>
    /// The tutorial counts as seen only if ShowPanel returned a view. Otherwise the flag stays
    /// false and the next play tries again.
    /// </summary>
    private async Task ShowIntroMessageAsync(CancellationToken disabled) =>
        Prefs.SeenDailyChallengeGameplayTutorial =
            await UiManager.ShowPanel(ViewNames.DailyChallengeTutorial, ShowOrder.OVERRIDE_CURRENT) is not null;

    /// <summary>
    /// Gets the found share of the level, so 0.5 is kept as 50 percent. The service hears of stars
    /// only when the count rises: counts of 0, 1, 1, 2 lead to two calls, with 1 and then 2.
    /// </summary>
    private void SetProcessBar(float progress)
    {
        Attempt?.ProgressPercent = progress * 100;
        _processBar.SetProcessBar(progress);
        int stars = MonthlyChallengeStars.Count(progress, _day?.StarProgressThresholds);
        if (stars > _runStars)
            _service.RecordStars(_runStars = stars);
    }

    /// <summary>The countdown, and one more for every extra time that the player takes.</summary>
    private async Task RunClockAsync(CancellationToken disabled)
    {
        // The first round lasts BaseSeconds and each later one ExtraSeconds. The loop ends when
        // RunsOutAsync reports that the play finished first, or at the return below when no extra
        // time was gained.
        for (int seconds = _time.BaseSeconds; await RunsOutAsync(seconds, disabled); seconds = _time.ExtraSeconds)
        {
            // Freezes before the first wait, so that play stands still during the time-up beat,
            // and drops a line that is still being drawn.
            _isGameFreezing = true;
            Session.LineDrawer?.CancelCurrentGesture();
            _timer.PlayTimeUp();
            await Wait.Seconds(TimeUpBeatSeconds, disabled);
            await OfferExtraTimeAsync(disabled);
            if (IsGameComplete)
                return;
            await LandExtraTimeAsync(disabled);
        }
    }

    /// <summary>Counts on the level's clock, which any open panel stops. False when the play ends first.</summary>
    private async Task<bool> RunsOutAsync(int seconds, CancellationToken disabled)
    {
        // The player can finish the level while the extra seconds are still flying in, so the play
        // may be over before this countdown begins.
        if (IsGameComplete)
            return false;

        // The loop below compares the level's clock with this round's seconds alone, so the clock
        // has to start over. That also leaves the time of the flight uncounted.
        ResetTimeOfLevel();
        _timer.BeginCountdown(seconds);
        while (!IsGameComplete && TimeOfFinishLevel < seconds)
        {
            // Rounds up, so the timer shows 1 with 0.2 seconds left, and this loop never shows 0
            // while time remains.
            _timer.SetTime((int)MathF.Ceiling(seconds - TimeOfFinishLevel));
            await Wait.Seconds(TimerCheckSeconds, disabled);
        }

        return !IsGameComplete;
    }

    /// <summary>
    /// Offers extra time until the player gets some or the play is over. When another panel, such as the shop, replaces the offer, the
    /// offer comes again after it.
    /// </summary>
    private async Task OfferExtraTimeAsync(CancellationToken disabled)
    {
        while (IsWaitingOnExtraTimeOffer)
        {
            UiView? offer = _time.IsExtraTimeAvailable ? await UiManager.GetView(ViewNames.ExtraTimeVideo) : null;
            // GetView takes no token, so the screen may have been left while it loaded.
            disabled.ThrowIfCancellationRequested();
            // No extra time is available or its view could not be loaded; either way the play ends
            // as a timeout.
            if (offer is null)
            {
                TimeFinished();
                return;
            }

            offer.Object.Get<DailyChallengeTimeOut>().Configure(
                new ExtraTimeOffer(_time.ExtraSeconds, _time.CoinCost, _time.IsAdAvailable, AddExtraTime, BuyExtraTime, ExtraTimeFailed));
            await UiManager.ShowPanel(offer.ViewName, ShowOrder.REPLACE_CURRENT);
            // Wakes when the offer is answered or when no panel is showing. In the second case the
            // loop condition still holds, and the offer is made again.
            await Wait.Until(() => !IsWaitingOnExtraTimeOffer || !UiManager.IsPanelShowing, disabled);
        }
    }

    private void BuyExtraTime()
    {
        // Checked before the coins are spent, so that a second tap cannot pay twice.
        if (!IsWaitingOnExtraTimeOffer)
            return;
        if (!CurrencyController.TrySpendCoin(_time.CoinCost, "Continuity", "MonthlyChallengeExtraTime"))
        {
            // Play stays frozen and the offer unanswered, so OfferExtraTimeAsync returns to it
            // once the shop is closed.
            UiManager.ShowPanel(ViewNames.Shop, ShowOrder.REPLACE_CURRENT).Forget();
            return;
        }

        ChallengeAnalytics.TrackAnswer("monthly_challenge_extra_time", "coins", _time.CoinCost);
        AddExtraTime();
    }

    /// <summary>
    /// Both ways to extra time end here: BuyExtraTime after paying, and the offer's own callback.
    /// </summary>
    private void AddExtraTime()
    {
        if (!IsWaitingOnExtraTimeOffer)
            return;
        _time.ContinuesUsed++;
        // Lifts the freeze, which also ends the wait in OfferExtraTimeAsync and makes further
        // answers void.
        _isGameFreezing = false;
        UiManager.HideViewPanel(ViewNames.ExtraTimeVideo);
        // Has to come before the reset, since it hands over the clock's value that the reset
        // discards.
        Attempt?.KeepDurationAcrossReset(TimeOfFinishLevel);
        ResetTimeOfLevel();
    }

    private void ExtraTimeFailed()
    {
        if (IsWaitingOnExtraTimeOffer)
            TimeFinished();
    }

    /// <summary>Flies the extra seconds into the timer. The player can swipe meanwhile; the new countdown begins afterwards.</summary>
    private async Task LandExtraTimeAsync(CancellationToken disabled)
    {
        _timer.ResetTimer();
        await _timerToast.Setup(_time.ExtraSeconds, Object.ToWorld(new Vector2(0, -500)), _timer.Object.WorldCentre, scaleOut: true);
        _timer.PlayTimeAdded(_time.ExtraSeconds);
        await Wait.Seconds(ExtraTimeRollSeconds, disabled);
    }

    private void TimeFinished()
    {
        // Set first: it ends the offer's wait, makes RunClockAsync return and turns a later
        // OnComplete into a no-op.
        IsGameComplete = true;
        AbandonProgressionAttempt("timeout");
        ScoreHandler.ResetLevelScore();
        OnLevelFinished();
    }

    private async Task OpenFinishDialogAsync(CancellationToken disabled)
    {
        if (await UiManager.GetView(ViewNames.DailyChallengeFinish) is not { } result)
        {
            MyDebug.LogError("Daily Challenge finish view could not be loaded.");
            return;
        }

        disabled.ThrowIfCancellationRequested();
        // The result must be configured before the view is shown, because the view reads it in its
        // Setup.
        result.Object.Get<DailyChallengeEnding>().ConfigureResult(_challengeCompleted, _runStars);
        await ShowEndingAsync(result.ViewName, ShowOrder.REPLACE_CURRENT, disabled);
    }
}
