using System.Text.Json.Nodes;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Ads.Fallback;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Ads;

/// <summary>A player on the home screen, and what the ad events and a caller's callbacks tell about his ads.</summary>
public abstract class AdRig : IDisposable
{
    private HeadlessGame? _game;
    private int _eventsRead;

    protected TestMachine Machine { get; } = new();

    protected HeadlessGame Game => _game!;

    protected AdManager Ads => Game.Get<AdManager>();

    protected ScriptedAdService First { get; } = new("TapsellPlus") { HasAds = false };

    protected ScriptedAdService Second { get; } = new("Adivery") { HasAds = false };

    protected List<string> Heard { get; } = [];

    protected bool IsGameRunning => Game.App is { Time.Scale: 1, Audio.Paused: false } && !Game.Get<IUiManager>().IsCovered;

    public void Dispose()
    {
        _game?.Dispose();
        Machine.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>With the game's own networks, unless <see cref="Script"/> came first.</summary>
    protected void Start(int level = 30, string language = "English", Action? prepare = null)
    {
        Machine.Prepare = _ =>
        {
            PlayScreen.GivePast(level, language);
            prepare?.Invoke();
        };
        _game = HeadlessGame.Start(Machine);
        Game.Advance(0.5);
    }

    protected void Script(params IAdClip?[] clips) => (Machine.AdNetworks, Machine.AdClips) = ([First, Second], clips);

    protected void Configure(Action<JsonNode> change)
    {
        ConfigurationEndpoint server = Machine.Services.Endpoint<ConfigurationEndpoint>();
        JsonNode document = JsonNode.Parse(server.Document)!;
        change(document);
        server.Document = document.ToJsonString();
    }

    /// <summary>Lets game time pass in long steps, where nothing on the screen matters.</summary>
    protected void Skip(double seconds)
    {
        Game.App.Time.Scale = (float)seconds * 6;
        Game.Frame(10);
        Game.App.Time.Scale = 1;
    }

    protected Action Hear(string callback) => () => Heard.Add(callback);

    protected void AskForReward() => Ads.ShowRewardedAd("Test", Hear("opened"), Hear("closed"), Hear("rewarded"), Hear("failure"));

    /// <summary>The events of one placement since the last call, each as its name or its reason, and its network.</summary>
    protected string NewEvents(string placement)
    {
        AnalyticsEvent[] events = [.. EventsOf(placement, from: _eventsRead)];
        _eventsRead = Game.Events.Count;
        return string.Join(", ", events.Select(sent =>
            $"{sent.Properties.GetValueOrDefault("failure_reason") ?? sent.Name[3..]} {sent.Properties["ad_provider"]}"
                .ToLowerInvariant().Replace(" mediation", "")));
    }

    protected IEnumerable<AnalyticsEvent> EventsOf(string placement, int from = 0) => Game.Events.Skip(from).Where(sent =>
        sent.Name.StartsWith("ad_", StringComparison.Ordinal)
        && placement.Equals(sent.Properties["placement"].ToString(), StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Plays a story: a number is seconds, "1.loaded" or "2.failed" answers that network's latest load of this kind, "1.opened" and
    /// its like tell how its latest ad goes on. Any other word is the test's own.
    /// </summary>
    protected void Play(string story, AdTypeEnum kind, Action<string> own)
    {
        foreach (string step in story.Split(' '))
        {
            ScriptedAdService network = step[0] == '1' ? First : Second;
            Action act = step.Split('.') switch
            {
                _ when double.TryParse(step, out double seconds) => () => Game.Advance(seconds),
                [_, "has"] => () => network.HasAds = true,
                [_, "loaded"] => network.Loads.Last(load => load.Type == kind).Succeed,
                [_, "failed"] => network.Loads.Last(load => load.Type == kind).Fail,
                [_, "opened"] => network.Ads[^1].Open,
                [_, "rewarded"] => network.Ads[^1].Reward,
                [_, "closed"] => network.Ads[^1].Close,
                [_, "error"] => network.Ads[^1].Fail,
                _ => () => own(step),
            };
            act();
        }
    }

    protected sealed class Clip(string name, List<string>? played = null) : IAdClip
    {
        public Func<Task> Preparation { get; init; } = () => Task.CompletedTask;

        public SKSize Size => new(9, 16);

        public double Seconds => 1;

        public string Soundtrack => "Menu";

        public Task PrepareAsync(float pixelScale, CancellationToken cancel)
        {
            played?.Add(name);
            return Preparation();
        }

        public void Draw(SKCanvas canvas, double seconds) => throw new InvalidDataException("A torn frame");

        public void Release()
        {
        }
    }
}
