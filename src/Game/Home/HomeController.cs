using Quorvanta.Game.Account;
using Quorvanta.Game.Economy.Store;
using R3;

namespace Quorvanta.Game.Home;

/// <summary>The view "Home". Every visit settles up with the account and gives the flow director its turn for one prompt.</summary>
public sealed class HomeController : BaseController
{
    private HomeMenu _menu = null!;
    private bool _isHomeShown;

    protected override void Build() => _menu = Object.Add<HomeMenu>();

    protected override void OnCreated() => Object.Get<UiView>().OnStateChanged.Subscribe(OnViewState).RegisterTo(WhileAlive);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Scenery.Show(Garden.Home);
        FirebaseMessagingService.PendingNotificationChanged += HandleInGameNotification;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        FirebaseMessagingService.PendingNotificationChanged -= HandleInGameNotification;
    }

    protected override void OnApplicationFocus(bool focused)
    {
        base.OnApplicationFocus(focused);
        if (focused)
            RunWhileEnabled(AskForLevelsAsync);
    }

    // This listener stays while the screen is hidden, since the answer may come after the player has left. It ends here, or a destroyed
    // screen would collect the inventory as well as its successor.
    protected override void OnDestroyed() => PlayFabController.OnPlayerLevelRecieved -= OnLevelReceived;

    /// <summary>
    /// The player may have gone on at another computer. Only the levels are asked for: the inventory might change a reward on screen.
    /// </summary>
    private static async Task AskForLevelsAsync(CancellationToken disabled)
    {
        // The click that closes a window in the background brings it to the front first, and quitting would wait for the answer.
        await Wait.RealSeconds(0.3, disabled);
        PlayFabController.UpdatePlayerLevel();
    }

    private void OnViewState(DisplayableLayoutStateEnum state)
    {
        if (state == DisplayableLayoutStateEnum.Shown)
        {
            _isHomeShown = true;
            TestFunctions.LogFcmToken();
            Initialize();
            _menu.PlayIntro();
        }
        else if (state == DisplayableLayoutStateEnum.Hiding)
        {
            _isHomeShown = false;
            _menu.PlayOutro();
        }
    }

    // The order matters: SetGate chooses one prompt from those that were handed to the flow director before it.
    private void Initialize()
    {
        UiManager.PreloadViews().Forget();
        RemoteConfigController.Instance.RequestHomeRemoteConfigRetry();
        Music.Instance.Play(Music.Type.Menu);
        GameState.CurrentLevelsType = GameState.LevelsType.None;
        StoreEventHandler.Instance.SettleOpenPurchase();
        RecordVisit();
        CheckGiveUpdateReward();
        ConsumePendingPushNotification();
        _menu.LiveOpsContainer.Initialize();
        FlowDirector.SetGate(GateState.HomeStart);
        AdManager.ShowBannerAd();
    }

    private void RecordVisit()
    {
        if (!Prefs.IsFirstVisitGame())
        {
            CheckLevels();
            TimeController.SetLastPlayTime();
        }
        else if (!Prefs.FirstAskLanguage)
        {
            Prefs.SetFirstVisitGame();
        }
    }

    private void CheckLevels()
    {
        // The check of an earlier visit may still be unanswered.
        PlayFabController.OnPlayerLevelRecieved -= OnLevelReceived;
        PlayFabController.OnPlayerLevelRecieved += OnLevelReceived;
        PlayFabController.UpdatePlayerLevel();
    }

    private void OnLevelReceived(LevelToRetrieveModel levels)
    {
        PlayFabController.OnPlayerLevelRecieved -= OnLevelReceived;

        // On the map nobody else listens.
        ManagePlayerStat(levels);
        if (!PlayFabController.IsProgressRecoveryConsentRequired)
            PlayFabController.ManageInventory(handleCoins: true);
    }

    private void CheckGiveUpdateReward()
    {
        bool wasUpdated =
            !Version.TryParse(Prefs.GameUpdateRewardVersion, out Version? promisedBy) || Version.Parse(App.Current.Version) > promisedBy;
        if (Prefs.GameUpdateReward > 0 && wasUpdated)
            FlowSetter.SetForcedGift(IFlowSetter.UpdateGiftId);
    }

    private bool ConsumePendingPushNotification()
    {
        if (!FirebaseMessagingService.TryConsumePendingNotification(out IReadOnlyDictionary<string, string>? data))
            return false;
        if (!PushNotificationFlowModel.TryCreate(data, out PushNotificationFlowModel? push))
        {
            MyDebug.LogError("Invalid Firebase push notification payload.");
            return false;
        }

        FlowSetter.SetPushNotification(push);
        ProductAnalytics.TrackNotificationOpened(
            push.Type.ToString(), FirebaseMessagingService.GetNotificationTarget(data["Status"]), "firebase");
        return true;
    }

    private void HandleInGameNotification(bool hasNotif)
    {
        if (hasNotif && _isHomeShown && ConsumePendingPushNotification())
            FlowDirector.TryShowPendingNotification();
    }
}
