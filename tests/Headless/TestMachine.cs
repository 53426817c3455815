using Quorvanta.Desktop;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Ads.Fallback;
using Quorvanta.Game.Flow;
using Quorvanta.Services;
using SkiaSharp;

namespace Quorvanta.Headless;

/// <summary>
/// All that outlives one run of the game: the clock, the stored data, the outside world. Start a second game on it to restart.
/// </summary>
public sealed class TestMachine : IDisposable
{
    public TestMachine()
    {
        Services = new LocalServices(new ServiceContext(ServiceStore.InMemory(), Clock, Settings.Get, AppOptions.ShippedContent));
        Network = new ScriptedNetwork(new InProcessHandler(Services), Clock);
    }

    /// <summary>Starts on a summer Wednesday at noon. Only <see cref="MachineClock.Ahead"/> sets it back.</summary>
    public MachineClock Clock { get; } = new(new DateTimeOffset(2026, 7, 15, 12, 0, 0, TimeSpan.Zero));

    /// <summary>Each run of the game draws its own chance from this one.</summary>
    public Random Chance { get; set; } = new(0);

    public string DataFolder { get; init; } = Path.Combine(Path.GetTempPath(), $"quorvanta-{Guid.NewGuid():N}");
    public IStoreMedium Medium { get; set; } = new MemoryMedium();
    public Settings Settings { get; } = Composition.ShippedSettings();
    public LocalServices Services { get; }
    public ScriptedNetwork Network { get; }
    public FakePlatform Platform { get; } = new();
    public FakePush Push { get; } = new();
    public bool IsNetworkReachable { get; set; } = true;
    public SKSizeI WindowSize { get; set; } = new(540, 960);

    /// <summary>Gift, wheel, rating and offers open by themselves, as for a player. Off, they leave the home screen to the test.</summary>
    public bool ShowsOptionalPrompts { get; set; }

    /// <summary>Off, a player from level 33 on has been shown the challenge's button before.</summary>
    public bool PointsAtChallenge { get; set; }

    /// <summary>The same for the profile button, from level 9 on.</summary>
    public bool PointsAtProfile { get; set; }

    /// <summary>For the rest: <c>options => options with { Version = "4.8.0" }</c>.</summary>
    public Func<AppOptions, AppOptions> Adjust { get; set; } = options => options;

    /// <summary>Runs once, in the next game, before anything has started: the place to give the player a past.</summary>
    public Action<App>? Prepare { get; set; }

    /// <summary>In place of the game's own networks. Their names are those of the configuration: "TapsellPlus", "Adivery".</summary>
    public ScriptedAdService[]? AdNetworks { get; set; }

    /// <summary>In place of the game's own fallback clips.</summary>
    public IAdClip?[]? AdClips { get; set; }

    /// <summary>Hides nothing that opens by itself: the game as a player on a real desktop meets it.</summary>
    public TestMachine WithEveryPrompt()
    {
        ShowsOptionalPrompts = PointsAtChallenge = PointsAtProfile = Platform.Notifications.CanShow = true;
        return this;
    }

    /// <summary>From the next start on, the only ads are those of one network that the test controls.</summary>
    public TestMachine ScriptAds()
    {
        (AdNetworks, AdClips) = ([new ScriptedAdService()], []);
        return this;
    }

    /// <summary>From the next start on, no ad is ever ready.</summary>
    public TestMachine WithoutAds()
    {
        (AdNetworks, AdClips) = ([], []);
        return this;
    }

    public void Dispose()
    {
        Network.Dispose();
        Medium.CloseAsync().Wait(); // it may still be writing into the folder
        if (Directory.Exists(DataFolder))
            Directory.Delete(DataFolder, recursive: true);
    }

    internal App Boot()
    {
        Directory.CreateDirectory(DataFolder);
        Platform.PicturesFolder = Path.Combine(DataFolder, "Pictures");
        var app = new App(Adjust(new AppOptions
        {
            Platform = Platform,
            DataFolder = DataFolder,
            Clock = Clock,
            Chance = new Random(Chance.Next()),
            Settings = Settings,
            StoreMedium = Medium,
            HttpHandler = Network,
            ReachFromBrowser = address => Composition.ServeSignInPage(Services, address),
            IsNetworkReachable = () => IsNetworkReachable,
        }));
        app.Stage.Resize(WindowSize.Width, WindowSize.Height);
        if (!ShowsOptionalPrompts)
        {
            app.Assets.Register(FlowAssets.FlowsAddress,
                () => Array.FindAll(FlowAssets.ReadFlows(app.Assets), flow => flow.Requirement == RequirementType.Required));
        }

        Task.WaitAny(app.Store.Opened);
        App.Shared<TrackingSdks>().Push = Push;
        AdSources ads = App.Shared<AdSources>();
        (ads.Networks, ads.Clips) = (AdNetworks, AdClips);
        Prepare?.Invoke(app);
        Prepare = null;
        return app;
    }
}
