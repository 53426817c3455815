using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Flow;

/// <inheritdoc cref="IFlowDirector"/>
public sealed class GameFlowDirector(
    IUiManager uiManager, IInternetConnectivityService connectivity, AdManager adManager, ICoinGrantFlow coinGrantFlow)
    : IFlowDirector, IFlowSetter, IDataSyncer, IDisposable
{
    private const string SpecialRewardTutorialFlowId = "special_reward_tutorial";
    private const string RewardAdHintTutorialFlowId = "reward_ad_hint_tutorial";
    private const string LoginRequestFlowId = "settings_login";
    private const double ShowDelaySeconds = 0.1;

    private readonly FlowConfig _flowConfig = new();
    private readonly FlowHistory _history = new();
    private readonly FlowLimits _limits = new();
    private readonly FlowPreconditions _preconditions = new(connectivity, adManager);
    private readonly CustomFlowController _presenter = new(uiManager, coinGrantFlow);
    private readonly CancellationTokenSource _alive = new();
    private readonly List<LiveOpsModel> _liveOps = [];
    private readonly List<GiftModel> _remoteGifts = [];
    private readonly HashSet<string> _forcedGifts = [];
    private readonly HashSet<FlowItemConfig> _showingFlows = [];
    private readonly List<PushNotificationFlowModel> _pushNotifications = [];
    private Task _opening = Task.CompletedTask;
    private NotificationPrizeFlowModel? _notificationPrize;
    private bool _isInitialized;
    private bool _isSyncDue;
    private bool _isWaitingForDialog;

    public GateState Gate { get; private set; }

    public bool IsQuiet =>
        Gate is GateState.HomeStart or GateState.InGame && _opening.IsCompleted && _showingFlows.Count == 0 && !Restores.IsShowing
        && !uiManager.IsPanelShowing && !uiManager.IsPanelInTheWay && !uiManager.IsCovered;

    /// <summary>As the player counts, from 1.</summary>
    private static int HighestLevel => Prefs.MaxUnlockedLevel + 1;

    /// <summary>Made on first use, because it asks this director when home is quiet.</summary>
    private RestoreOffers Restores => field ??= new(
        uiManager, _presenter,
        isHomeQuiet: () => _isInitialized && Gate == GateState.HomeStart && uiManager.CurrentMain == ViewNames.Home && IsQuiet,
        _alive.Token);

    /// <summary>These screens are reached from the home screen and pass no gate of their own.</summary>
    private bool HasLeftHome => uiManager.CurrentMain is ViewNames.Chapter or ViewNames.DailyStreak or ViewNames.DailyChallenge;

    public void Initialize() => LoadAsync().Forget();

    public void Dispose() => _alive.Cancel();

    public void SetGate(GateState gate)
    {
        bool followsCompletedLevel = Gate == GateState.GameEnd;
        Gate = gate;
        Restores.BeginVisit();
        WhenUncovered(() => Pass(gate, followsCompletedLevel));
    }

    public int FirstLevelOf(string flowId) => _flowConfig.AllFlows.FirstOrDefault(flow => flow.Id == flowId)?.MinLevelToShow ?? 1;

    public void TryShowPendingNotification() => WhenUncovered(() => ShowPendingNotification());

    public void TryShowPendingRequiredFlow() => WhenUncovered(() =>
    {
        if (_isInitialized)
            ShowForcedFlow();
    });

    public bool ReportFlow(string flowId)
    {
        if (DueInGameFlow(flowId) is not { } flow)
            return false;
        ShowFlowAsync(flow).Forget();
        return true;
    }

    public async Task ReportFlow(string flowId, IFlowLayer flowLayer)
    {
        if (DueInGameFlow(flowId) is { } flow && await ShowFlowAsync(flow, flowLayer) is { } view)
            flowLayer.SetLayerOrder(view.SortingLayer, view.SortingOrder + 1);
    }

    /// <summary>
    /// Who comes from an old version or takes over progress has passed the tutorials and requests up to that level: they count as seen. The
    /// lessons about videos begin where the configuration says. The request to sign in stays: until then the account may be read-only.
    /// </summary>
    public void SyncData()
    {
        _isSyncDue = !_isInitialized;
        foreach (FlowItemConfig flow in _flowConfig.AllFlows)
        {
            bool isPassed = flow.Rank is FlowRank.Fix or FlowRank.Tech or FlowRank.Ask
                && flow.MinLevelToShow >= 1 && flow.MinLevelToShow <= HighestLevel;
            if (isPassed && flow.Id is not (SpecialRewardTutorialFlowId or RewardAdHintTutorialFlowId or LoginRequestFlowId))
                FlowHistory.MarkShownToday(flow);
        }
    }

    public void SetLoadLevel(LevelToRetrieveModel levelToRetrieve) => Restores.Set(levelToRetrieve);

    public void ClearLoadLevel() => Restores.Clear();

    public void SetLiveOpsFlow(LiveOpsModel liveOps)
    {
        if (!_liveOps.Exists(pending => pending.Uuid == liveOps.Uuid))
            _liveOps.Add(liveOps);
    }

    public void ClearLiveOpsFlow() => _liveOps.Clear();

    public void SetRemoteGift(GiftModel gift)
    {
        if (!_remoteGifts.Contains(gift))
            _remoteGifts.Add(gift);
    }

    public void ClearRemoteGift() => _remoteGifts.Clear();

    public void SetForcedGift(string giftId) => _forcedGifts.Add(giftId);

    public void ClearForcedGift() => _forcedGifts.Clear();

    public void SetPushNotification(PushNotificationFlowModel notification)
    {
        // A new push message replaces those that are waiting, except the ones that carry a prize.
        _pushNotifications.RemoveAll(pending => pending.Type != PushNotificationType.Prize);
        _pushNotifications.Add(notification);
    }

    public void ClearPushNotification() => _pushNotifications.Clear();

    public void SetNotificationPrize(NotificationPrizeFlowModel notification) => _notificationPrize = notification;

    public void ClearNotificationPrize() => _notificationPrize = null;

    private async Task LoadAsync()
    {
        _limits.Settings = await FlowConfig.LoadSettingsAsync();
        await _flowConfig.LoadConfig();
        _isInitialized = true;
        if (_isSyncDue)
            SyncData();
    }

    /// <summary>Runs the prompt once no ad covers the game, unless the gate changes first. After a level, home opens under an ad.</summary>
    private void WhenUncovered(Action prompt)
    {
        GateState gate = Gate;
        if (uiManager.IsCovered)
            LaterAsync().Forget();
        else
            prompt();

        async Task LaterAsync()
        {
            await Wait.Until(() => !uiManager.IsCovered, _alive.Token);
            if (Gate == gate)
                prompt();
        }
    }

    private void Pass(GateState gate, bool followsCompletedLevel)
    {
        FlowHistory.PutRight(_flowConfig.AllFlows);
        if (ShowPendingNotification() || !_isInitialized)
            return;

        _limits.BeginPass();
        if (ShowForcedFlow())
            return;

        IReadOnlyList<FlowItemConfig> flows = _flowConfig.GetFlowsByGate(gate);
        foreach (FlowItemConfig flow in flows)
        {
            bool fitsTheMoment = gate != GateState.HomeStart || !flow.WhenCompletedLevel || followsCompletedLevel;
            if (flow.TargetOS != OsType.iOS && _limits.Allows(flow, gate) && IsActive(flow) && fitsTheMoment && TryStart(flow))
                break;
        }

        if (gate == GateState.GameStart && flows.Count > 0)
            SwitchToInGameAsync().Forget();
    }

    private bool ShowPendingNotification()
    {
        if (Gate != GateState.HomeStart || HasLeftHome || (_notificationPrize is null && _pushNotifications.Count == 0))
            return false;

        // Shown now, the notification would push aside what is open, such as the once-a-day wheel or another prize's message.
        if (!IsQuiet)
        {
            ShowNotificationAfterDialogAsync().Forget();
        }
        else if (_notificationPrize is { } prize)
        {
            _notificationPrize = null;
            _opening = _presenter.ShowNotificationPrize(prize);
        }
        else
        {
            PushNotificationFlowModel push = _pushNotifications[0];
            _pushNotifications.RemoveAt(0);
            _opening = _presenter.ShowPushNotification(push);
        }

        return true;
    }

    private async Task ShowNotificationAfterDialogAsync()
    {
        if (_isWaitingForDialog)
            return;

        _isWaitingForDialog = true;
        while (_notificationPrize is not null || _pushNotifications.Count > 0)
        {
            await Wait.Until(() => IsQuiet, _alive.Token);
            if (uiManager.CurrentMain != ViewNames.Home || !ShowPendingNotification())
                break;
        }

        _isWaitingForDialog = false;
    }

    private bool ShowForcedFlow()
    {
        // Forced prompts wait for the home screen, except a switch of accounts.
        if (Gate != GateState.HomeStart && !Restores.MayComeAnywhere)
            return false;
        if (Restores.TryShow())
            return true;

        if (!_forcedGifts.Contains(IFlowSetter.UpdateGiftId))
            return false;
        (_opening = _presenter.UpdateGift(onClaimed: () => _forcedGifts.Remove(IFlowSetter.UpdateGiftId))).Forget();
        return true;
    }

    private bool IsActive(FlowItemConfig flow) =>
        HighestLevel >= flow.MinLevelToShow && HighestLevel <= (flow.MaxLevelToShow ?? int.MaxValue)
        && _history.Allows(flow) && _preconditions.AreMet(flow.Precondition);

    private FlowItemConfig? DueInGameFlow(string flowId) =>
        Gate == GateState.InGame && _flowConfig.GetFlowById(GateState.InGame, flowId) is { } flow && IsActive(flow) ? flow : null;

    /// <summary>False for a flow that stands for a gift or an offer when none is waiting.</summary>
    private bool TryStart(FlowItemConfig flow)
    {
        switch (flow.ExternalFlowType)
        {
            case ExternalFlowType.None:
                ShowFlowAsync(flow).Forget();
                return true;
            case ExternalFlowType.Gift when _remoteGifts is [var gift, ..]:
                (_opening = _presenter.ShowGiftPopup(gift, onHidden: () => _remoteGifts.Remove(gift))).Forget();
                break;
            case ExternalFlowType.Bundle when _liveOps is [var offer, ..]:
                _liveOps.RemoveAt(0);
                (_opening = _presenter.ShowBundle(offer)).Forget();
                break;
            default:
                return false;
        }

        _limits.Count(flow, Gate);
        return true;
    }

    private async Task<UiView?> ShowFlowAsync(FlowItemConfig flow, IFlowLayer? pointedAt = null)
    {
        // A double tap reports a flow twice, and the second showing would close the first as a lesson already seen.
        if (!_showingFlows.Add(flow))
            return null;

        UiView? view = null;
        UiView? screen = uiManager.CurrentMainView;
        try
        {
            await Wait.Seconds(ShowDelaySeconds, _alive.Token);
            view = await OpenViewAsync(flow, screen, pointedAt);
        }
        finally
        {
            if (view is null)
                _showingFlows.Remove(flow);
        }

        if (view is not null)
        {
            _history.RecordShown(flow);
            _limits.Count(flow, Gate);
        }

        return view;
    }

    private async Task<UiView?> OpenViewAsync(FlowItemConfig flow, UiView? screen, IFlowLayer? pointedAt)
    {
        if (await uiManager.GetView(flow.ViewName) is not { } prepared)
            return Failed(flow.HasPhase ? "view could not be loaded" : "view could not be shown");

        // It would break off the word that the player is swiping.
        await Wait.Until(() => !App.Current.Input.IsPointerDown, _alive.Token);

        // The player has gone elsewhere meanwhile, or that word has taken the button away: a tutorial would point at nothing and count as
        // seen.
        if (uiManager.CurrentMainView != screen || pointedAt is Component { Object.ActiveInHierarchy: false })
            return null;

        // Nor is the prompt shown over a panel that the player has opened meanwhile. It is not marked as seen, so it comes another time.
        if (flow.GateState != GateState.InGame && !prepared.IsOpen && uiManager.IsPanelInTheWay)
            return null;

        IFlowPhase? phases = null;
        if (flow.HasPhase)
        {
            if ((phases = prepared.Object.Find<IFlowPhase>()) is null)
                return Failed("view does not implement IFlowPhase");
            phases.ChangePhase(flow.Phase);
        }

        UiView? view = await uiManager.ShowPanel(flow.ViewName, ShowOrder.OVERRIDE_CURRENT, onHidden: () =>
        {
            _showingFlows.Remove(flow);
            FlowHistory.RecordHidden(flow);
        });
        if (view is null)
            return Failed("view could not be shown");

        phases?.SetLayerSetting(flow.Phase, view.SortingLayer, view.SortingOrder + 1);
        return view;

        UiView? Failed(string reason)
        {
            MyDebug.LogError($"Flow '{flow.Id}' failed to show view '{flow.ViewName}': {reason}.");
            return null;
        }
    }

    private async Task SwitchToInGameAsync()
    {
        await Wait.NextFrame(_alive.Token);
        await Wait.Until(() => _showingFlows.Count == 0, _alive.Token);
        if (Gate == GateState.GameStart)
            Gate = GateState.InGame;
    }
}
