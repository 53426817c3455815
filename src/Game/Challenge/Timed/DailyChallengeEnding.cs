/*
 * Ends the attempt of a play, then reveals its result in steps: title, stars, coins and at last
 * the buttons. DailyChallengeController calls ConfigureResult first; Setup then puts everything at
 * rest while the view is appearing, and ShowAsync runs the reveal once it is shown. The attempt is
 * finalized once per configured play, and _result keeps the outcome for a repeated showing. Coins
 * are paid at that moment but presented later, so _coinsToPresent holds the amount until the
 * animation or OnDisabled presents it.
 */
using Quorvanta.Game.Challenge.Rules.Dates;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play.Ending;
using SkiaSharp;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// The view "DailyChallengeFinish". It ends the attempt, which pays, and then shows the stars and the coins one after the other.
/// </summary>
public sealed class DailyChallengeEnding : Component
{
    private IUiManager _uiManager = null!;
    private IMonthlyChallengeService _service = null!;
    private ICoinGrantFlow _coinGrantFlow = null!;
    private Painted _arch = null!;
    private DailyChallengeStarRow _stars = null!;
    private Band _title = null!;
    private Text _date = null!;
    private RewardItem _prize = null!;
    private Particles _prizeGlow = null!;
    private Particles _winBurst = null!;
    private SceneObject _collected = null!;
    private SceneObject _missed = null!;
    private SceneObject _ways = null!;
    private FaceButton _continue = null!;
    private FaceButton _close = null!;
    private ChallengeRetry _retry = null!;
    /// <summary>
    /// Null only if the view is shown before any ConfigureResult; Setup then logs an error.
    /// </summary>
    private (bool IsChallengeCompleted, int Stars)? _configuredResult;
    private bool _isChallengeCompleted;
    /// <summary>
    /// Chooses the title only; the row of stars follows the finalized result.
    /// </summary>
    private int _playStars;
    private MonthlyChallengeAttemptContext? _attempt;

    /// <summary>Null until the attempt has ended. A panel that another one had pushed aside shows the same result again.</summary>
    private MonthlyChallengeFinalizeResult? _result;

    /// <summary>Paid, and missing from the counter until they are presented.</summary>
    private int _coinsToPresent;

    public void Construct(IUiManager uiManager, IMonthlyChallengeService service, ICoinGrantFlow coinGrantFlow) =>
        (_uiManager, _service, _coinGrantFlow) = (uiManager, service, coinGrantFlow);

    /// <summary>Call this before a play's ending is shown.</summary>
    /// <param name="playStars">Of this play alone; the day may have more.</param>
    public void ConfigureResult(bool isChallengeCompleted, int playStars = 0) =>
        (_configuredResult, _result) = ((isChallengeCompleted, playStars), null);

    protected override void Build()
    {
        Object.AddScrim().AddHalo(800).At(Anchor.Centre, 0, -330);
        SceneObject card = Object.AddChild("Card").At(Anchor.Centre, 0, -150).Sized(820, 980);
        card.Add<RiseUiAnimation>();
        _arch = card.Add<Painted>();
        _stars = card.AddChild("Stars").At(Anchor.Top, 0, 410)
            .Add(new DailyChallengeStarRow(size: 170, pitch: 205, arc: 75, crown: 70) { Impact = 14, CelebrateFull = true });
        _title = card.AddBand("Title", null, height: 132).At(Anchor.Top, 0, GardenArch.WindowFoot + 8);
        _title.MinWidth = 560;
        _date = card.AddLabel("Date", null, Tokens.Type.ButtonSmall, Tokens.Color.InkSoft).At(Anchor.Top, 0, 720).Sized(680, 60);
        AddPrize(card.AddChild("PrizePlace").At(Anchor.Top, 0, 842));
        _winBurst = card.AddChild("WinBurst").At(Anchor.Top, 0, 340).Sized(520, 160).Add(new Particles(Sparks.Combo));

        _ways = card.AddChild("Ways").At(Anchor.Bottom, 0, 160);
        _continue = _ways.AddButton("Continue", LocalizeStringKey.Common.Continue, ButtonLook.Primary, Icons.Next, ToCalendar)
            .Sized(600, 160);
        // Retry and Continue are never active together; ShowWays picks one of them, and Close
        // accompanies Retry.
        _retry = _ways.AddButton("Retry", LocalizeStringKey.Menu.RetryFreeButton, ButtonLook.Primary).Sized(720, 160).Object
            .Add<ChallengeRetry>();
        _close = _ways.AddButton("Close", LocalizeStringKey.Common.Later, ButtonLook.Quiet, onTapped: ToCalendar)
            .Sized(420, Tokens.Size.ButtonSmallHeight).At(Anchor.Centre, 0, 190);
        CoinCounter.AddTo(Object).Object.Add<FadeUiAnimation>();

        UiView view = Object.Get<UiView>();
        // Setup runs before the panel has fully appeared, so the previous showing's stars, prize
        // and buttons are not seen.
        view.When(DisplayableLayoutStateEnum.Showing, Setup);
        view.When(DisplayableLayoutStateEnum.Shown, () => RunWhileEnabled(ShowAsync));
    }

    protected override void OnDisabled()
    {
        // If the panel goes away before the reveal reaches the coins, they are presented here
        // without animation. After an animated presentation the amount is zero and this does
        // nothing.
        PresentCoins(animate: false);
        _prizeGlow.Stop();
    }

    /// <summary>A flat stamp of ink on paper: with a button's glaze, the cross would look like a close button.</summary>
    private static SceneObject AddStamp(SceneObject prize, string name, Icon icon, SKColor ink)
    {
        SceneObject stamp = prize.AddPainted(name, Face.Flat(ink, Outline.Pill)).Sized(84).At(Anchor.End, 0, -34).Object;
        // Inset by 6 on each side, the paper measures 72 inside the 84 of ink, which leaves a
        // ring.
        stamp.AddPainted("Paper", Face.Flat(Tokens.Color.Paper, Outline.Pill)).Stretch(6, 6, 6, 6);
        stamp.AddIcon(icon, 50, ink);
        return stamp;
    }

    private void AddPrize(SceneObject place)
    {
        SceneObject inset = place.AddInset("StarCoins", 340, 112);
        _prizeGlow = inset.AddChild("Glow").Stretch()
            .Add(new Particles(Sparks.Twinkle with { Burst = 10, PerSecond = 7, Speed = new Spread(60, 220) }));
        _prize = inset.Add(new RewardItem("coin"));
        _collected = AddStamp(inset, "Collected", Icons.Check, Tokens.Color.Correct);
        _missed = AddStamp(inset, "Missed", Icons.Close, Tokens.Color.Wrong);
    }

    private void Setup()
    {
        // Without a configured result the defaults apply: not completed, and no stars in this
        // play.
        if (_configuredResult is null)
            MyDebug.LogError("DailyChallengeEnding was shown without an explicit gameplay result.");
        (_isChallengeCompleted, _playStars) = _configuredResult ?? default;
        // Once a result exists the attempt has ended and is no longer the active one, so a
        // repeated showing keeps the attempt read the first time.
        if (_result is null)
            _attempt = _service.GetActiveAttempt();
        // Offered anew at each showing, which also resets a retry that was in progress. With a
        // null attempt IsPossible is false and no retry appears.
        _retry.Offer(_attempt);
        if (_attempt is not null)
            _date.Value = CalendarProviderRegistry.GetRequiredProvider(_attempt.CalendarId).FormatDay(_attempt.CalendarMonth, _attempt.Day);

        _arch.Painting = new GardenArch(ThemeHandler.Season.Accent.Top, ThemeHandler.Season.SkyTop);
        _stars.Show(0);
        _prize.ResetScore();
        // A scale of zero hides the title and the prize until PopIn brings them in.
        DailyChallengeMotion.Rest(_title.Object).Scale = DailyChallengeMotion.Rest(_prize.Object).Scale = Vector2.Zero;
        foreach (SceneObject later in (SceneObject[])[_collected, _missed, _ways])
            later.SetActive(false);
    }

    private async Task ShowAsync(CancellationToken disabled)
    {
        await Wait.NextFrame(disabled);
        // A repeated showing reuses the result, so the attempt is not finalized, and its coins are
        // not queued, a second time.
        _result ??= FinalizeAttempt();
        // A completed level counts as full stars whatever the result says; otherwise the finalized
        // count is used.
        int stars = _isChallengeCompleted ? MonthlyChallengeStars.PerDay : _result.Stars;

        // The third star may come before the last word. A play with all stars has won the day even if time ran out, and cannot be retried.
        bool isWon = stars >= MonthlyChallengeStars.PerDay;
        // The middle title depends on this play's own stars. With 2 stars in the result but none
        // from this play, the row shows two stars under the lose title.
        _title.Label.Localize(
            isWon ? LocalizeStringKey.Menu.DailyChallengeWinTitle
            : _playStars > 0 ? LocalizeStringKey.Menu.DailyChallengeStarsTitle : LocalizeStringKey.Menu.DailyChallengeLoseTitle);
        _ = DailyChallengeMotion.PopIn(_title.Object, delaySeconds: 0.05f, 0.45f);
        await Wait.Seconds(0.2, disabled);

        int landed = 0;
        _ = _stars.Play(0, stars, index =>
        {
            landed = index + 1;
            HapticController.CoinSparkle();
        });
        // The row reports each landing by an index from 0, so the second star sets landed to 2.
        // With no stars the wait is over at once, and the cap keeps it from waiting for a star the
        // row does not have.
        await Wait.Until(() => landed >= Math.Min(stars, MonthlyChallengeStars.PerDay), disabled);

        _ = DailyChallengeMotion.PopIn(_prize.Object, delaySeconds: 0, 0.4f);
        // Decided by the coins granted, not by the stars: a result with stars but no coins takes
        // the second way.
        await (_result.CoinsGranted > 0 ? ShowPrizeAsync(_result.CoinsGranted, isWon) : ShowMissedPrizeAsync(stars, disabled));
        ShowWays(canRetry: !isWon && _retry.IsPossible);
    }

    /// <summary>Ends the attempt, which pays its new stars.</summary>
    private MonthlyChallengeFinalizeResult FinalizeAttempt()
    {
        // For the attempt id "a1" this gives "a1:success" or "a1:failed". The ending follows level
        // completion alone, so a play that ran out of time with all stars is still finalized as
        // failed, although ShowAsync gives it the win title.
        string resultId = _attempt is null ? "" : $"{_attempt.AttemptId}:{(_isChallengeCompleted ? "success" : "failed")}";
        MonthlyChallengeFinalizeResult result = _service.FinalizeActiveAttempt(_isChallengeCompleted, resultId);
        // Stored before any animation, so that OnDisabled can present the coins if the player
        // leaves early.
        _coinsToPresent = result.CoinsGranted;
        return result;
    }

    private async Task ShowPrizeAsync(int coins, bool isWon)
    {
        _prizeGlow.Play();
        await _prize.SetScoreWithPositiveFeedback(coins);
        // Comes after the prize has counted up, so that the coins leave from a finished amount.
        PresentCoins(animate: true);
        // Coins for only some of the stars are shown without the stamp and the burst, which are
        // kept for a won day.
        if (!isWon)
            return;

        HapticController.LevelComplete();
        DailyChallengeMotion.Stamp(_collected);
        HapticController.CoinSparkle();
        _winBurst.Play();
    }

    /// <summary>Shows what the missing stars would have paid.</summary>
    private async Task ShowMissedPrizeAsync(int stars, CancellationToken disabled)
    {
        // Skips the rewards of the stars already held: with rewards of 10, 20 and 30 and one star,
        // it shows 50. Without an attempt it shows 0.
        _prize.ShowMissed(_attempt?.StarCoinRewards.Skip(stars).Sum() ?? 0);
        await Wait.Seconds(0.35, disabled);
        // The cross, the wrong-answer haptic and the shake are only for a result without stars.
        if (stars > 0)
            return;

        DailyChallengeMotion.Stamp(_missed);
        HapticController.WordWrong();
        _ = DailyChallengeMotion.Shake(_prize.Object, 8, 0.25f).Delayed(0.22f);
        await Wait.Seconds(0.3, disabled);
    }

    private void ShowWays(bool canRetry)
    {
        _continue.Object.SetActive(!canRetry);
        _retry.Object.SetActive(canRetry);
        _close.Object.SetActive(canRetry);
        _ways.SetActive(true);
        DailyChallengeMotion.PopIn(_ways, delaySeconds: 0, 0.25f);
        // The back button does the same as the visible way to the calendar, so it never starts a
        // retry.
        Object.Get<UiPanel>().BackButton = (canRetry ? _close : _continue).Button;
    }

    private void PresentCoins(bool animate)
    {
        if (_coinsToPresent > 0)
            _coinGrantFlow.Present(_coinsToPresent, animate ? _prize.RewardPosition : null, animate);
        // Cleared after presenting, so that a second call cannot add the same coins to the counter
        // again.
        _coinsToPresent = 0;
    }

    private void ToCalendar() => _uiManager.LeaveFor(ViewNames.DailyStreak, reloadIfShown: false).Forget();
}
