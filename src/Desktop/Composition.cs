using System.Net.NetworkInformation;
using Quorvanta.Engine.Net;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Startup;
using Quorvanta.Services;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Desktop;

/// <summary>
/// Joins the engine, the game and the local services. The window and the headless player both start the game through this.
/// </summary>
public static class Composition
{
    /// <summary>The settings that ship with the game, before the player's own are laid over them.</summary>
    public static Settings ShippedSettings() =>
        new Settings().WithFile(Path.Combine(AppOptions.ShippedContent, Settings.FileName), Console.Error.WriteLine);

    public static Settings InstalledSettings(string dataFolder) => ShippedSettings()
        .WithFile(Path.Combine(dataFolder, Settings.FileName), Console.Error.WriteLine)
        .WithVariables(Environment.GetEnvironmentVariables());

    /// <summary>
    /// A real installation: its files in the data folder, its outside parties inside the process unless the settings name others.
    /// </summary>
    /// <param name="store">The services' data. The caller closes it once the game has ended.</param>
    /// <param name="firstFrameShown">The services wait for it: even work on another thread would hold it up.</param>
    public static AppOptions Installed(IPlatform platform, string dataFolder, ServiceStore store, Task firstFrameShown)
    {
        Settings settings = InstalledSettings(dataFolder);
        foreach (string slip in settings.FindSlips(ShippedSettings()))
            Console.Error.WriteLine(slip);

        var services = new LocalServices(new ServiceContext(store, TimeProvider.System, settings.Get, AppOptions.ShippedContent));

        // The login is answered on the main thread, during the splash. What fails here fails again there, and is reported then.
        _ = firstFrameShown.ContinueWith(_ => services.Endpoint<AccountEndpoint>().Book.WarmUp(), TaskScheduler.Default)
            .ContinueWith(warmed => warmed.Exception, TaskScheduler.Default);
        return new AppOptions
        {
            Platform = platform,
            DataFolder = dataFolder,
            Clock = new SystemClock(),
            Settings = settings,
            StoreMedium = new SqliteMedium(dataFolder, Console.Error.WriteLine),
            HttpHandler = new InProcessHandler(services, () => new SocketsHttpHandler()),
            ReachFromBrowser = address => ServeSignInPage(services, address),

            // The local services are always within reach, or a machine without a network would never ask them.
            IsNetworkReachable = () =>
                InProcessHandler.IsLocal(WebsiteFinder.HostOf(settings.Get("Hosts.International")))
                || NetworkInterface.GetIsNetworkAvailable(),
        };
    }

    /// <summary>No browser reaches a host under ".example", so the test sign-in gets a loopback port, and nothing else does.</summary>
    public static BrowserPage ServeSignInPage(LocalServices services, Uri address)
    {
        if (!InProcessHandler.IsLocal(address.Host))
            return new BrowserPage(address);

        var server = new LoopbackServer(request => request.Address.AbsolutePath == TestSignInEndpoint.PagePath
            ? services.Answer(request)
            : ServiceResponse.Empty(System.Net.HttpStatusCode.NotFound));
        return new BrowserPage(new Uri(server.Address, address.PathAndQuery), server);
    }

    /// <summary>Puts the game on the stage of a new engine.</summary>
    public static void StartGame(App app) => app.Stage.Window.AddChild("Game Loader").Add<GameLoader>();
}
