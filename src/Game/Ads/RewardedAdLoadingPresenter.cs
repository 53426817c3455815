namespace Quorvanta.Game.Ads;

/// <summary>Keeps the view "Loading" up for exactly as long as a rewarded request waits for a network.</summary>
public sealed class RewardedAdLoadingPresenter(IUiManager uiManager, AdManager adManager) : IDisposable
{
    private bool _initialized;
    private bool _disposed;

    public void Initialize()
    {
        if (_initialized || _disposed)
            return;
        _initialized = true;
        adManager.OnRewardedAdRequestLoadingChanged += SetLoadingVisible;
        if (adManager.IsRewardedAdRequestLoading)
            SetLoadingVisible(true);
    }

    public void Dispose()
    {
        _disposed = true;
        adManager.OnRewardedAdRequestLoadingChanged -= SetLoadingVisible;
    }

    private void SetLoadingVisible(bool visible)
    {
        if (visible)
            ShowLoadingAsync().Forget();
        else
            uiManager.HideViewPanel(ViewNames.Loading);
    }

    private async Task ShowLoadingAsync()
    {
        await uiManager.ShowPanel(ViewNames.Loading, ShowOrder.OVERRIDE_CURRENT);

        // The view may have come too late for its own request. It stays if another is waiting by now.
        if (!_disposed && !adManager.IsRewardedAdRequestLoading)
            uiManager.HideViewPanel(ViewNames.Loading);
    }
}
