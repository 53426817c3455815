using Quorvanta.Game.Challenge;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using static Quorvanta.Game.Notifications.NotificationRecords;

namespace Quorvanta.Game.Notifications;

/// <summary>
/// Calls the player back. Leaving the game, or minimising it, schedules a fresh batch of notifications; coming back cancels it,
/// and honours the one that was clicked.
/// </summary>
public sealed class NotificationController : Component
{
    private IUiManager _uiManager = null!;
    private IMonthlyChallengeService _monthlyChallengeService = null!;
    private ChallengeExit _challengeExit = null!;
    private GameplaySession _session = null!;
    private LocalNotificationService _service = null!;
    private CoinPrizes _prizes = null!;
    private IReadOnlyList<string> _openingArguments = [];
    private LocalNotificationPayload? _pendingOpenedNotification;
    private bool _wasPendingTried;
    private bool _handledAppExit;
    private bool _isQuitting;

    public static NotificationController Instance => App.Service<NotificationController>();

    /// <summary>The opened notification revealed letters, and the player has yet to be taken to them.</summary>
    public bool HasUnlockedLetter { get; private set; }

    private bool IsPastSplash => _uiManager.CurrentMain is not ("" or ViewNames.SplashScreen);

    public void Construct(
        IUiManager uiManager,
        IMonthlyChallengeService monthlyChallengeService,
        ChallengeExit challengeExit,
        GameplaySession session,
        LocalNotificationService service,
        IFlowSetter flowSetter,
        IFlowDirector flowDirector,
        ICoinGrantFlow coinGrantFlow)
    {
        (_uiManager, _monthlyChallengeService, _challengeExit, _service) = (uiManager, monthlyChallengeService, challengeExit, service);
        _session = session;
        _prizes = new CoinPrizes(flowSetter, flowDirector, coinGrantFlow);
    }

    /// <summary>Honours the notification that opened the game, when there is one. A letter waits until the levels are loaded.</summary>
    public void HandleNotifications()
    {
        if (_isQuitting || _pendingOpenedNotification is not { } payload
            || (payload.Type == LocalNotificationTypes.Letter && !LevelsManager.Instance.MainLevelsReady))
            return;

        _wasPendingTried = true;
        Guard.Run(() => HandleUnlockAndRewards(payload), failure => MyDebug.LogException(failure, "HandleNotifications failed"));
    }

    /// <summary>The splash has taken the player to the letters. A later splash of this run leads home again.</summary>
    public void CountLetterAsShown() => HasUnlockedLetter = false;

    protected override void OnCreated()
    {
        _openingArguments = App.Current.Arguments;
        App.Current.ArgumentsReceived += OnSecondStart;
        _prizes.Resume();
        CaptureOpenedNotification("launch");
    }

    protected override void OnStart()
    {
        RunWhileAlive(_service.RequestPermissionAsync);

        // If the game was minimised within its very first frames, it has scheduled a new batch already, which must stay.
        if (!_handledAppExit)
            CancelNotificationsBecauseAppIsActive("launch");
    }

    protected override void OnDestroyed() => App.Current.ArgumentsReceived -= OnSecondStart;

    protected override void OnApplicationPause(bool paused)
    {
        if (paused)
            PlayerGetOutGameSafe("pause");
        else
            ComeBack("resume");
    }

    protected override void OnApplicationQuit()
    {
        PlayerGetOutGameSafe("quit");
        _isQuitting = true;
    }

    private static void CancelNotificationsBecauseAppIsActive(string source) => Guard.Run(() =>
    {
        LocalNotificationService.CancelAllNotifications();
        MyDebug.Info($"CancelAllNotifications because app is active. source={source}");
    }, failure => MyDebug.LogError($"CancelNotificationsBecauseAppIsActive failed. source={source}. {failure}"));

    /// <summary>A click on a notification while the game is minimised: the window comes to the front next.</summary>
    private void OnSecondStart(IReadOnlyList<string> arguments)
    {
        if (_handledAppExit)
            _openingArguments = arguments;
    }

    private void ComeBack(string source)
    {
        if (_isQuitting)
            return;

        _handledAppExit = false;

        // Capture before cancelling: the clicked notification's payload is read from the schedule, which cancelling empties.
        CaptureOpenedNotification(source);
        CancelNotificationsBecauseAppIsActive(source);
        HandleNotifications();
        if (!OpenGameplayAfterLetterNotification())
            _prizes.ShowWaiting();
    }

    private void PlayerGetOutGameSafe(string source)
    {
        if (_isQuitting)
            return;
        if (_handledAppExit)
        {
            MyDebug.Info($"PlayerGetOutGame skipped because it was already handled. source={source}");
            return;
        }

        _handledAppExit = true;
        Guard.Run(() => PlayerGetOutGame(source), failure => MyDebug.LogError($"PlayerGetOutGame failed. source={source}. {failure}"));
    }

    private void PlayerGetOutGame(string source)
    {
        MyDebug.Info($"PlayerGetOutGame started. source={source}");
        HasUnlockedLetter = false;

        // A clicked notification that was tried in vain is dropped. Tried again at the next return, a letter notification would reveal a
        // letter that the new batch has promised.
        if (_wasPendingTried)
            _pendingOpenedNotification = null;

        Prefs.SetActionTime("out_game");
        Guard.Run(
            LocalNotificationService.CancelAllNotifications, failure => MyDebug.LogError($"CancelAllNotifications failed: {failure}"));
        new NotificationBatch(_monthlyChallengeService).Schedule();
        MyDebug.Info($"PlayerGetOutGame finished. source={source}");
    }

    private void CaptureOpenedNotification(string source)
    {
        string? text = LocalNotificationService.AppWasOpenFromNotification(_openingArguments);
        _openingArguments = [];
        if (string.IsNullOrWhiteSpace(text))
            return;

        if (LocalNotificationPayload.Parse(text) is not { } payload)
            MyDebug.LogError($"Invalid local notification payload. source={source}");
        else if (payload.BatchId != ActiveBatchId)
            MyDebug.Info($"Ignored stale local notification '{payload.Id}'. source={source}");
        else if (payload.Id != LastProcessedId)
            (_pendingOpenedNotification, _wasPendingTried) = (payload, false);
    }

    private void HandleUnlockAndRewards(LocalNotificationPayload payload)
    {
        bool isHandled = payload.Type switch
        {
            LocalNotificationTypes.Letter => HasUnlockedLetter = PromisedLetters.UnlockLettersFromNotification(payload),
            LocalNotificationTypes.Coin => _prizes.QueueScheduledReward(payload),
            LocalNotificationTypes.Reminder or LocalNotificationTypes.DailyChallenge => true,
            _ => false,
        };
        if (!isHandled)
        {
            MyDebug.LogError($"Could not handle local notification '{payload.Id}'");
            return;
        }

        // A prize counts as processed only once it is paid.
        _pendingOpenedNotification = null;
        if (payload.Type != LocalNotificationTypes.Coin)
            LastProcessedId = payload.Id;
    }

    /// <summary>
    /// Opens the level in which a notification has revealed letters. Not during the splash, which opens that level itself.
    /// </summary>
    private bool OpenGameplayAfterLetterNotification()
    {
        if (!HasUnlockedLetter || !IsPastSplash)
            return false;

        HasUnlockedLetter = false;
        _challengeExit.EndRunningAttempt();
        (_session.Controller as MainController)?.Leave("back_to_menu");
        GameState.CurrentLevel = Prefs.UnlockedLevel;
        _uiManager.ShowMain(ViewNames.Main).Forget();
        return true;
    }
}
