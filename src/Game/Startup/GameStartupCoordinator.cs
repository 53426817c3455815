using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Startup;

/// <summary>Brings up the views and hands over to the splash.</summary>
internal sealed class GameStartupCoordinator(UiManager uiManager, RewardedAdLoadingPresenter rewardedAdLoadingPresenter)
{
    public async Task StartAsync(CancellationToken cancellation)
    {
        await uiManager.Initialize().WaitAsync(cancellation);
        rewardedAdLoadingPresenter.Initialize();
        await StartupSequence.ShowMainAsync(uiManager, ViewNames.SplashScreen);
    }
}
