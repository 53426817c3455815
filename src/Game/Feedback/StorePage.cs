namespace Quorvanta.Game.Feedback;

/// <summary>Where a store takes ratings of this game.</summary>
public static class StorePage
{
    /// <summary>In the store's own application if that answers, else in the browser. A build for no store opens nothing.</summary>
    public static async Task OpenAsync(IUiManager uiManager, string buildType)
    {
        string id = Uri.EscapeDataString(App.Current.Settings.Get("Signing.Issuer"));
        string? page = buildType switch
        {
            "CafeBazaar" when !await TryApplication("details", AndroidIntentAction.Edit) => $"/app/{id}",
            "Myket" when !await TryApplication("comment", AndroidIntentAction.View) => $"/app/{id}",
            "GooglePlay" => $"/store/apps/details?id={id}",
            _ => null,
        };
        if (page is not null)
            await uiManager.OpenLink(Setting("Site").TrimEnd('/') + page);

        Task<bool> TryApplication(string target, AndroidIntentAction action) =>
            AndroidIntentLauncher.TryStart($"{Setting("Scheme")}://{target}?id={id}", action, Setting("Package"));

        string Setting(string name) => App.Current.Settings.Get($"Rating.{buildType}.{name}");
    }
}
