namespace Quorvanta.Game.Feedback;

/// <summary>Where a store takes ratings of this game.</summary>
public static class StorePage
{
    /// <summary>In the store's own application if that answers, else in the browser. A build for no store opens nothing.</summary>
    public static void Open(IUiManager uiManager, string buildType)
    {
        string id = Uri.EscapeDataString(App.Current.Settings.Get("Signing.Issuer"));
        string? page = buildType switch
        {
            "CafeBazaar" when !TryApplication("details", AndroidIntentAction.Edit) => $"/app/{id}",
            "Myket" when !TryApplication("comment", AndroidIntentAction.View) => $"/app/{id}",
            "GooglePlay" => $"/store/apps/details?id={id}",
            _ => null,
        };
        if (page is not null)
            uiManager.OpenLink(Setting("Site").TrimEnd('/') + page);

        bool TryApplication(string target, AndroidIntentAction action) =>
            AndroidIntentLauncher.TryStart($"{Setting("Scheme")}://{target}?id={id}", action, Setting("Package"));

        string Setting(string name) => App.Current.Settings.Get($"Rating.{buildType}.{name}");
    }
}
