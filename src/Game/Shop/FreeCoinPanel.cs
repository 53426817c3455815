/*
 * Builds a panel with three ways to coins and decides, each time it is enabled, which of them to
 * show. A tap on the video button goes through WatchVideo to PlayRewardVideo, and a failure comes
 * back through VideoError to OnVideoFailed. A tap on the follow button opens a link and sets
 * _isFollowPending; the prize is paid later, in OnApplicationFocus, when the window has the focus
 * again. The invite button only opens another view. Construct has to run before the panel is
 * enabled, because OnEnabled subscribes to the ad manager.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Shop;

/// <summary>The view "FreeCoin": coins for a video, for following the game's page, and for inviting a friend.</summary>
public sealed class FreeCoinPanel : VideoContainView
{
    private const int FollowPrize = 25;
    private const int InvitePrize = 300;
    private const float ButtonWidth = 780;

    private AdManager _adManager = null!;
    private ICoinGrantFlow _coinGrantFlow = null!;
    private WaitingSign _loading = null!;
    private FaceButton _follow = null!;
    private SceneObject _comeBack = null!;
    /// <summary>
    /// True from the tap on the follow button until the focus returns or the link fails to open. It
    /// tells that return of focus from any other.
    /// </summary>
    private bool _isFollowPending;

    protected override bool InGameRv => true;

    /// <summary>
    /// Read from the config at each use, so the label takes the value at enabling and the video
    /// takes the value at the tap.
    /// </summary>
    private static int VideoPrize => RemoteConfigController.Instance.AdsConfig.InGameRvCoin;

    /// <summary>
    /// Null when the entry is missing, disabled or has a blank address; OnEnabled then hides the
    /// follow button.
    /// </summary>
    private static string? FollowUrl =>
        RemoteConfigController.Instance.Dialogs.Setting?.InstagramBtn is { Enable: true } entry && !string.IsNullOrWhiteSpace(entry.Url)
            ? entry.Url
            : null;

    public void Construct(AdManager adManager, ICoinGrantFlow coinGrantFlow) => (_adManager, _coinGrantFlow) = (adManager, coinGrantFlow);

    protected override void Build()
    {
        SceneObject column = Object.AddPanel("MENU/SHOP/FREE_COINS/TITLE").Content;
        SceneObject showpiece = column.AddChild("Showpiece").Sized(320);
        showpiece.AddHalo(240, Tokens.Color.Saffron);
        showpiece.AddLargePicture("coins-4", 340);

        // No handler is passed here, since SetVideoButtonListener adds WatchVideo and OnDisabled
        // clears it again.
        VideoButton = AddWay(column, "Video", ButtonLook.Primary, Icons.Video);
        VideoButton.Button.OnTapped();
        _loading = VideoButton.Body.AddWaitingSign("Loading", 80, Tokens.Color.Ink);
        _follow = AddWay(column, "Follow", ButtonLook.Season, Icons.Heart, () => FollowAsync().Forget());
        _follow.Label.Localize(LocalizeStringKey.Popup.FreeCoinInstagramButton, FollowPrize);
        _comeBack = column.AddInset("ComeBack", ButtonWidth, Tokens.Size.ButtonHeight);
        _comeBack.AddParagraph("Text", "SHOP/FREE/COME_BACK").Stretch(start: Tokens.Space.M, end: Tokens.Space.M);
        AddWay(column, "Invite", ButtonLook.Lapis, Icons.Invite, Invite)
            .Label.Localize(LocalizeStringKey.Popup.FreeCoinInviteButton, InvitePrize);
        CoinCounter.AddTo(Object).Object.Add<FadeUiAnimation>();
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        VideoError += OnVideoFailed;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetLoadingActive(false);
        VideoButton!.Label.Localize(LocalizeStringKey.Popup.FreeCoinWatchAdButton, VideoPrize);
        // The level after the highest unlocked one counts: with a first level of 10 in the config,
        // the button appears once MaxUnlockedLevel is 9.
        VideoButton.Object.SetActive(
            GameState.MaxUnlockedLevel + 1 >= RemoteConfigController.Instance.AdsConfig.FirstLevelWithCoinVideos);
        _follow.Object.SetActive(!Prefs.JoinedInstagram && FollowUrl is not null);
        _comeBack.SetActive(false);
        _adManager.OnReadyRewardedAd += OnReadinessChanged;
    }

    protected override void OnDisabled()
    {
        VideoButton!.Button.ClearHandlers();
        _adManager.OnReadyRewardedAd -= OnReadinessChanged;
    }

    // The browser opens beside the game, so the player is back when the window has the focus again.
    protected override void OnApplicationFocus(bool focused)
    {
        if (!focused || !_isFollowPending)
            return;

        // Cleared before the grant, so that a further change of focus pays nothing.
        _isFollowPending = false;
        Prefs.JoinedInstagram = true;
        // The coins start from the note if it is visible. This must come before the note is hidden
        // below, or the position would be null each time.
        _coinGrantFlow.Grant(FollowPrize, _comeBack.ActiveInHierarchy ? _comeBack.WorldCentre : null, "Reward", "InstagramFollow");
        _follow.Object.SetActive(false);
        _comeBack.SetActive(false);
    }

    protected override void SetVideoButtonListener() => VideoButton!.Button.AddHandler(WatchVideo);

    protected override void SetLoadingActive(bool active)
    {
        _loading.Object.SetActive(active);
        VideoButton!.Icon = active ? null : Icons.Video;
        SetVideoBtnActive(!active);
    }

    private static FaceButton AddWay(SceneObject column, string name, ButtonLook look, Icon icon, Action? onTapped = null)
    {
        FaceButton button = column.AddButton(name, null, look, icon, onTapped).Sized(ButtonWidth, Tokens.Size.ButtonHeight);
        button.Style = Tokens.Type.ButtonSmall with { Size = 44 };
        return button;
    }

    /// <summary>
    /// The argument is not used; the button's look is worked out afresh.
    /// </summary>
    private void OnReadinessChanged(bool isReady) => ManageAdsBtnAppearance();

    // When no video can be shown, PlayRewardVideo says why. The waiting sign stays off then, so that OnVideoFailed adds no second toast.
    private void WatchVideo()
    {
        SetLoadingActive(CanShowVideo);
        PlayRewardVideo(AdPlace.FreeCoin, VideoPrize);
    }

    private void OnVideoFailed()
    {
        if (!_loading.IsActiveAndEnabled)
            return;
        SetLoadingActive(false);
        UiManager.Complain(_adManager.NoVideoAlert);
    }

    private void Invite() => UiManager.ShowPanel(ViewNames.InviteFriends, ShowOrder.STACK).Forget();

    private async Task FollowAsync()
    {
        if (FollowUrl is not { } url)
            return;

        SetFollowPending(true);
        // The focus may return while the link is still awaited. The prize is then paid and the
        // flag is down, and resetting here would bring the follow button back.
        if (!await UiManager.OpenLink(url) && _isFollowPending)
            SetFollowPending(false);
    }

    /// <summary>A note takes the button's place, or the second half of a double click would find another button there.</summary>
    private void SetFollowPending(bool isPending)
    {
        _isFollowPending = isPending;
        _follow.Object.SetActive(!isPending);
        _comeBack.SetActive(isPending);
    }
}
