/*
 * Shows a season's progress as a bar, a count and a gift. ApplySeasonState sets the look for the
 * state and then the numbers, while SetProgress changes only the numbers and also serves each step
 * of the animated count-up. The count-up targets this component and the gift's wobble belongs to
 * the gift's object, so the two are stopped separately.
 */
namespace Quorvanta.Game.Rewards;

/// <summary>How far a season has come, with its gift at the end. Its object is the whole line, about 120 high.</summary>
public sealed class SeasonProgressBar : Component
{
    private const float GiftSize = 132;

    private ProgressBar _bar = null!;
    private Text _progressText = null!;
    private Image _gift = null!;
    private SceneObject _glow = null!;
    private SceneObject _claimed = null!;

    /// <summary>Above the bar's start: say which season it is.</summary>
    public Text Caption { get; private set; } = null!;

    public void ApplySeasonState(int currentProgress, int maxProgress, SeasonRewardVisualState state, bool clearProgressText)
    {
        bool isClaimed = state == SeasonRewardVisualState.RewardClaimed;
        bool isReady = state == SeasonRewardVisualState.RewardReady;
        // A count-up still running would overwrite the progress set below.
        Tween.KillAll(this);
        _bar.Look = isClaimed ? ButtonLook.Positive : isReady ? ButtonLook.Primary : ButtonLook.Season;
        _gift.Show(isClaimed ? "gift-red-open" : "gift-red-closed");
        _claimed.SetActive(isClaimed);
        _glow.SetActive(isReady);
        _progressText.Object.SetActive(!isClaimed && !clearProgressText);
        SetProgress(currentProgress, maxProgress);

        // Ends the previous wobble first, so that repeated calls do not stack loops and a gift no
        // longer ready comes to rest.
        _gift.Object.KillTweens();
        if (isReady)
            _gift.Object.PunchRotation(9, 0.9f, vibrato: 7).Looped();
    }

    /// <summary>
    /// Takes a float for the count-up: 7.8 of 20 reads as 7 but fills 0.39 of the bar. maxProgress
    /// must not be zero, as the float division would yield NaN or infinity without throwing.
    /// </summary>
    public void SetProgress(float currentProgress, int maxProgress)
    {
        _progressText.Value =
            LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Common.ProgressFormat, (int)currentProgress, maxProgress);
        _bar.Value = currentProgress / maxProgress;
    }

    /// <summary>
    /// Counts from zero, whatever the bar shows at the time.
    /// </summary>
    public Tween SetProgressBarWithPositiveFeedback(int currentProgress, int maxProgress) =>
        Tween.Float(0, currentProgress, Tokens.Motion.CountUp.Seconds, done => SetProgress(done, maxProgress), Tokens.Motion.CountUp.Ease)
            .WithTarget(this).BoundTo(WhileEnabled);

    protected override void Build()
    {
        const float TextLine = -32;
        _bar = Object.AddProgressBar("Bar", 0).Sized(0, 44).At(Anchor.Centre, 0, 28);
        _bar.Object.StretchWidth(end: GiftSize * 0.7f);
        Caption = Object.AddLabel("Caption", null, Tokens.Type.Number with { Size = 36 }, Tokens.Color.InkSoft, TextAlignment.Start)
            .At(Anchor.Centre, 0, TextLine);
        Caption.Object.StretchWidth(end: GiftSize + 170);
        _progressText = Object.AddLabel("Progress", null, Tokens.Type.Number with { Size = 34 }, alignment: TextAlignment.End)
            .Sized(160, 48).Docked(Anchor.End, -GiftSize - Tokens.Space.Xs, TextLine);

        SceneObject reward = Object.AddChild("Reward").Sized(GiftSize).At(Anchor.End, -GiftSize * 0.4f);
        _glow = reward.AddHalo(GiftSize * 0.85f, Tokens.Color.Saffron).Object;
        _gift = reward.AddPicture("gift-red-closed", GiftSize);
        _claimed = reward.AddCheckMark("Claimed", 48).At(Anchor.BottomEnd, -22, -22);
    }

    protected override void OnEnabled() => _progressText.Color = ThemeHandler.Season.AccentText;

    /// <summary>
    /// The wobble is not bound to WhileEnabled, so it is stopped here; only ApplySeasonState starts
    /// it again.
    /// </summary>
    protected override void OnDisabled() => _gift.Object.KillTweens();
}
