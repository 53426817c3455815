using Quorvanta.Game.Ads;

namespace Quorvanta.Headless;

/// <summary>An ad network whose ads do nothing until the test says how they go on.</summary>
public sealed class FakeAdNetwork : IAdService
{
    public bool IsLoaded { get; set; } = true;

    /// <summary>Every ad that was asked for, oldest first.</summary>
    public List<Ad> Ads { get; } = [];

    public static FakeAdNetwork ConnectTo(HeadlessGame game)
    {
        var network = new FakeAdNetwork();
        game.Get<AdManager>().Network = network;
        return network;
    }

    public bool IsInterstitialAdLoaded() => IsLoaded;

    public bool IsRewardedAdLoaded() => IsLoaded;

    public void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure) =>
        ShowRewardedAd(onOpened, onClosed, onRewarded: null, onFailure);

    public void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure) =>
        Ads.Add(new Ad(() => onOpened?.Invoke(), () => onClosed?.Invoke(), () => onRewarded?.Invoke(), () => onFailure?.Invoke()));

    public sealed record Ad(Action Open, Action Close, Action Reward, Action Fail);
}
