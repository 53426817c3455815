using Quorvanta.Game.Notifications;

namespace Quorvanta.Game.Startup;

/// <summary>
/// The road from the splash to the first real view, past the update prompt. Whatever fails on it ends in the
/// offer to try again.
/// </summary>
internal sealed class StartupSequence(IUiManager ui, VersionDataSyncer versionDataSyncer)
{
    private const int FailureExitCode = 1;

    /// <summary>Kept for the retry message, which must not need the store: that may be what failed.</summary>
    private string _language = DefaultData.GetDefaultLanguage();

    /// <summary>For failures that leave no way to tell the player anything.</summary>
    public static void GiveUp(Exception failure)
    {
        try
        {
            MyDebug.LogException(failure, "The game cannot start.");
        }
        finally
        {
            // The game quits even if logging throws: the log reads its level from the store, which may be what failed.
            App.Current.Quit(FailureExitCode);
        }
    }

    public static async Task ShowMainAsync(IUiManager ui, string viewName)
    {
        if (await ui.ShowMain(viewName) is null)
            throw CannotShow(viewName);
    }

    /// <summary>Ends when the first view is up, or when the player has asked to try again and the splash has been shown anew.</summary>
    public async Task RunAsync(SplashProgress progress, CancellationToken splashLeft)
    {
        try
        {
            if (await TryStartAsync(progress, splashLeft))
                return;
        }
        catch (Exception e) when (e is not OperationCanceledException || !splashLeft.IsCancellationRequested)
        {
            MyDebug.LogException(e);
        }

        try
        {
            await OfferRetryAsync();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            GiveUp(e);
        }
    }

    private async Task<bool> TryStartAsync(SplashProgress progress, CancellationToken splashLeft)
    {
        _language = StartupAttempt.PrimaryLanguage;
        Prefs.CompletedLevel = false;
        using var attempt = new StartupAttempt(ui, versionDataSyncer, progress);
        if (!await attempt.PrepareAsync(splashLeft)
            || RemoteConfigController.Instance.UpdateConfig is not { } update
            || !update.TryGetUpdateRequirement(App.Current.Version, out bool isForced, out bool isAdvised))
            return false;

        NotificationController.Instance.HandleNotifications();

        // A forced update may have been taken back since, and its player never comes to the home screen, which asks otherwise.
        if (isForced)
            RemoteConfigController.Instance.RequestHomeRemoteConfigRetry();
        if (isForced || isAdvised)
            await OfferUpdateAsync(update, isForced).WaitAsync(splashLeft);
        if (!FirstView.TryChooseLevel())
            return false;

        Prefs.Load_Level_Season_Map();
        versionDataSyncer.FinishPendingMigration();

        // Showing the first view hides the splash and so cancels splashLeft, which must not be used from here on.
        await ShowMainAsync(ui, FirstView.Name);
        NotificationController.Instance.CountLetterAsShown();
        MyDebug.Info("[Startup] The first screen is shown.");
        Sound.Instance.PreloadSoon();
        App.Shared<StartupReport>().SendAsync().Forget();
        ui.UnloadView(ViewNames.SplashScreen);
        return true;
    }

    /// <summary>A forced update never lets the player go on.</summary>
    private async Task OfferUpdateAsync(UpdateConfig update, bool isForced)
    {
        var answered = new TaskCompletionSource();
        await ShowMessageAsync(AppUpdate.Message(isForced), OpenStore, GoOn, hideOnAction: !isForced);
        await answered.Task;

        void OpenStore()
        {
            AppUpdate.OpenStore(ui, update);
            GoOn();
        }

        void GoOn()
        {
            if (!isForced)
                answered.TrySetResult();
        }
    }

    private async Task OfferRetryAsync()
    {
        SceneObject message = await ShowMessageAsync(LocalizationUtils.GetRetryMessage(_language), null, null, hideOnAction: true);
        await Wait.Until(() => !message.ActiveInHierarchy);
        await ShowMainAsync(ui, ViewNames.SplashScreen);
    }

    private async Task<SceneObject> ShowMessageAsync(MessageModel message, Action? onFirst, Action? onSecond, bool hideOnAction)
    {
        UiView view = await ui.ShowPanel(ViewNames.Message, ShowOrder.OVERRIDE_CURRENT) ?? throw CannotShow(ViewNames.Message);
        view.Object.Get<MessagePanel>().Initialize(message, onFirst, onSecond, hideOnAction: hideOnAction);
        return view.Object;
    }

    private static InvalidOperationException CannotShow(string viewName) => new($"The view \"{viewName}\" cannot be shown.");
}
