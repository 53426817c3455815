/*
 * Offers a player whose time is up more seconds, for a rewarded video or for coins, and reports
 * the choice through the callbacks of the ExtraTimeOffer. Configure has to run before the view is
 * shown, because Show reads the offer for the text, the visible buttons and the price. Buying and
 * declining call the offer directly, while a tap on the video button goes through the ad manager
 * and the inherited video callbacks.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>The view "ExtraTimeVideo": more time for a video or for coins. It only passes the choice on.</summary>
public sealed class DailyChallengeTimeOut : VideoContainView
{
    private const string Placement = "MonthlyChallengeExtraTime";
    private const int UsualExtraSeconds = 30;

    private AdManager _adManager = null!;
    private SceneObject _hourglass = null!;
    private Text _description = null!;
    private FaceButton _video = null!;
    private FaceButton _buy = null!;
    private ExtraTimeOffer? _offer;

    protected override bool InGameRv => false;

    public void Construct(AdManager adManager) => _adManager = adManager;

    /// <summary>Call this before every showing.</summary>
    public void Configure(ExtraTimeOffer offer) => _offer = offer;

    protected override void Build()
    {
        Panel panel = Object.AddPanel(LocalizeStringKey.Menu.TimeUpTitle);
        panel.CloseButton.Button.AddHandler(() => _offer?.OnDeclined());
        _hourglass = panel.Content.AddShowpiece("hourglass", 380);
        _description = panel.Content.AddParagraph("Description", null);
        _video = panel.Content.AddButton("Video", "CHALLENGE/WATCH", ButtonLook.Primary, Icons.Video, onTapped: VideoBtnClicked);
        _buy = panel.Content.AddButton("Buy", null, ButtonLook.Quiet, onTapped: () => _offer?.OnBuy());
        CoinCounter.AddTo(Object).Object.Add<FadeUiAnimation>();
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Showing, Show);
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
    }

    // The button is never dimmed: without a video it answers with the reason.
    protected override void OnEnabled() => SetLoadingActive(false);

    /// <summary>
    /// VideoBtnClicked is already attached in Build through onTapped, so there is nothing to bind
    /// here.
    /// </summary>
    protected override void SetVideoButtonListener()
    {
    }

    protected override void SetLoadingActive(bool active) => _video.IsWaiting = active;

    protected override void GiveRewardForVideo() => _offer?.OnVideoWatched();

    private void Show()
    {
        // The offer's seconds come first, then those of the active attempt, then 30 when there is
        // neither.
        _description.Localize(
            LocalizeStringKey.Menu.TimeUpDescription,
            _offer?.Seconds ?? MonthlyChallengeRuntimeContext.ActiveAttempt?.ExtraTimeDurationSeconds ?? UsualExtraSeconds);
        _video.Object.SetActive(_offer?.HasVideo ?? true);
        // With no offer the comparison is null > 0, which is false, so the button is hidden just
        // as it is for a cost of 0.
        _buy.Object.SetActive(_offer?.CoinCost > 0);
        // Has to follow the SetActive calls, since it reads the video button's new state: buying
        // becomes the primary choice when no video is offered.
        _buy.Look = _video.Object.ActiveSelf ? ButtonLook.Quiet : ButtonLook.Primary;
        _buy.Label.Value = LocalizationUtils.GetLocalizedStringWithParameters(
            "CHALLENGE/PRICE", LocalizationUtils.GetLocalizedString(LocalizeStringKey.Common.Continue), _offer?.CoinCost ?? 0);

        // Rest ends a motion left from an earlier showing and resets the rotation; only then is
        // the small starting scale set.
        DailyChallengeMotion.Rest(_hourglass).Scale = new Vector2(0.6f);
        Tween.Sequence().Append(_hourglass.ScaleTo(1, 0.35f, Ease.OutBackBy(1.2f)))
            .Append(_hourglass.PunchRotation(7, 0.7f, vibrato: 6, elasticity: 0.6f)).WithTarget(_hourglass);
    }

    private void VideoBtnClicked()
    {
        // Leaves before the waiting state is set, so that the button is not left waiting for a
        // video that was not requested.
        if (!_adManager.RewardAdIsReady())
        {
            ShowNotAvailableError();
            return;
        }

        SetLoadingActive(true);
        _adManager.ShowRewardedAd(Placement, onOpened: null, OnVideoClosed, OnVideoRewarded, onFailure: OnVideoClosed);
    }
}
