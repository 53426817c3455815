using Quorvanta.Engine.Net;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Engine;

/// <summary>What a host decides for the game it runs.</summary>
public sealed record AppOptions
{
    public static string ShippedContent => Path.Combine(AppContext.BaseDirectory, "content");

    public required IPlatform Platform { get; init; }
    public required string DataFolder { get; init; }
    public required Settings Settings { get; init; }
    public required IStoreMedium StoreMedium { get; init; }
    public required HttpMessageHandler HttpHandler { get; init; }
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Everything left to chance, except secrets and names that must be unique. Seeded, a run can be played again.</summary>
#pragma warning disable RS0030 // Here it enters the game.
    public Random Chance { get; init; } = Random.Shared;
#pragma warning restore RS0030

    public Func<bool> IsNetworkReachable { get; init; } = () => true;

    /// <summary>The browser does not use <see cref="HttpHandler"/>: a page that only the handler knows needs another address.</summary>
    public Func<Uri, BrowserPage> ReachFromBrowser { get; init; } = address => new BrowserPage(address);

    /// <summary>Without one the game runs silently.</summary>
    public IAudioDevice? AudioDevice { get; init; }

    public DeviceFacts Device { get; init; } = new();
    public string ContentFolder { get; init; } = ShippedContent;
    public string Version { get; init; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    public IReadOnlyList<string> Arguments { get; init; } = [];

    /// <summary>Where console lines go besides the console's own memory.</summary>
    public TextWriter? ConsoleEcho { get; init; }

    public bool IsDevelopmentBuild { get; init; }
#if DEBUG
        = true;
#endif
}
