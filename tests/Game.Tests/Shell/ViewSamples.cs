/*
 * Lists the views worth a picture, each with the data that makes it look filled. A sample names a
 * view and may carry an action that prepares the view's object or global state before showing, a
 * second one for when it is showing, a variant name and a waiting time. The same view may appear
 * several times with different variants. The helpers at the end find the longest text of a table
 * and reset a tutorial phase before it is shown.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Challenge.Timed;
using Quorvanta.Game.Chapters;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Home;
using Quorvanta.Game.LiveOps;
using Quorvanta.Game.LiveOps.Wheel;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Game.Rewards;
using Quorvanta.Game.Sharing;
using Quorvanta.Game.Shop;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizationUtils;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Shell;

/// <param name="Fill">Gets the view's object before it is shown, in the language of the walk.</param>
/// <param name="Variant">Tells the pictures of one view apart.</param>
/// <param name="Seconds">How long the view takes to look as it should.</param>
internal sealed record ViewSample(string ViewName, Action<SceneObject>? Fill = null, string Variant = "", double Seconds = 0.7)
{
    /// <summary>For a view that is filled in as soon as it is showing.</summary>
    public Action<SceneObject>? FillShowing { get; init; }
}

/// <summary>What the walk puts into the views that are empty on their own. List a view once for each look worth seeing.</summary>
internal static class ViewSamples
{
    /// <summary>
    /// Built once, on first use of the class, including the entries made from arrays and enum
    /// values. The texts are looked up inside the actions, so they follow the language at the time
    /// an action runs. Moving a lookup out of its action would freeze it in whichever language was
    /// current first.
    /// </summary>
    public static IReadOnlyList<ViewSample> All { get; } =
    [
        new("Message", view => view.Get<MessagePanel>().Initialize(
            new MessageModel(
                GetLocalizedString(Message.AppUpdateSuccessfulTitle),
                GetLocalizedStringWithParameters(Message.AppUpdateSuccessfulDescription, 250),
                GetLocalizedString(Common.ClaimReward)),
            exitButtonExist: true)),

        new("Message", Variant: "twin", Fill: view => view.Get<MessagePanel>().Initialize(new MessageModel(
            GetLocalizedString(Message.AppUpdateRequiredTitle),
            GetLocalizedString(Message.AppUpdateRequiredDescription),
            GetLocalizedString(Common.Update),
            GetLocalizedString(Common.Later)))),

        .. ((Phase[])[Phase.Shuffle, Phase.ExtraWord, Phase.Hint, Phase.Shop, Phase.SpecialReward])
            .Select(phase => new ViewSample("TutorialPanel", view => ShowUnseen(view.Get<GameplayTutorial>(), phase), phase.ToString())),

        new("SplashScreen", Seconds: 0.25),

        new("Win", _ => GameState.CurrentLevel = 7, Seconds: 2),

        new("Panel-Levels", Seconds: 1) { FillShowing = view => view.Get<ChapterLevelsPanel>().ShowSeason(0, 0, 0, 9) },

        new("Prize", Seconds: 2, Fill: view => view.Get<ClaimRewardPanel>().Initialize(
            ClaimRewardType.SeasonReward, Menu.CompleteSeasonTitle, Menu.CompleteSeasonSubtitle, claimReward: null, rank: 1)),

        new("GiftPopup", view => view.Get<GiftPopup>().SetupGift(100, "sample", "MENU/GIFT/GARDEN/TITLE", "MENU_ASSETS/GIFT/GARDEN/COVER")),

        new("DoubleReward", view => view.Get<DoubleRewardPanel>().Initialize(125)),

        new("BundlePopup", view =>
        {
            // Completes the bundle before the popup gets it. The expiry is counted from the moment
            // of filling, so thirty hours remain however late the walk arrives here.
            ShopBundleItemModel bundle = ShopRig.SeasonBundle;
            (bundle.RemoveAds, bundle.ExpireAt) = (true, TimeController.GetCurrentTime(DateTimeKind.Local).AddHours(30));
            view.Get<LiveOpsBundlePopup>().Initialize(new BundleLiveOpsModel(bundle));
        }),

        new("Shop"),

        new("Shop", Variant: "bundles", Fill: _ => ShopRig.OfferEverything()),

        new("TestPurchase", Seconds: 1.2, Fill: view =>
            view.Get<TestPurchasePanel>().Initialize(ShopRig.GardenBundle, onBuy: () => { })),

        new("GameplayBundleOffer", view => view.Get<GameplayBundleOffer>().Initialize(ShopRig.StarterPack())),

        .. ((string[])["RvHint", "Profile", "MonthlyChallenge"])
            .Select(phase => new ViewSample("HomeTutorial", view => view.Get<MainTutorial>().ChangePhase(phase), phase)),

        new("Profile", _ =>
        {
            // Writes preferences instead of filling the view, which works because the action runs
            // before the view is shown. They stay set for the samples that follow. The name is
            // chosen by writing direction, so a right-to-left language gets one in its own script.
            Prefs.UserDisplayName = LanguageHandler.IsCurrentLanguageRtl ? "شیرین گل‌باغی" : "Rose Gardener";
            Prefs.PlayFabInviteCode = "0A1B2C";
            Prefs.SetUserAvatar("Pomegranate");
        }),

        .. Enum.GetValues<ProgressRecoveryMode>().Select(mode => new ViewSample("LoadLevel", Variant: mode.ToString(), Fill: view =>
            view.Get<LoadLevelPanel>().SetServerStat(new() { Levels = [141, 12, 1249, 0], Coins = 12450, RecoveryMode = mode }))),

        new("FriendProfilePanel", view => view.Get<FriendProfileDialog>().SetUp(
            ImageKeeper.Instance.GetAvatarImageByName("Hoopoe"), "هدهد Hoopoe", "", "4F2A9C0D17B3E865")),

        new("ShareSheet", view => view.Get<ShareSheet>().Fill(
            GetLocalizedStringWithParameters(Share.ShareMessage, "A1B2C3", "https://quorvanta.example/"),
            App.Current.Assets.PathOf($"pictures/Share-{(LanguageHandler.CurrentLanguage == "Persian" ? "Fa" : "En")}.webp"))),

        new("DailyChallenge", _ => Prefs.SeenDailyChallengeGameplayTutorial = true),
        new("DailyChallengeFinish", view => view.Get<DailyChallengeEnding>().ConfigureResult(isChallengeCompleted: true), Seconds: 2.5),
        new("ExtraTimeVideo", view => view.Get<DailyChallengeTimeOut>().Configure(new(30, 1000, true, () => { }, () => { }, () => { }))),
        new("Leaderboard", Seconds: 1, Fill: _ =>
        {
            // Marked as seen first, so that the tutorial does not cover the list of rivals.
            Prefs.SeenWeeklyLeaderboardTutorial = true;
            Rival.Crowd(9);
        }),

        new("Message", Variant: "longest", Fill: view => view.Get<MessagePanel>().Initialize(new MessageModel(
            GetLocalizedString(Message.AppUpdateSuccessfulTitle), LongestOf("MESSAGE"), GetLocalizedString(Common.Ok)))),
        new("ErrorToast", view => view.Get<ErrorToast>().ShowErrorMessage(LongestOf("ALERT"))),
    ];

    /// <summary>
    /// Formats each text of the table in the current language, with 1250 for its parameters, and
    /// returns the one with the most characters. The length is measured after formatting, so the
    /// inserted numbers count too. The table must have at least one text; for an unknown name the
    /// result would be null in spite of the return type.
    /// </summary>
    private static string LongestOf(string table) => new TextTables().Keys.Where(key => key.Table == table)
        .Select(key => GetLocalizedStringWithParameters(key, 1250, 1250, 1250)).MaxBy(text => text.Length)!;

    private static void ShowUnseen(GameplayTutorial tutorial, Phase phase)
    {
        // Clears the mark before the phase changes, for example SeenTutorial_Hint for the hint. In
        // the other order, a mark left by an earlier showing would still be there when the
        // tutorial looks for it.
        App.Current.Store.Encrypted.DeleteKey($"SeenTutorial_{phase}");
        tutorial.ChangePhase(phase);
    }
}
