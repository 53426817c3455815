/*
 * Offers the wheel's prize once, or doubled after a rewarded video. Spinner calls Initialize with
 * the amount before it shows the view; the amount here feeds the labels and the video request,
 * while the payment itself comes from WheelPrize, which stores what is owed. Claim, the Hiding
 * state and quitting pay the normal amount, and GiveRewardForVideo pays double. These paths may
 * overlap, because WheelPrize clears the debt with the first payment.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>The view "DoubleReward": the wheel's prize as it is, or twice for a video. However it goes away, the player is paid.</summary>
public sealed class DoubleRewardPanel : VideoContainView
{
    private const float RewardY = -190;
    private const float ShownScale = 1.5f;

    private WheelPrize _wheelPrize = null!;
    private UiView _view = null!;
    private SceneObject _reward = null!;
    private ElementReward _prizeText = null!;
    private Particles _glitter = null!;
    private FaceButton _claim = null!;
    private int _prize;

    protected override bool InGameRv => false;

    public void Construct(WheelPrize wheelPrize) => _wheelPrize = wheelPrize;

    /// <summary>
    /// Build calls this with 0 to give the labels a text; the real prize replaces it. A prize of 50
    /// offers 100 for the video.
    /// </summary>
    public void Initialize(int prize)
    {
        _prize = prize;
        _prizeText.SetupReward(prize);
        VideoButton!.Label.Localize("LIVEOPS/DOUBLE/WATCH", 2 * prize);
        _claim.Label.Localize("LIVEOPS/DOUBLE/CLAIM", prize);
    }

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        Showcase showcase = Object.Add(new Showcase("LIVEOPS/DOUBLE/TITLE", titleY: -660, haloY: RewardY));
        showcase.CloseButton.SetActive(false);
        SceneObject scene = showcase.Content;

        // The heap is drawn for its size at rest, so that it is sharp there.
        _reward = scene.AddChild("Reward").At(Anchor.Centre, 0, RewardY);
        _prizeText = _reward.AddChild("Coins").Add<ElementReward>();
        // Cancels the parent's final scale: 1 / 1.5 * 1.5 = 1.
        _prizeText.Object.Scale = new Vector2(1 / ShownScale);
        _glitter = scene.AddChild("Glitter").Sized(300, 100).At(Anchor.Centre, 0, RewardY)
            .Add(new Particles(Sparks.Twinkle with { Burst = 40, Speed = new Spread(700, 1800), Radius = new Spread(12, 26) }));

        VideoButton = scene.AddButton("Watch", null, ButtonLook.Primary, Icons.Video).Sized(760, 148).At(Anchor.Centre, 0, 350);
        VideoButton.Button.OnTapped();
        _claim = scene.AddButton("Claim", null, ButtonLook.Quiet, onTapped: Claim).Sized(560, 112).At(Anchor.Centre, 0, 540);
        Initialize(0);

        VideoError += () => SetLoadingActive(false);
        Object.Add<UnloadViewOnDisable>();
        // Covers each way of hiding, including the Hide in Claim itself; the second PayNormal then
        // finds nothing owed.
        _view.When(DisplayableLayoutStateEnum.Hiding, Claim);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetLoadingActive(false);
        _reward.Scale = Vector2.Zero;
        _reward.ScaleTo(ShownScale, seconds: 0.5f, Ease.OutBack).BoundTo(WhileEnabled).OnComplete(_prizeText.ShowParticle);
        _glitter.Play();
        Sound.Instance.Play(Sound.Others.Gift);
    }

    protected override void OnApplicationQuit()
    {
        // No origin is given here, as no coins will be seen flying from the heap.
        if (_view.IsOpen)
            _wheelPrize.PayNormal();
    }

    protected override void SetVideoButtonListener()
    {
        // Cleared first, so that setting the listener again does not make one tap start two
        // videos.
        VideoButton!.Button.ClearHandlers();
        VideoButton.Button.AddHandler(Watch);
    }

    protected override void SetLoadingActive(bool active)
    {
        VideoButton!.IsWaiting = active;
        // Claiming is blocked while a video is awaited, or the normal payment would use up the
        // debt before the doubled one.
        _claim.Button.Interactable = !active;
    }

    protected override void GiveRewardForVideo()
    {
        // Must come before Hide, which triggers Claim: the other way round, the player would get
        // the normal amount.
        _wheelPrize.PayDoubled(_reward.WorldCentre);
        _view.Hide();
    }

    private void Watch()
    {
        SetLoadingActive(true);
        PlayRewardVideo(AdPlace.SpinnerForDouble, 2 * _prize);
    }

    // This also runs when another panel pushes this one aside. Hiding it then keeps it from coming back with a prize already paid.
    private void Claim()
    {
        _wheelPrize.PayNormal(_reward.WorldCentre);
        _view.Hide();
    }
}
