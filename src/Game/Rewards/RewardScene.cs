/*
 * Drives the reward popup as a chain of tween sequences, each starting the next when it completes.
 * Play resets the scene and brings in the titles, then goes either straight to Reveal or through
 * Invite, where a tap on the box leads to Open and from there to Reveal. Claiming becomes possible
 * only at the end of Reveal. ClaimRewardPanel fills in the texts, coins and box theme before Play,
 * and does the paying when ClaimTapped is raised. The sequences share this component as their
 * target, so that Reset and Open can stop them together.
 */
namespace Quorvanta.Game.Rewards;

/// <summary>What the reward popup shows, and how it moves: the titles, the box that waits for a tap, and the coins that come out.</summary>
public sealed class RewardScene : Component
{
    private const float InitialTextScale = 0.92f;
    private const float PanelEntryDuration = 0.36f;
    private const float TitleDelay = 0.05f;
    private const float TextStagger = 0.08f;
    private const float BoxAppearDelay = 0.14f;
    private const float BoxEntryDuration = 0.44f;
    private const float BoxHideDuration = 0.12f;
    private const float BoxIdleLift = 10;
    private const float BoxIdleDuration = 1.15f;
    private const float BoxIdleScale = 1.025f;
    private const float BoxIdlePauseDuration = 0.18f;
    private const float RewardRevealDuration = 0.28f;
    private const float RewardSettleDuration = 0.16f;
    private const float ButtonRevealDuration = 0.26f;
    private const float RewardOvershootScale = 1.2f;
    private const float BoxSize = 740;
    private const float BoxY = -60;
    private const float ButtonY = 520;

    private SceneObject _halo = null!;
    private SceneObject _invitation = null!;
    private SceneObject _hand = null!;
    private FaceButton _claim = null!;
    private Button _openGiftBox = null!;
    private Button _fullClaim = null!;
    private Particles _petals = null!;
    private Particles _flash = null!;
    private Particles _splash = null!;
    private UiPanel _view = null!;

    /// <summary>The claim button, or anywhere else once the coins are out.</summary>
    public event Action? ClaimTapped;

    public Band Title { get; private set; } = null!;

    public Text Subtitle { get; private set; } = null!;

    public RewardBoxAnimation RewardBox { get; private set; } = null!;

    public ElementReward CoinRewardItem { get; private set; } = null!;

    /// <summary>
    /// Keeps the claim button, the claim-anywhere area and the back button in step; the area's
    /// Enabled flag holds the state. While claiming is off, the back button is assigned to the gift
    /// box instead. ClaimRewardPanel turns this off as a claim begins, against a second tap, and on
    /// again if the payment failed.
    /// </summary>
    public bool CanClaim
    {
        get => _fullClaim.Enabled;
        set
        {
            _claim.Object.Interactable = _fullClaim.Enabled = value;
            _view.BackButton = value ? _claim.Button : _openGiftBox;
        }
    }

    public void Play(bool revealImmediately)
    {
        Reset();
        RewardBox.PlayIdleBox();
        // The title enters from 0.05 to 0.41 s and the subtitle from 0.49 to 0.85 s; petals and
        // sound follow at 0.99 s. The box then grows until 1.43 s, when Invite runs.
        Sequence show = NewSequence()
            .AppendInterval(TitleDelay)
            .Append(Enter(Title.Object))
            .AppendInterval(TextStagger)
            .Append(Enter(Subtitle.Object))
            .AppendInterval(BoxAppearDelay)
            .AppendCallback(_petals.Play)
            .AppendCallback(() => Sound.Instance.Play(Sound.Others.Popup));
        // Insert takes an absolute time, so the halo fades in beside the titles, from 0.05 to 0.77
        // s, without delaying the steps after them.
        show.Insert(TitleDelay, _halo.FadeTo(1, 2 * PanelEntryDuration, Ease.InOutSine));
        // On an immediate reveal the box keeps the zero scale that Reset gave it, so it stays out
        // of sight and Open is never needed.
        if (revealImmediately)
            show.OnComplete(Reveal);
        else
            show.Append(RewardBox.Object.ScaleTo(1, BoxEntryDuration, Ease.OutBackBy(1.22f))).OnComplete(Invite);
    }

    protected override void Build()
    {
        // CanClaim writes to this panel, so it has to be an ancestor before the scene is built.
        _view = Object.FindInParents<UiPanel>()!;
        _fullClaim = Object.AddChild("Claim anywhere").Add(new Button { TakesFocus = false });
        _fullClaim.Object.CoversWindow = true;
        _halo = Object.AddHalo(760).At(Anchor.Centre, 0, BoxY).Object;
        _petals = Object.AddChild("Petals").Sized(960, 560).At(Anchor.Centre, 0, -200).Add(new Particles(Sparks.Twinkle));

        Title = Object.AddBand("Title", null, 148).At(Anchor.Centre, 0, -660);
        Title.MinWidth = 620;
        Subtitle = Object.AddLabel("Subtitle", null, Tokens.Type.ButtonSmall, Tokens.Color.White).At(Anchor.Centre, 0, -520)
            .Sized(960, 100);
        Subtitle.OutlineWidth = 5;
        RewardBox = Object.AddChild("Box").Sized(BoxSize).Add<RewardBoxAnimation>();
        CoinRewardItem = Object.AddChild("Reward").At(Anchor.Centre, 0, BoxY).Add<ElementReward>();
        BuildInvitation();

        _claim = Object.AddButton("Claim", LocalizeStringKey.Common.ClaimReward, ButtonLook.Primary).At(Anchor.Centre, 0, ButtonY);
        // The lambda reads the event at the tap, not here, so handlers added after Build, as
        // ClaimRewardPanel's is, are still called.
        foreach (Button button in (Button[])[_claim.Button, _fullClaim])
            button.OnTapped(() => ClaimTapped?.Invoke());

        _flash = Object.AddChild("Flash").Sized(300, 60).At(Anchor.Centre, 0, BoxY).Add(new Particles(Sparks.Twinkle with
        {
            Burst = 40,
            Speed = new Spread(700, 2000),
            Radius = new Spread(12, 26),
        }));
        _splash = Object.AddChild("Splash").Sized(300, 60).At(Anchor.Centre, 0, BoxY).Add(new Particles(Sparks.Twinkle));
    }

    /// <summary>
    /// The petals are particles and not a tween, so KillAll and WhileEnabled do not reach them.
    /// </summary>
    protected override void OnDisabled() => _petals.Stop();

    /// <summary>
    /// Animates only towards the end values; the starting scale and alpha come from Reset. The
    /// result has no target of its own, as Play appends it to a sequence that has one.
    /// </summary>
    private static Sequence Enter(SceneObject text) =>
        Tween.Sequence().Append(text.ScaleTo(1, PanelEntryDuration, Ease.OutCubic)).Join(text.FadeTo(1, PanelEntryDuration, Ease.OutQuad));

    private void BuildInvitation()
    {
        // One target for the box and the words below it.
        _invitation = Object.AddChild("Open").Sized(BoxSize, 2 * (ButtonY + Tokens.Size.ButtonHeight / 2));
        _openGiftBox = _invitation.Add<Button>();
        _openGiftBox.Clicked += Open;
        _hand = _invitation.AddPicture("tutorial-hand", 300).At(Anchor.Centre, 250, 230).Object;
        _invitation.KeepsDirection = true;
        _invitation.AddPainted("Hint", Face.Card(56) with { Lip = 5 }).Sized(520, 112).At(Anchor.Centre, 0, ButtonY)
            .Object.AddLabel("Label", "PRIZE/TAP_TO_OPEN", Tokens.Type.Heading).Stretch(40, 0, 40, 0);
    }

    /// <summary>
    /// Start the scene's own animations through here: the target lets Tween.KillAll(this) find
    /// them, and the binding ties them to the time the scene is enabled.
    /// </summary>
    private Sequence NewSequence()
    {
        Sequence sequence = Tween.Sequence();
        sequence.WithTarget(this).BoundTo(WhileEnabled);
        return sequence;
    }

    /// <summary>
    /// Restores the hidden starting pose, since the same scene can be played again. The later
    /// tweens name only their end values and rely on what is set here.
    /// </summary>
    private void Reset()
    {
        // This comes first, or a tween still running could overwrite the values set below.
        Tween.KillAll(this);
        Title.Object.Scale = Subtitle.Object.Scale = new Vector2(InitialTextScale);
        Title.Object.Alpha = Subtitle.Object.Alpha = CoinRewardItem.Object.Alpha = _halo.Alpha = 0;
        _claim.Object.Scale = RewardBox.Object.Scale = CoinRewardItem.Object.Scale = Vector2.Zero;
        RewardBox.Object.Position = new Vector2(0, BoxY);
        _invitation.SetActive(false);
        CanClaim = false;
        Subtitle.OutlineColor = ThemeHandler.Season.Accent.Lip;

        // The confetti takes its style from the current season, so it is set at each play and not
        // once in Build.
        ParticleStyle confetti = Sparks.Firework(ThemeHandler.Season);
        _splash.Style = confetti with
        {
            Burst = 80,
            Direction = new Spread(-55, 55),
            Speed = new Spread(700, 2100),
            Gravity = 1300,
            LifeSeconds = new Spread(1.3f, 2),
        };
        _petals.Style = confetti with
        {
            Burst = 10,
            PerSecond = 6,
            Speed = new Spread(10, 50),
            Gravity = 90,
            Drag = 0.8f,
            LifeSeconds = new Spread(2.5f, 4),
            Radius = new Spread(10, 20),
            SpinPerSecond = new Spread(-120, 120),
        };
    }

    private void Invite()
    {
        _invitation.SetActive(true);
        _invitation.Alpha = 0;
        // An earlier showing may have stopped the hand in the middle of its pulse.
        _hand.Scale = Vector2.One;
        // Fade, hand and box need separate sequences, because the fade runs once while the other
        // two loop with different periods: 1.15 s for the hand there and back, 2.48 s for the box.
        NewSequence().Append(_invitation.FadeTo(1, Tokens.Motion.Toast.Seconds));
        NewSequence().Append(_hand.ScaleTo(0.88f, BoxIdleDuration / 2, Ease.InOutSine)).Looped(kind: LoopKind.Yoyo);

        SceneObject box = RewardBox.Object;
        // Each round ends at the position and scale it began with, so the loop restarts without a
        // jump.
        NewSequence()
            .Append(box.MoveYTo(BoxY - BoxIdleLift, BoxIdleDuration, Ease.InOutSine))
            .Join(box.ScaleTo(BoxIdleScale, BoxIdleDuration, Ease.InOutSine))
            .Append(box.MoveYTo(BoxY, BoxIdleDuration, Ease.InOutSine))
            .Join(box.ScaleTo(1, BoxIdleDuration, Ease.InOutSine))
            .AppendInterval(BoxIdlePauseDuration)
            .Looped();
    }

    private void Open()
    {
        // Stops the idle loop, which may have left the box up to 10 units too high; hence the
        // position is set again below.
        Tween.KillAll(this);
        _invitation.SetActive(false);
        RewardBox.Object.Position = new Vector2(0, BoxY);
        // The lid opens at 0.1 s, and Burst is inserted at that same moment. The box's own
        // animation ends at 0.46 s, the shrinking at 0.58 s, and then Reveal runs. PlayOpenBox
        // scales the chest inside the box, so it does not compete with the scaling of the box
        // itself.
        NewSequence()
            .Append(RewardBox.PlayOpenBox())
            .InsertCallback(RewardBoxAnimation.CrouchSeconds, Burst)
            .Append(RewardBox.Object.ScaleTo(0, BoxHideDuration, Ease.InBack))
            .OnComplete(Reveal);
    }

    private void Burst()
    {
        _flash.Play();
        _splash.Play();
    }

    /// <summary>
    /// Reached from Open, or directly from Play. The coins overshoot to 1.2 in 0.28 s, then settle
    /// while the button grows; the longer of these two, 0.26 s, decides when claiming is allowed,
    /// at 0.54 s.
    /// </summary>
    private void Reveal()
    {
        SceneObject reward = CoinRewardItem.Object;
        NewSequence()
            .Append(reward.FadeTo(1, RewardRevealDuration, Ease.OutQuad))
            .Join(reward.ScaleTo(RewardOvershootScale, RewardRevealDuration, Ease.OutBackBy(1.08f)))
            .Append(reward.ScaleTo(1, RewardSettleDuration, Ease.InOutSine))
            .Join(_claim.Object.ScaleTo(1, ButtonRevealDuration, Ease.OutBackBy(1.35f)))
            .OnComplete(() =>
            {
                CoinRewardItem.ShowParticle();
                CanClaim = true;
            });
    }
}
