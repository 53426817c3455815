using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Rewards;

/// <summary>The base of a popup that offers a reward for watching a video. A reward that arrives after it has closed is dropped.</summary>
public abstract class VideoContainView : Component
{
    private const float DimmedAlpha = 0.4f;

    private AdManager _adManager = null!;
    private ICoinGrantFlow _coinGrantFlow = null!;
    private int _videoReward;
    private Action? _actionReward;
    private bool _isShowingErrorToast;

    /// <summary>After the coins have been paid; not after a reward of the popup's own.</summary>
    public event Action? VideoFinished;

    /// <summary>There is no video, or it has failed.</summary>
    public event Action? VideoError;

    protected IUiManager UiManager { get; private set; } = null!;

    protected FaceButton? VideoButton { get; set; }

    /// <summary>Whether the video counts against the day's cap of videos in the game.</summary>
    protected abstract bool InGameRv { get; }

    protected bool CanShowVideo => _adManager.RewardAdIsReady() && (!InGameRv || _adManager.CanShowInGameRewardVideo());

    public void Construct(IUiManager uiManager, AdManager adManager, ICoinGrantFlow coinGrantFlow) =>
        (UiManager, _adManager, _coinGrantFlow) = (uiManager, adManager, coinGrantFlow);

    /// <summary>Answers whether a video was asked for. If not, the player has been told why.</summary>
    /// <param name="actionReward">Given in place of the coins.</param>
    public virtual bool PlayRewardVideo(AdPlace adPlace, int rewardValue, Action? actionReward = null)
    {
        (_videoReward, _actionReward) = (rewardValue, actionReward);
        if (!CanShowVideo)
        {
            ShowNotAvailableError();
            ShowVideoError();
            return false;
        }

        ManageAdsBtnAppearance();
        _adManager.ShowRewardedAd(adPlace.ToString(), null, OnVideoClosed, OnVideoRewarded, ShowVideoError);
        return true;
    }

    protected override void OnEnabled()
    {
        ManageAdsBtnAppearance();
        SetVideoButtonListener();
    }

    /// <summary>Gives the video button its handler. This runs at every showing, so the handler must not be added twice.</summary>
    protected abstract void SetVideoButtonListener();

    /// <summary>Shows or hides the popup's sign of waiting for the video.</summary>
    protected abstract void SetLoadingActive(bool active);

    protected virtual void OnVideoClosed()
    {
        if (IsActiveAndEnabled)
            SetLoadingActive(false);
    }

    protected virtual void OnVideoRewarded()
    {
        if (IsActiveAndEnabled)
            GiveRewardForVideo();

        // The reward may have closed the popup.
        if (IsActiveAndEnabled)
            SetLoadingActive(false);
    }

    protected virtual void GiveRewardForVideo()
    {
        if (_actionReward is { } reward)
        {
            _actionReward = null;
            reward();
            return;
        }

        _coinGrantFlow.Grant(_videoReward, origin: null, "Reward", "VideoContainDialog");
        VideoFinished?.Invoke();
    }

    /// <summary>A dimmed button still answers: with the reason why there is no video.</summary>
    protected void ManageAdsBtnAppearance() => VideoButton?.Object.Alpha = CanShowVideo ? 1 : DimmedAlpha;

    protected void SetVideoBtnActive(bool active)
    {
        VideoButton?.Button.Interactable = active;
        VideoButton?.Label.Object.SetActive(active);
    }

    protected void ShowNotAvailableError()
    {
        if (!_adManager.RewardAdIsReady())
        {
            ShowErrorToast(LocalizationUtils.GetLocalizedString(_adManager.NoVideoAlert));
        }
        else if (InGameRv)
        {
            ShowErrorToast(LocalizationUtils.GetLocalizedStringWithParameters(
                LocalizeStringKey.Alert.VideoLimitationAlert, RemoteConfigController.Instance.AdsConfig.DailyInGameRvCap));
        }
    }

    protected void ShowVideoError() => VideoError?.Invoke();

    protected void ShowErrorToast(string message) => RunWhileAlive(async _ =>
    {
        if (_isShowingErrorToast)
            return;

        _isShowingErrorToast = true;
        try
        {
            await UiManager.ShowErrorToast(message);
        }
        finally
        {
            _isShowingErrorToast = false;
        }
    });
}
