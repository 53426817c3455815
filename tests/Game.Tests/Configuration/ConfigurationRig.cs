using System.Text.Json.Nodes;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.Configuration;

/// <summary>The configuration alone, on an empty stage, with the local server behind it.</summary>
public abstract class ConfigurationRig : IDisposable
{
    protected const string FetchPath = "/remoteconfig/fetch";

    protected HeadlessGame Game { get; } = HeadlessGame.StartEmpty();

    protected TestMachine Machine => Game.Machine;

    protected static RemoteConfigController Config => RemoteConfigController.Instance;

    protected static int BuiltInHintPrice => (int)JsonNode.Parse(DefaultData.GetDefaultData())!["InGameCurrencies"]!["HintPrice"]!;

    protected IEnumerable<Uri> Fetches => Machine.Network.Requests.Where(request => request.AbsolutePath == FetchPath);

    public void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>A complete document of the given version, known by its hint price.</summary>
    protected static JsonObject Document(int version, int hintPrice)
    {
        JsonObject document = JsonNode.Parse(DefaultData.GetDefaultData())!.AsObject();
        document["version"] = version;
        document["InGameCurrencies"]!["HintPrice"] = hintPrice;
        return document;
    }

    protected IReadOnlyDictionary<string, object>[] Events(string name) =>
        [.. Game.Events.Where(tracked => tracked.Name == name).Select(tracked => tracked.Properties)];

    protected void Serve(object document) => Machine.Services.Endpoint<ConfigurationEndpoint>().Document = document.ToString()!;

    protected bool Fetch()
    {
        Prefs.Language = "Persian";
        Config.SyncWithRemote(CancellationToken.None);
        Game.AdvanceUntil(() => RemoteConfigController.ServerAnswer is not null);
        return RemoteConfigController.ServerAnswer == true;
    }
}
