/*
 * Runs one spin from the tap to the payment. Spin stores the prize through WheelPrize before
 * anything moves, then PlayAsync turns the wheel, celebrates and, where a video can be had, hands
 * the prize to DoubleRewardPanel. _owesPrize tells whether this view still has to pay; hiding or
 * quitting while it is set pays the normal amount. OnEnabled makes the wheel ready for a new spin.
 */
using Quorvanta.Game.Ads;

namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>The view "Spinner": the wheel of fortune, good for one spin at each showing.</summary>
public sealed class Spinner : Component
{
    private const float WheelY = -150;

    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private WheelPrize _prize = null!;
    private UiView _view = null!;
    private Showcase _showcase = null!;
    private FortuneWheel _wheel = null!;
    private SceneObject _invitation = null!;
    private bool _hasSpun;
    private bool _owesPrize;

    public void Construct(IUiManager uiManager, AdManager adManager, WheelPrize prize) =>
        (_uiManager, _adManager, _prize) = (uiManager, adManager, prize);

    public void Spin(WheelTurn turn)
    {
        // Guards against a second tap, which would draw and promise another prize.
        if (_hasSpun)
            return;

        ProductAnalytics.TrackSpinnerSpun();
        _hasSpun = _owesPrize = true;
        int coins = _wheel.PrizeOf(turn.Sector);
        // The outcome is fixed and saved before the animation, so breaking off the spin cannot
        // lose it.
        _prize.Promise(coins);
        ShowChoices(false);
        // Disabling the view cancels the play; the payment then rests with OnLeaving.
        RunWhileEnabled(disabled => PlayAsync(turn, coins, disabled));
    }

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        _showcase = Object.Add(new Showcase("LIVEOPS/WHEEL/TITLE", titleY: -760, haloY: WheelY));
        _wheel = _showcase.Content.AddChild("Wheel").At(Anchor.Centre, 0, WheelY)
            .Add(new FortuneWheel(RemoteConfigController.Instance.InGameCurrencies.WheelOfFortune));

        _invitation = _showcase.Content.AddChild("Invitation").At(Anchor.Centre, 0, 720);
        _invitation.AddButton("Spin", "LIVEOPS/WHEEL/SPIN", ButtonLook.Primary, onTapped: () => Spin(WheelTurn.Draw())).Sized(540, 160);
        _invitation.AddLabel("Rule", "LIVEOPS/WHEEL/RULE", Tokens.Type.BodyStrong, Tokens.Color.White).At(Anchor.Centre, 0, 140);

        Object.Add<UnloadViewOnDisable>();
        _view.When(DisplayableLayoutStateEnum.Hiding, OnLeaving);
    }

    protected override void OnEnabled()
    {
        _hasSpun = false;
        ShowChoices(true);
    }

    protected override void OnApplicationQuit() => PayIfOwed();

    private void ShowChoices(bool show)
    {
        _invitation.SetActive(show);
        _showcase.CloseButton.SetActive(show);
    }

    private async Task PlayAsync(WheelTurn turn, int coins, CancellationToken disabled)
    {
        await _wheel.TurnAsync(turn, disabled);
        // With nothing to double or no video to double it, the prize is paid as soon as the wheel
        // stops, and the offer below is skipped.
        if (coins == 0 || !RemoteConfigController.Instance.AdsConfig.DoubleSpinnerRewardVideo || !_adManager.CanShowRewardVideo)
            PayIfOwed();

        await _wheel.CelebrateAsync(disabled);
        if (_owesPrize)
            await OfferDoubleAsync(coins);
        // If the offer failed, the prize is still owed here, and hiding pays it through OnLeaving.
        _view.Hide();
    }

    private async Task OfferDoubleAsync(int coins)
    {
        UiView? view = null;
        try
        {
            view = await _uiManager.GetView(ViewNames.DoubleReward);
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // Logged and not rethrown, so that PlayAsync goes on to hide the wheel and pay. A
            // cancellation does pass through.
            MyDebug.LogError(failure.Message);
        }

        // The view may have been left, and the prize paid, while the panel was loading.
        if (!_owesPrize)
            return;
        if (view?.Object.Find<DoubleRewardPanel>() is not { } panel)
        {
            MyDebug.LogError("DoubleReward view could not be loaded. Granting the normal spinner prize.");
            return;
        }

        // Not REPLACE_CURRENT: that would hide the wheel while it still owes the prize, and hiding it pays the normal amount.
        panel.Initialize(coins);
        // The debt passes to the panel only after it has been shown; a null result leaves it with
        // the wheel.
        if (await _uiManager.ShowPanel(ViewNames.DoubleReward, ShowOrder.OVERRIDE_CURRENT) is null)
            MyDebug.LogError("DoubleReward view could not be shown. Granting the normal spinner prize.");
        else
            _owesPrize = false;
    }

    private void OnLeaving()
    {
        PayIfOwed();

        // A spun wheel that another panel has pushed aside is closed for good, or it would come back and allow a second spin.
        if (_hasSpun && _view.IsStacked)
            _view.Hide();
    }

    private void PayIfOwed()
    {
        if (_owesPrize)
            _prize.PayNormal();
        // Cleared so that a later hide or quit does not pay again.
        _owesPrize = false;
    }
}
