/*
 * Keeps the button's look in step with the ad manager and the connection: both report changes
 * while the button is enabled, and both lead to Refresh. A tap either starts an ad or explains the
 * refusal. The ad's three callbacks pass through End, which accepts the first one for the current
 * attempt, runs its outcome and refreshes the look.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using R3;

namespace Quorvanta.Game.Play.Hints;

/// <summary>Coins for watching an ad. Its look says whether one can be watched now, and a tap says why not.</summary>
public sealed class SpecialRewardAdButton : NotificationButton
{
    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private ICoinGrantFlow _coinGrantFlow = null!;
    private FaceButton _face = null!;

    /// <summary>Identifies the ad that is playing and has not paid yet, so that late callbacks of an earlier ad are ignored.</summary>
    private object? _attempt;

    private bool CanShowRewardVideo => _adManager.RewardAdIsReady() && _adManager.CanShowInGameRewardVideo();

    public void Construct(
        IUiManager uiManager, AdManager adManager, IInternetConnectivityService connectivity, ICoinGrantFlow coinGrantFlow) =>
        (_uiManager, _adManager, _connectivity, _coinGrantFlow) = (uiManager, adManager, connectivity, coinGrantFlow);

    /// <summary>
    /// The daily limit is named only when the player is online, the ad manager refuses and no
    /// videos remain. With two remaining but none ready, the message is that video is unavailable.
    /// </summary>
    public override void OnButtonClick()
    {
        // Until the privacy question is answered no video can be shown, though today's are still there.
        if (CanShowRewardVideo)
            ShowRewardedVideo();
        else if (_connectivity.IsOffline)
            Alert("ALERT/NETWORK/UNAVAILABLE");
        else if (_adManager.CanShowInGameRewardVideo() || _adManager.RemainingInGameRewardVideo > 0)
            Alert("ALERT/VIDEO/UNAVAILABLE");
        else
            Alert("ALERT/VIDEO/LIMITATION", RemoteConfigController.Instance.AdsConfig.DailyInGameRvCap);
    }

    protected override void Build()
    {
        base.Build();
        _face = Object.Get<FaceButton>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _adManager.OnReadyRewardedAd += CheckToReadyRewardedAd;
        _connectivity.Status.Subscribe(_ => Refresh()).RegisterTo(WhileEnabled);
    }

    /// <summary>
    /// The status subscription ends with its token, but this event has none. Left in place, the
    /// handler would be added again at the next enabling.
    /// </summary>
    protected override void OnDisabled() => _adManager.OnReadyRewardedAd -= CheckToReadyRewardedAd;

    private void CheckToReadyRewardedAd(bool isReady) => Refresh();

    private void Refresh()
    {
        // An ad's callback can reach this through End after the button has been disabled.
        if (!IsActiveAndEnabled)
            return;
        bool isAvailable = CanShowRewardVideo;
        // The offline icon appears only while the ad manager still allows a video. Otherwise the
        // lock shows even without a connection, since going online alone wouldn't help.
        _face.Icon = isAvailable ? Icons.Video
            : _connectivity.IsOffline && _adManager.CanShowInGameRewardVideo() ? Icons.Offline : Icons.Lock;
        _face.Look = isAvailable ? ButtonLook.Lapis : ButtonLook.Locked;
        // Each refresh starts the pulse anew, so the old loop must stop and the scale return to 1
        // first.
        Object.KillTweens();
        Object.Scale = Vector2.One;
        if (!isAvailable)
        {
            HideNotification();
            return;
        }

        ShowNotification(_adManager.RemainingInGameRewardVideo.ToString());
        Object.ScaleTo(1.06f, Tokens.Motion.IdleBreath.Seconds / 4, Tokens.Motion.IdleBreath.Ease).Looped(kind: LoopKind.Yoyo)
            .BoundTo(WhileEnabled);
    }

    private void ShowRewardedVideo()
    {
        if (_attempt is not null)
            return;
        // The callbacks hold this local, not the field, so a late one from the first ad doesn't
        // match the object of the second.
        object attempt = _attempt = new object();
        _adManager.ShowRewardedAd(
            "InGame",
            onClosed: () => End(attempt, () => Alert("ALERT/VIDEO/NOT_COMPLETE")),
            onRewarded: () => End(attempt, Pay),
            onFailure: () => End(attempt, () => Alert("ALERT/GENERAL/PROBLEM")));
    }

    private void End(object attempt, Action outcome)
    {
        if (_attempt != attempt)
            return;
        // Cleared before the outcome, so a close that follows a reward is ignored and the player
        // isn't told that the video was incomplete.
        _attempt = null;
        outcome();
        Refresh();
    }

    private void Pay()
    {
        Prefs.InGameRewardVideoShown++;
        _coinGrantFlow.Grant(RemoteConfigController.Instance.AdsConfig.InGameRvCoin, origin: null, "Reward", "SpecialRewardVideo");
    }

    private void Alert(LocalizeKey key, params object[] arguments)
    {
        // Only the message depends on the button being active; Pay has no such check, so a reward
        // that comes late is still granted.
        if (IsActiveAndEnabled)
            _uiManager.ShowErrorToast(LocalizationUtils.GetLocalizedStringWithParameters(key, arguments)).Forget();
    }
}
