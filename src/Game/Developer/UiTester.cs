using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Developer;

/// <summary>Opens popups on demand, to look at them. For the headless player only: its gift and its wheel pay every time.</summary>
public sealed class UiTester(IUiManager uiManager)
{
    public async Task ShowClaimReward()
    {
        (await uiManager.GetView(ViewNames.Prize))?.Object.Get<ClaimRewardPanel>().Initialize(
            ClaimRewardType.SeasonReward, LocalizeStringKey.Menu.CompleteSeasonTitle, LocalizeStringKey.Menu.CompleteSeasonSubtitle,
            claimReward: null, rank: 1);
        await Show(ViewNames.Prize);
    }

    public Task ShowRateGame() => Show(ViewNames.RateGame);

    public Task ShowHomeTutorial() => Show(ViewNames.HomeTutorial);

    public Task GiftPopup() => Show(ViewNames.GiftPopup);

    public Task ShowSpinner() => Show(ViewNames.Spinner);

    private Task<UiView?> Show(string viewName) => uiManager.ShowPanel(viewName, ShowOrder.OVERRIDE_CURRENT);
}
