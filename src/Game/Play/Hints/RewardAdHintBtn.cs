/*
 * Runs one offer at a time: EnableButton stores the reveal callback and restarts the countdown,
 * Update advances it, and DisableButton ends the offer on expiry or when called from outside. A
 * tap starts an ad and halts the countdown until the ad closes or fails. The reward runs the
 * stored callback, which is cleared on use.
 */
using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Play.Hints;

/// <summary>An offer on one hidden cell: its letter for an ad, as long as the countdown lasts.</summary>
public sealed class RewardAdHintBtn : Component, IFlowLayer
{
    /// <summary>
    /// RewardAdHintHandler also takes this as the shortest wait between offers: a configured gap of
    /// 10 becomes 15, while 40 stays 40.
    /// </summary>
    public const float SecondsToExpire = 15;

    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private IFlowDirector _flowDirector = null!;
    private FaceButton _button = null!;
    private CountdownRing _ring = null!;
    private UiView? _tutorial;
    private Action? _onActionReward;
    /// <summary>
    /// Seconds used up so far, counting upwards and standing still while an ad plays.
    /// </summary>
    private float _displayTime;
    private bool _isAdPlaying;

    public void Construct(IUiManager uiManager, AdManager adManager, IFlowDirector flowDirector) =>
        (_uiManager, _adManager, _flowDirector) = (uiManager, adManager, flowDirector);

    public void EnableButton(Action onActionReward)
    {
        (_onActionReward, _displayTime, _isAdPlaying) = (onActionReward, 0, false);
        Object.SetActive(true);
        Object.Scale = Vector2.Zero;
        Object.ScaleTo(1, Tokens.Motion.CellPop.Seconds, Tokens.Motion.CellPop.Ease);
        if (!Prefs.SeenRewardAdHintTutorial)
            _flowDirector.ReportFlow("reward_ad_hint_tutorial", this).Forget();
    }

    public void DisableButton()
    {
        // A reward that arrives after the offer has ended finds no callback, so it neither counts
        // nor reveals anything.
        _onActionReward = null;
        HideRewardAdHintTutorial();
        Object.SetActive(false);
    }

    /// <summary>Stands above the tutorial that is on top now, for as long as that is open.</summary>
    public void SetLayerOrder(int layerId, int order)
    {
        _tutorial = _uiManager.CurrentPanelView;
        Object.Sorting = new Sorting(layerId, order);
        // The letter may have been found while the tutorial was on its way.
        if (!IsActiveAndEnabled)
            HideRewardAdHintTutorial();
    }

    protected override void Build()
    {
        _button = Object.AddIconButton("Watch", Icons.Video, ButtonLook.Lapis, onTapped: RewardAdHintClicked);
        _ring = Object.AddChild("Countdown").Add<CountdownRing>();
    }

    protected override void OnResized()
    {
        _button.Sized(Object.Width * 0.68f).At(Anchor.Centre, 0, -Object.Height * Tokens.Cell.Lip);
        _ring.Sized(Object.Width * 0.82f).At(Anchor.Centre, 0, -Object.Height * Tokens.Cell.Lip / 2);
    }

    protected override void Update()
    {
        // Catches a tutorial that was closed by other means than this button, so that the raised
        // sorting doesn't outlast it.
        if (_tutorial is { IsOpen: false })
            HideRewardAdHintTutorial();
        if (!_isAdPlaying)
            _displayTime += App.Current.Time.Delta;
        // Falls from 1 to 0: after 6 seconds it is 1 - 6 / 15 = 0.6.
        _ring.Share = 1 - _displayTime / SecondsToExpire;
        if (_displayTime >= SecondsToExpire)
            DisableButton();
    }

    private void HideRewardAdHintTutorial()
    {
        if (_tutorial is { IsOpen: true })
            _tutorial.Hide();
        (_tutorial, Object.Sorting) = (null, null);
    }

    private void RewardAdHintClicked()
    {
        HideRewardAdHintTutorial();
        MyDebug.Info("reward ad hint button - video");
        if (_isAdPlaying)
            return;
        if (!_adManager.RewardAdIsReady())
        {
            _uiManager.Complain(_adManager.NoVideoAlert);
            return;
        }

        // Set before the ad is requested, so that a failure reported during the call can still
        // clear it. Set afterwards, it would stay true and block the countdown and later taps.
        _isAdPlaying = true;
        _adManager.ShowRewardedAd("Hint Button", onClosed: ResumeCountdown, onRewarded: GiveRewardForVideo, onFailure: ResumeCountdown);
    }

    private void ResumeCountdown() => _isAdPlaying = false;

    private void GiveRewardForVideo()
    {
        if (IsDestroyed || _onActionReward is not { } reveal)
            return;
        // Cleared before the reveal, so a second reward callback for the same offer does nothing.
        _onActionReward = null;
        RewardAdHintHandler.CountRewardedHint();
        reveal();
    }
}
