using System.Runtime.CompilerServices;

namespace Quorvanta.Game.Ads.Networks;

/// <summary>
/// What the adapters of both SDKs go by. An SDK may answer late, twice, out of order or after a reset, and on any thread. So all
/// state lies behind one lock, every call carries the lifecycle in which it began, and callbacks run only once the lock is released.
/// </summary>
/// <param name="logSource">The adapter's name in error reports.</param>
/// <param name="callbackFailureLine">What the log says when a caller's callback throws.</param>
public abstract class AdAdapter(string logSource, string callbackFailureLine) : IAdService
{
    private readonly PendingCall _initialization = new();
    private readonly PendingCall[] _loads = [new(), new(), new()];

    /// <summary>Neither network tells what an ad has earned.</summary>
    public event Action<AdRevenueData?>? RevenuePaid { add { } remove { } }

    public event Action<AdClickData?>? AdClicked;

    public abstract string ServiceName { get; }

    public bool IsInitialized { get; private set; }

    public bool IsInitializing => _initialization.IsRunning;

    public NetworkConnectionType StableConnectionType => NetworkConnectionType.Domestic;

    protected Lock StateLock { get; } = new();

    /// <summary>Grows with every start and every reset.</summary>
    protected int LifecycleVersion { get; private set; }

    public bool IsStableNetwork(NetworkStatus networkStatus) =>
        networkStatus is NetworkStatus.DomesticOnly or > NetworkStatus.InternationalOnly;

    public void Initialize(Action? onSuccess, Action? onFailure)
    {
        int? version = null;
        lock (StateLock)
        {
            if (!IsInitialized)
            {
                _initialization.Add(onSuccess, onFailure);
                if (IsInitializing)
                    return;
                (_initialization.IsRunning, version) = (true, ++LifecycleVersion);
            }
        }

        if (version is { } started)
        {
            Guard.Run(() => StartSdk(started), e => CompleteInitializationFailure(started, e.Message));
            return;
        }

        OnInitializedAgain();
        SafeInvoke(onSuccess, "Initialize.AlreadyInitialized");
    }

    /// <summary>Whoever waits for a start or a load hears of a failure. The callbacks of an ad that is showing are never called.</summary>
    public void UnInitialize()
    {
        (Action? Callback, string Label)[] cancelled;
        Action cleanUp;
        lock (StateLock)
        {
            IsInitialized = false;
            LifecycleVersion++;
            cancelled =
            [
                (_initialization.End(success: false), "Initialization"),
                (LoadOf(AdTypeEnum.Banner).End(success: false), "BannerLoad"),
                (LoadOf(AdTypeEnum.Interstitial).End(success: false), "InterstitialLoad"),
                (LoadOf(AdTypeEnum.Rewarded).End(success: false), "RewardedLoad"),
            ];
            cleanUp = ResetNoLock();
        }

        cleanUp();
        foreach ((Action? callback, string label) in cancelled)
            SafeInvoke(callback, $"UnInitialize.{label}Cancelled");
    }

    public void LoadBannerAd(Action? onLoaded, Action? onFailure) => Load(AdTypeEnum.Banner, onLoaded, onFailure);

    public void LoadInterstitialAd(Action? onLoaded, Action? onFailure) => Load(AdTypeEnum.Interstitial, onLoaded, onFailure);

    public void LoadRewardedAd(Action? onLoaded, Action? onFailure) => Load(AdTypeEnum.Rewarded, onLoaded, onFailure);

    public virtual bool IsBannerAdLoaded() => IsLoaded(AdTypeEnum.Banner);

    public bool IsInterstitialAdLoaded() => IsLoaded(AdTypeEnum.Interstitial);

    public bool IsRewardedAdLoaded() => IsLoaded(AdTypeEnum.Rewarded);

    public void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure) =>
        Show(AdTypeEnum.Interstitial, new ShowCallbacks(onOpened, onClosed, OnRewarded: null, onFailure));

    public void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure) =>
        Show(AdTypeEnum.Rewarded, new ShowCallbacks(onOpened, onClosed, onRewarded, onFailure));

    public abstract void ShowBannerAd(Action? onOpened, Action? onFailure);

    public abstract void HideBannerAd(Action? onHidden, Action? onFailure);

    public abstract void SetRegulations();

    /// <summary>Ends, now or later, in one of the two <c>CompleteInitialization</c> calls.</summary>
    protected abstract void StartSdk(int version);

    protected virtual void OnInitializedAgain()
    {
    }

    /// <summary>Forgets all ads. Answers what remains to be done with the SDK once the lock is released.</summary>
    protected abstract Action ResetNoLock();

    protected abstract bool IsLoadedNoLock(AdTypeEnum type);

    /// <summary>True while a load must wait for the one that follows a show.</summary>
    protected virtual bool DefersLoadNoLock(AdTypeEnum type) => false;

    /// <summary>Ends, now or later, in <see cref="CompleteLoad"/> or <see cref="CompleteLoadFailure"/>.</summary>
    protected abstract void Request(AdTypeEnum type, int version);

    protected abstract void Show(AdTypeEnum type, ShowCallbacks callbacks);

    protected abstract string InitializationFailureLine(string error);

    protected abstract string LoadFailureLine(AdTypeEnum type, string error);

    protected PendingCall LoadOf(AdTypeEnum type) => _loads[(int)type];

    protected bool IsCurrentNoLock(int version) => IsInitialized && version == LifecycleVersion;

    protected bool IsCurrentLifecycle(int version)
    {
        lock (StateLock)
            return IsCurrentNoLock(version);
    }

    protected bool IsLoaded(AdTypeEnum type)
    {
        lock (StateLock)
            return IsLoadedNoLock(type);
    }

    protected void CompleteInitializationSuccess(int version, string line)
    {
        if (!TryEnd(_initialization, version, success: true, () => IsInitialized = true, out Action? waiting))
            return;
        MyDebug.Verbose(line);
        SafeInvoke(waiting, "CompleteInitializationSuccess");
    }

    protected void CompleteInitializationFailure(int version, string error)
    {
        if (!TryEnd(_initialization, version, success: false, null, out Action? waiting))
            return;
        MyDebug.LogWarning(InitializationFailureLine(error));
        SafeInvoke(waiting, "CompleteInitializationFailure");
    }

    protected void Load(AdTypeEnum type, Action? onLoaded, Action? onFailure)
    {
        Action next;
        lock (StateLock)
        {
            PendingCall load = LoadOf(type);
            int version = LifecycleVersion;
            if (!IsInitialized)
            {
                next = () => SafeInvoke(onFailure, $"Load{type}Ad.NotInitialized");
            }
            else if (IsLoadedNoLock(type))
            {
                next = () => SafeInvoke(onLoaded, $"Load{type}Ad.AlreadyLoaded");
            }
            else
            {
                load.Add(onLoaded, onFailure);
                if (load.IsRunning || DefersLoadNoLock(type))
                    return;
                load.IsRunning = true;
                next = () => Guard.Run(() => Request(type, version), e => CompleteLoadFailure(type, version, e.Message));
            }
        }

        next();
    }

    /// <param name="keepNoLock">Remembers the ad, unless the answer is stale.</param>
    protected void CompleteLoad(AdTypeEnum type, int version, string line, Action keepNoLock)
    {
        if (!TryEnd(LoadOf(type), version, success: true, keepNoLock, out Action? waiting))
            return;
        MyDebug.Verbose(line);
        SafeInvoke(waiting, $"Load{type}Ad.Loaded");
    }

    protected void CompleteLoadFailure(AdTypeEnum type, int version, string error)
    {
        if (!TryEnd(LoadOf(type), version, success: false, null, out Action? waiting))
            return;
        MyDebug.LogWarning(LoadFailureLine(type, error));
        SafeInvoke(waiting, $"Load{type}Ad.Failure");
    }

    protected void ReloadAfterShow(AdTypeEnum type, int version)
    {
        if (IsCurrentLifecycle(version))
            Load(type, null, null);
    }

    protected void RaiseClicked(AdClickData click, string label) => Guard.RunEach(AdClicked, click, e => LogCallbackFailure(label, e));

    protected void SafeInvoke(Action? callbacks, string label) => Guard.RunEach(callbacks, e => LogCallbackFailure(label, e));

    /// <summary>False, and reported, when the SDK throws.</summary>
    protected bool TrySdk(Action call, [CallerMemberName] string member = "")
    {
        bool isDone = true;
        Guard.Run(call, e =>
        {
            isDone = false;
            MyDebug.LogError(e, member, logSource);
        });
        return isDone;
    }

    private void LogCallbackFailure(string label, Exception failure) =>
        MyDebug.LogError($"{callbackFailureLine} {label}: {failure}", nameof(SafeInvoke), logSource);

    private bool TryEnd(PendingCall call, int version, bool success, Action? changeNoLock, out Action? waiting)
    {
        lock (StateLock)
        {
            waiting = null;
            if (version != LifecycleVersion || !call.IsRunning)
                return false;
            changeNoLock?.Invoke();
            waiting = call.End(success);
            return true;
        }
    }

    protected sealed record ShowCallbacks(Action? OnOpened, Action? OnClosed, Action? OnRewarded, Action? OnFailure);
}
