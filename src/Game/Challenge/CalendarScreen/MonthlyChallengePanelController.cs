/*
 * Runs the calendar screen. BeginVisit draws the month when the view starts to show and hands the
 * last finished attempt to the celebration; after that each tap, language change or failure
 * fetches a new model and redraws through Show. Starting a day goes from StartSelectedDay to
 * Start. If the service asks for a video, the reward leads through UnlockAsync back to Start, this
 * time with the ad marked as completed. Failures of the start or of the video end in Fail, which
 * frees the button again.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>The view "DailyStreak": the calendar, where a day is picked and started. All that it shows comes from the service.</summary>
public sealed class MonthlyChallengePanelController : Component
{
    private const float TopLine = 86;
    private const float SheetWidth = 992;
    private const float UnlockSeconds = 0.6f;
    private const string FromCalendar = "calendar";
    private const string FromAd = "calendar_ad";

    private IMonthlyChallengeService _service = null!;
    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private MilestoneTrack _track = null!;
    private MonthSheet _sheet = null!;
    private DayEntryButton _start = null!;
    private SceneObject _next = null!;
    private CalendarCelebration _celebration = null!;
    private MonthlyChallengePanelModel _month = null!;
    /// <summary>
    /// Turns away further taps on the start button. Start sets it; a failure, a changed month or a
    /// new visit clears it. After a successful start it stays set.
    /// </summary>
    private bool _startInProgress;

    public void Construct(
        IMonthlyChallengeService service, IUiManager uiManager, AdManager adManager, IInternetConnectivityService connectivity) =>
        (_service, _uiManager, _adManager, _connectivity) = (service, uiManager, adManager, connectivity);

    protected override void Build()
    {
        Object.AddIconButton("Back", Icons.Back).At(Anchor.TopStart, 88, TopLine).Object
            .Add(new ButtonGotoMain(ViewNames.Home) { KeyCode = Key.Escape });
        Object.AddIconButton("Help", Icons.Help, onTapped: ShowStreakTutorial).At(Anchor.TopStart, 206, TopLine);
        Object.AddBand("Title", "CHALLENGE/CALENDAR/TITLE", height: 92).At(Anchor.Top, -24, TopLine).MaxWidth = 440;
        CoinCounter.AddTo(Object);

        SceneObject page = Object.AddChild("Page").Sized(SheetWidth, 1680).At(Anchor.Centre, 0, 50);
        _track = page.AddChild("Track").Sized(SheetWidth, 306).Pivoted(Anchor.Top).At(Anchor.Top).Add<MilestoneTrack>();
        _sheet = page.AddChild("Sheet").Sized(SheetWidth, 1130).Pivoted(Anchor.Top).At(Anchor.Top, 0, 340).Add(new MonthSheet(SelectDay));
        _start = AddWayOn(page, "Start", null, onTapped: StartSelectedDay).Add(new DayEntryButton(Icons.Play));
        _next = AddWayOn(page, "Next", "CHALLENGE/NEXT", onTapped: null);
        _next.Add(new ButtonGotoMain(ViewNames.Home));
        // Takes the sheet, the track and the start button, so it is made after them.
        _celebration = Object.Add(new CalendarCelebration(_sheet, _track, _start));

        // A screen is there at once, and its parts arrive. This one is a large sheet, which would cover the garden within a frame.
        UiView view = Object.Get<UiView>();
        view.When(DisplayableLayoutStateEnum.Showing, () => view.UiAnimation.Show(onFinished: null));
        view.When(DisplayableLayoutStateEnum.Showing, BeginVisit);
        // Greet reads _month, which BeginVisit has set by then.
        view.When(DisplayableLayoutStateEnum.Shown, Greet);
    }

    /// <summary>
    /// The month's title and the button's text come from the model as finished strings, so a new
    /// language needs a new model.
    /// </summary>
    protected override void OnEnabled() => LanguageHandler.OnChangeLanguage += Refresh;

    protected override void OnDisabled() => LanguageHandler.OnChangeLanguage -= Refresh;

    private static SceneObject AddWayOn(SceneObject page, string name, LocalizeKey? label, Action? onTapped) =>
        page.AddButton(name, label, ButtonLook.Primary, Icons.Next, onTapped).Sized(700, 160).At(Anchor.Bottom, 0, -84).Object;

    private void BeginVisit()
    {
        Scenery.Show(Garden.Play);
        Music.Instance.Play(Music.Type.Menu);
        GameState.CurrentLevelsType = GameState.LevelsType.None;
        _startInProgress = false;
        // Comes before the celebration, which is given the _month set here. Day 0 names no day;
        // the returned model says which one is selected.
        Show(selectedDay: 0);
        _celebration.Play(_month, MonthlyChallengeRuntimeContext.ConsumeLastFinishedAttempt(), Refresh);
    }

    private void Greet()
    {
        ProductAnalytics.TrackMonthlyChallengeCalendarOpened(
            _month.TrackId, _month.CalendarId, _month.CalendarYear, _month.CalendarMonth, _month.SelectedDay.Day,
            _month.CompletedDaysCount);
        if (Prefs.SeenDailyChallengeStreakTutorial)
            return;
        Prefs.SeenDailyChallengeStreakTutorial = true;
        ShowStreakTutorial();
    }

    private void ShowStreakTutorial() => _uiManager.ShowPanel(ViewNames.StreakTutorial, ShowOrder.OVERRIDE_CURRENT).Forget();

    private void Refresh()
    {
        // Late callbacks, such as a failed video, can arrive when the screen is no longer active.
        // The next visit redraws it in any case.
        if (IsActiveAndEnabled)
            Show(_month.SelectedDay.Day);
    }

    private void Show(int selectedDay)
    {
        _month = _service.GetPanelModel(selectedDay);
        _sheet.Show(_month);
        // Stars still to be celebrated are held back, so that the track can count up to them: 12
        // stars with 2 pending show as 10.
        _track.Show(_month, _month.StarCount - _celebration.PendingStarGain);

        MonthlyChallengeDayPresentation day = _month.SelectedDay;
        // Start and Next lie in the same place, and exactly one of them is shown.
        _start.Object.SetActive(day.IsPlayable);
        _start.Face.Label.Value = day.StartButtonText;
        _start.NeedsVideo = day.RequiresRewardedAd;
        _next.SetActive(!day.IsPlayable);
    }

    private void SelectDay(int number)
    {
        Show(number);
        // Read after Show, which has replaced _month with the model for the tapped day.
        MonthlyChallengeDayPresentation day = _month.SelectedDay;
        ProductAnalytics.TrackMonthlyChallengeDaySelected(
            _month.TrackId, _month.CalendarId, _month.CalendarYear, _month.CalendarMonth, day.Day, day.State.ToString(), day.AttemptCount,
            day.ChallengeContentId);
    }

    private void StartSelectedDay()
    {
        if (_startInProgress)
            return;

        // If the calendar was left open overnight, the button may call a day free that now costs a video, or name a day of last month. The
        // calendar is then redrawn, and nothing starts.
        MonthlyChallengePanelModel now = _service.GetPanelModel(0);
        if (now.IsMonth(_month.CalendarYear, _month.CalendarMonth) && now.Today == _month.Today)
            Start(_month, rewardedAdCompleted: false);
        else
            Show(selectedDay: 0);
    }

    /// <param name="asked">The month as it was at the click: a late reward starts that day, whatever is selected by then.</param>
    private void Start(MonthlyChallengePanelModel asked, bool rewardedAdCompleted)
    {
        // The first try is made without a video, and the service decides whether one is needed. It
        // refuses with RewardedAdRequired, and the reward then brings a second call with
        // rewardedAdCompleted set.
        _startInProgress = true;
        MonthlyChallengeStartResult result = _service.StartCalendarAttempt(asked.SelectedDay.Day, rewardedAdCompleted);
        if (result.Success)
        {
            // The model dates from before the start, so a day with two earlier attempts reports
            // number 3.
            ChallengeAnalytics.TrackStarted(result.AttemptContext, asked.SelectedDay.AttemptCount + 1);
        }
        else if (result.FailureReason == MonthlyChallengeStartFailureReason.RewardedAdRequired)
        {
            // Tied to the life of this component and not to its being enabled, so a reward that
            // arrives while the screen is inactive is still handled.
            _start.WatchVideo(
                "MonthlyChallengeCalendarEntry", onRewarded: () => RunWhileAlive(destroyed => UnlockAsync(asked, destroyed)),
                onFailed: (reason, message) => FailAd(asked, reason, message));
        }
        else
        {
            (string what, string source) = rewardedAdCompleted ? ("Rewarded calendar start", FromAd) : ("Start", FromCalendar);
            MyDebug.LogWarning($"[MonthlyChallenge] {what} failed: {result.FailureReason}");
            Fail(asked, source, result.FailureReason.ToString(), LocalizeStringKey.Alert.GeneralProblemAlert);
        }
    }

    private async Task UnlockAsync(MonthlyChallengePanelModel asked, CancellationToken destroyed)
    {
        // Asked here and again after the wait, because the answer may change during the unlock
        // animation.
        if (!_start.MayStartNow)
            return;

        // Set again, because a new visit during the video would have cleared it.
        _startInProgress = true;
        // The animation is skipped on an inactive screen, but the start goes on.
        if (IsActiveAndEnabled)
            _sheet.CellOf(asked.SelectedDay.Day).PlayUnlock();
        await Wait.Seconds(UnlockSeconds, destroyed);
        if (!_start.MayStartNow)
            return;

        // The service knows a day by its number alone, and the month may have ended during the video.
        if (_service.GetPanelModel(0).IsMonth(asked.CalendarYear, asked.CalendarMonth))
        {
            Start(asked, rewardedAdCompleted: true);
        }
        else
        {
            _startInProgress = false;
            Show(selectedDay: 0);
        }
    }

    private void FailAd(MonthlyChallengePanelModel asked, string reason, LocalizeKey message)
    {
        // A missing video while offline is reported as a network problem, both in the event and to
        // the player.
        if (reason == DayEntryButton.NoVideo && _connectivity.IsOffline)
            (reason, message) = ("offline", LocalizeStringKey.Alert.UnavailableNetworkAlert);
        Fail(asked, FromAd, reason, message);
    }

    private void Fail(MonthlyChallengePanelModel asked, string entrySource, string reason, LocalizeKey message)
    {
        // Reports the day that was asked for, which need not be the one selected by now.
        ProductAnalytics.TrackMonthlyChallengeAttemptStartFailed(
            asked.TrackId, asked.CalendarId, asked.CalendarYear, asked.CalendarMonth, asked.SelectedDay.Day, entrySource, reason);
        _startInProgress = false;
        MonthlyChallengeToast.Show(_uiManager, message);
        Refresh();
    }
}
