using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;

namespace Quorvanta.Game;

/// <summary>What the home screen and the play screens share. A subclass that overrides a step calls the base's too.</summary>
public abstract class BaseController : Component
{
    public enum SceneType { Intro, Home, Main, Map, DailyStrike, DailyChallenge }

    protected IUiManager UiManager { get; private set; } = null!;

    protected AdManager AdManager { get; private set; } = null!;

    protected IFlowDirector FlowDirector { get; private set; } = null!;

    protected IFlowSetter FlowSetter { get; private set; } = null!;

    public void Construct(IUiManager uiManager, AdManager adManager, IFlowDirector flowDirector, IFlowSetter flowSetter) =>
        (UiManager, AdManager, FlowDirector, FlowSetter) = (uiManager, adManager, flowDirector, flowSetter);

    /// <summary>
    /// Offers to restore the progress that the player's account holds, once the home screen is quiet. A level changes what is to be
    /// offered, so an answer that comes there only counts if it is forced: until that is decided, nothing is uploaded.
    /// </summary>
    public void ManagePlayerStat(LevelToRetrieveModel levelToRetrieve)
    {
        int language = LanguageHandler.SupportedLanguages.ToList().IndexOf(LanguageHandler.CurrentLanguage);
        bool isInLevel = UiManager.CurrentMain == ViewNames.Main;
        if ((isInLevel && !levelToRetrieve.ForceSync) || language < 0 || language >= levelToRetrieve.Levels.Count)
            return;
        if (levelToRetrieve.ForceSync || (!Prefs.IsDenyToLoadLevel() && GameState.UnlockedLevel < levelToRetrieve.Levels[language]))
            FlowSetter.SetLoadLevel(levelToRetrieve);
    }

    protected override void OnEnabled()
    {
        PlayFabController.OnPlayerLevelRecieved += ManagePlayerStat;
        AdManager.OnRewardedAdShown += ShownRewardedVideo;
    }

    protected override void OnStart() => App.Current.Store.Save();

    protected override void OnDisabled()
    {
        PlayFabController.OnPlayerLevelRecieved -= ManagePlayerStat;
        AdManager.OnRewardedAdShown -= ShownRewardedVideo;
    }

    protected override void OnApplicationPause(bool paused) => App.Current.Store.Save();

    protected override void OnApplicationFocus(bool focused)
    {
        if (focused)
            RunWhileEnabled(CheckFullBannerAsync);
    }

    protected override void OnApplicationQuit() => Prefs.RemoteMessageToken = "";

    private static void ShownRewardedVideo() => App.Shared<BannerState>().IsBackFromRewardedVideo = true;

    private async Task CheckFullBannerAsync(CancellationToken disabled)
    {
        await Wait.Frames(2, disabled);

        // The press with which the player came back may be the beginning of a word.
        await Wait.Until(() => !App.Current.Input.IsPointerDown, disabled);
        if (CanShowFullBannerAd())
            UiManager.ShowPanel(ViewNames.FullBannerAd, ShowOrder.OVERRIDE_CURRENT).Forget();
        App.Shared<BannerState>().IsBackFromRewardedVideo = false;
    }

    private bool CanShowFullBannerAd()
    {
        // On a desktop the focus comes back at any moment: from an ad's link, from signing in, with a clock running.
        if (!FlowDirector.IsQuiet || UiManager.CurrentMain == ViewNames.DailyChallenge)
            return false;
        if (App.Shared<BannerState>().IsBackFromRewardedVideo || AdManager.IsRemovedAds || AdManager.SeeingFullBanner)
            return false;

        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Local);
        try
        {
            var slot = AdManager.FullBannerAdHandler;
            return slot.IsReady()
                && GameState.MaxUnlockedLevel >= RemoteConfigController.Instance.AdsConfig?.LevelToShowRemoteAd
                && (now - new DateTime(Prefs.LastSeenFullBannerAd)).TotalHours > slot.GapHoursBetweenAds;
        }
        catch (ArgumentOutOfRangeException e)
        {
            // The stored ticks are not a valid date. They are replaced with now, so the banner may come again after the usual gap.
            Prefs.LastSeenFullBannerAd = now.Ticks;
            MyDebug.LogError($"Could not evaluate full banner availability: {e}");
            return false;
        }
    }

    private sealed class BannerState
    {
        public bool IsBackFromRewardedVideo { get; set; }
    }
}
