using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using R3;

namespace Quorvanta.Game.Rewards;

/// <summary>The popup that pays coins out of a gift box. Get the view, set it up in one of the two ways, then show it.</summary>
public sealed class ClaimRewardPanel : Component
{
    private ICoinGrantFlow _coinGrantFlow = null!;
    private RewardScene _scene = null!;
    private ClaimRewardType _rewardType;
    private int _coinPrize;
    private bool _rewardAlreadyGranted;
    private bool _revealImmediately;
    private Action? _claimReward;
    private Action? _beforeRewardPresentation;
    private Action? _pendingClaimReward;

    public void Construct(ICoinGrantFlow coinGrantFlow) => _coinGrantFlow = coinGrantFlow;

    /// <param name="claimReward">Runs once the popup has been hidden after the claim.</param>
    /// <param name="rank">The box's colour: 1 red, 2 blue, 3 green, otherwise orange.</param>
    public void Initialize(ClaimRewardType type, LocalizeKey title, LocalizeKey subtitle, Action? claimReward, int rank)
    {
        (_rewardType, _rewardAlreadyGranted, _revealImmediately, _beforeRewardPresentation) = (type, false, false, null);
        SetUp(Prizes.CoinsOf(type), LocalizationUtils.GetLocalizedString(title), LocalizationUtils.GetLocalizedString(subtitle),
            claimReward, rank);
    }

    /// <summary>
    /// For coins that the caller pays itself, at the latest in <paramref name="beforeRewardPresentation"/>, which runs at the claim. The
    /// popup only lets them fly.
    /// </summary>
    public void InitializeGrantedReward(
        int coinPrize, string title, string subtitle, Action? claimReward, int rank, bool revealImmediately,
        Action? beforeRewardPresentation)
    {
        (_rewardType, _rewardAlreadyGranted) = (ClaimRewardType.General, true);
        (_revealImmediately, _beforeRewardPresentation) = (revealImmediately, beforeRewardPresentation);
        SetUp(coinPrize, title, subtitle, claimReward, rank);
    }

    protected override void Build()
    {
        Object.Get<UiPanel>().StandsAlone = true;
        Object.AddScrim();
        _scene = Object.AddChild("Scene").Stretch().Add<RewardScene>();
        _scene.Object.Add<FadeUiAnimation>();
        _scene.ClaimTapped += Claim;
        Object.Get<UiView>().OnStateChanged.Subscribe(OnStateChanged);
    }

    private void SetUp(int coinPrize, string title, string subtitle, Action? claimReward, int rank)
    {
        (_coinPrize, _claimReward) = (coinPrize, claimReward);
        _scene.Title.Label.Value = title;
        _scene.Subtitle.Value = subtitle;
        _scene.CoinRewardItem.SetupReward(coinPrize);
        _scene.RewardBox.SetupBoxTheme(rank);
    }

    private void OnStateChanged(DisplayableLayoutStateEnum state)
    {
        if (state == DisplayableLayoutStateEnum.Showing)
            _scene.Play(_revealImmediately);
        else if (state == DisplayableLayoutStateEnum.Hidden)
            RunOnce(ref _pendingClaimReward);
    }

    private void Claim()
    {
        _scene.CanClaim = false;
        int balanceBefore = CurrencyController.GetBalance();
        try
        {
            Pay();
        }
        catch (Exception e)
        {
            App.Current.ReportFailure(
                new InvalidOperationException($"{e.Message} ----- {(_coinPrize == 0 ? "prize is null" : _coinPrize)}", e));

            // If the coins did arrive the claim stands, or the next visit would pay them again.
            if (CurrencyController.GetBalance() == balanceBefore)
            {
                _scene.CanClaim = true;
                return;
            }
        }

        Prizes.MarkClaimed(_rewardType, _coinPrize);
        (_pendingClaimReward, _claimReward) = (_claimReward, null);
        Object.Get<UiView>().Hide();
    }

    private void Pay()
    {
        if (_rewardAlreadyGranted)
        {
            RunOnce(ref _beforeRewardPresentation);
            _coinGrantFlow.Present(_coinPrize, _scene.CoinRewardItem.Object.WorldPosition, animate: true, showToast: false);
        }
        else
        {
            bool isWeeklyPrize = _rewardType == ClaimRewardType.WeeklyLeaderboardReward;
            _coinGrantFlow.Grant(_coinPrize, origin: null, "Reward", "MainSeasonPrize",
                receipts: isWeeklyPrize ? PlayFabController.TakeReceiptsOfWeeklyPrize(_coinPrize) : null);
        }
    }

    private static void RunOnce(ref Action? stored)
    {
        Action? action = stored;
        stored = null;
        action?.Invoke();
    }
}
