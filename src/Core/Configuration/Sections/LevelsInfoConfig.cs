namespace Quorvanta.Core.Configuration;

public sealed record LevelsInfoConfig
{
    /// <summary>The base address of the level packs, with "{0}" for the language. When empty, it is derived from the host.</summary>
    public string Url { get; set; } = "";

    public int MinLevelToUnlockDailyChallenge { get; set; }
    public int MinLevelToUnlockLevelSuggest { get; set; }

    /// <summary>The base address of the level packs, with "{0}" for the language; empty when no host is set.</summary>
    public static string GetLevelsUrl()
    {
        if (RemoteConfigController.Instance.LevelsInfoConfig.Url is { Length: > 0 } configured)
            return configured;

        string host = WebsiteFinder.FindBareServerUrl();
        MyDebug.Verbose(WebsiteFinder.GetDebugInfo());
        string channel = Prefs.IsDeveloper ? "Develop/" : "";
        return host.Length == 0 ? "" : $"{WebsiteFinder.AddHttpsToUrl("data." + host)}/FieldOfReeds/{channel}{{0}}/LevelsJson/";
    }
}
