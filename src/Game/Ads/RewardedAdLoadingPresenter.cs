using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Ads;

/// <summary>Shows a spinner while a rewarded ad is loading. So far a request fails without loading, so there is nothing to show.</summary>
public sealed class RewardedAdLoadingPresenter
{
    [SuppressMessage("Performance", "CA1822", Justification = "Start-up calls the registered instance.")]
    public void Initialize()
    {
    }
}
