using Quorvanta.Game.Configuration;
using Quorvanta.Game.Connectivity;
using Quorvanta.Game.Localization;
using Quorvanta.Game.PlayerData;
using Quorvanta.Game.Shell;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Startup;

public sealed class LaunchTests : IDisposable
{
    private readonly TestMachine _machine = new();

    public void Dispose() => _machine.Dispose();

    [Fact]
    public void A_first_launch_reaches_home_in_Persian_with_the_servers_configuration()
    {
        using var game = HeadlessGame.Start(_machine);

        Assert.Equal("Home", game.Get<IUiManager>().CurrentMain);
        Assert.InRange(game.App.Time.RealNow, 1, 1.2);
        Assert.Equal("Persian", LanguageHandler.CurrentLanguage);
        Assert.Equal(1, Prefs.CustomRemoteConfigVersion);
        Assert.NotEmpty(RemoteConfigController.Instance.StaticBundles.Gifts!);
        Assert.Equal(NetworkStatus.FullAccess, game.Get<IInternetConnectivityService>().NetworkStatus);
        Assert.Single(_machine.Network.Requests, request => request.AbsolutePath == "/remoteconfig/fetch");
        Assert.Empty(game.Errors);
    }
}
