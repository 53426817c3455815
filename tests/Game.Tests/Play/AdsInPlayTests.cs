/*
 * Checks advertising during play: a letter offered for a video, a coin video behind a button, and
 * the interstitial at the end of a level. Most tests use a scripted ad service, where each started
 * ad joins a list and the test decides when it opens, rewards, fails or closes. Ads are addressed
 * by their place in that list, so an extra or lost ad would shift the later steps. The letter
 * offer depends on game time, and many waits are chosen to fall just before or after one of its
 * limits.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class AdsInPlayTests
{
    /// <summary>
    /// Control path of the letter offer; a test taps it or asks whether it is shown.
    /// </summary>
    private const string Offer = "RewardAdHint/Watch";
    private const string CoinVideo = "Button-SpecialReward";

    [Fact]
    public void A_letter_for_a_video_waits_while_the_ad_plays_and_pays_once()
    {
        using HeadlessGame game = OpenShortOfCoins(out ScriptedAdService network);
        // The first offer falls due between 95 and 101 seconds, and the other tests allow 101 for
        // the same wait.
        game.Advance(95);
        Assert.False(game.Shows(Offer));
        game.WaitFor(Offer, mostSeconds: 6);
        game.Advance(12);
        game.Tap(Offer);
        // The second tap must not start a second ad, which Assert.Single confirms below.
        game.Tap(Offer);
        game.Advance(30);
        Assert.Single(network.Ads).Close();
        // The offer lasts about 15 seconds without the time the ad played: 12 + 2.5 = 14.5 leaves
        // it standing and 0.6 more ends it. Had the 30 seconds of the ad counted, it would be gone
        // already.
        game.Advance(2.5);
        Assert.True(game.Shows(Offer));
        game.Advance(0.6);
        Assert.Equal((false, 0), (game.Shows(Offer), Prefs.NumberOfRvHintsUsedToday));

        game.WaitFor(Offer, mostSeconds: 100);
        game.Advance(0.5);
        game.Tap(Offer);
        network.Ads[1].Reward();
        // A reward reported twice pays one letter: the grid holds a single letter and one use is
        // counted.
        network.Ads[1].Reward();
        network.Ads[1].Close();
        // Longer than the usual wait for an offer, so its absence shows that no second letter is
        // offered in this level after a paid one.
        game.Advance(110);
        Assert.Equal((1, -50, false), (game.Grid.Count(char.IsLetter), ScoreHandler.ScoreOfCurrentLevel, game.Shows(Offer)));
        // The level is stored counting from zero, so level 30 is kept as 29.
        Assert.Equal((1, 29, "2026/7/15"), (Prefs.NumberOfRvHintsUsedToday, Prefs.LastLevelUseRvHint, Prefs.LastTimeUseRvHint));
    }

    [Fact]
    public void Without_a_time_between_them_letters_are_offered_one_after_the_other()
    {
        using HeadlessGame game = OpenShortOfCoins(out _);
        RemoteConfigController.Instance.RewardedHintConfig.TimeBetweenHints = 0;
        // Forty seconds outlast the life of one offer, so later ones must take its place without
        // two ever standing together.
        for (int second = 0; second < 40; second++)
        {
            game.Advance(1);
            Assert.InRange(game.FindAll(Offer).Count(), 0, 1);
        }

        Assert.Single(game.FindAll(Offer));
    }

    [Fact]
    public void A_letter_is_not_offered_behind_a_panel_where_it_would_run_out_unseen()
    {
        using HeadlessGame game = OpenShortOfCoins(out _);
        game.Tap("Button-ExtraWord");
        game.Advance(120);
        // The wait ran out behind the panel, but the offer was held back rather than spent, so it
        // appears within a second of closing.
        game.Press(Key.Escape);
        game.WaitFor(Offer, mostSeconds: 1);
    }

    [Fact]
    public void The_wait_for_a_letter_goes_on_from_level_to_level_until_one_can_be_offered()
    {
        using HeadlessGame game = OpenShortOfCoins(out ScriptedAdService network, level: 31);
        (Prefs.Coins, network.HasAds) = (50, false);
        // Two stays of 60 seconds exceed the wait of about 100 together, but neither does alone,
        // so the time must be carried over leaving and entering.
        game.Advance(60);
        game.Press(Key.Escape);
        game.EnterLevel();
        game.Advance(60);
        Array.ForEach(game.Level.AnswerWords, game.Swipe);
        // Ads become available only after the last answer is swiped, which leaves the offer to the
        // next level.
        network.HasAds = true;
        game.WaitFor("Win");
        game.Await(game.Get<IUiManager>().ShowMain("Home"));
        game.EnterLevel();
        // No time is allowed here: the wait is long over, so the offer has to stand as soon as the
        // level is entered.
        Assert.True(game.Shows(Offer));
    }

    [Fact]
    public void A_letter_taken_at_a_high_level_keeps_the_offer_from_no_lower_one()
    {
        using HeadlessGame game = OpenShortOfCoins(out _);
        (Prefs.LastLevelUseRvHint, Prefs.NumberOfRvHintsUsedToday) = (59, 1);
        // The stored last use, 59, lies above the current level 30, and one use is counted for
        // today. Neither may hold the offer back.
        game.WaitFor(Offer, mostSeconds: 101);
    }

    /// <summary>
    /// The endings differ in what happens to the lesson first: the back key, a tap with or without
    /// an ad to play, or nothing until another panel is laid over it.
    /// </summary>
    [Theory]
    [InlineData("closed")]
    [InlineData("covered")]
    [InlineData("tapped")]
    [InlineData("tapped without an ad")]
    public void The_offer_stands_above_its_own_lesson_only_and_closes_no_other_panel(string ending)
    {
        using HeadlessGame game = OpenShortOfCoins(out ScriptedAdService network);
        Prefs.SeenRewardAdHintTutorial = false;
        game.WaitFor("HomeTutorial", mostSeconds: 101);
        game.Advance(1);
        Assert.True(game.CanTap(Offer));

        // Ads are switched off only now, since the offer had to appear before it could be tapped
        // without one.
        network.HasAds = ending != "tapped without an ad";
        if (ending == "closed")
            game.Press(Key.Escape);
        else if (ending != "covered")
            game.Tap(Offer);
        game.Advance(5);
        Assert.Equal(ending == "covered", game.Shows("HomeTutorial"));

        game.Await(game.Get<IUiManager>().ShowPanel("ExtraWord", ShowOrder.OVERRIDE_CURRENT));
        Assert.False(game.CanTap(Offer));
        // Together with the waits before, this outlasts the offer. Its end has to take its own
        // lesson away and leave the panel on top open.
        game.Advance(15);
        Assert.Equal((true, false), (game.Shows("ExtraWord"), game.Shows("HomeTutorial")));
    }

    [Fact]
    public void The_offer_s_lesson_breaks_off_no_word()
    {
        using HeadlessGame game = OpenShortOfCoins(out _);
        Prefs.SeenRewardAdHintTutorial = false;
        game.WaitFor(Offer, mostSeconds: 101);
        // The finger goes down on the first letter of the main word as soon as the offer shows,
        // before its lesson has opened.
        game.PressAt(game.WayOf(game.Level.MainWord)[0]);
        game.Advance(1);
        Assert.Equal((true, false), (game.Shows("Bubble"), game.Shows("HomeTutorial")));
        game.Release();
        // The lesson was merely held back, so it follows almost at once when the letter is
        // released.
        game.WaitFor("HomeTutorial", mostSeconds: 0.1);
    }

    /// <summary>
    /// Nine videos are counted already, so one rewarded video reaches the daily cap of ten.
    /// Unavailable, unfinished and failed ones must leave that last one unspent.
    /// </summary>
    [Fact]
    public void A_coin_video_pays_once_hears_no_older_ad_and_locks_at_the_daily_cap()
    {
        using HeadlessGame game = PlayScreen.Open(30, scriptsAds: true);
        ScriptedAdService network = game.ScriptedAds;
        (Prefs.InGameRewardVideoShown, network.HasAds) = (9, false);
        game.Tap(CoinVideo);
        AwaitToast(game, "ALERT/VIDEO/UNAVAILABLE");

        network.HasAds = true;
        game.Advance(20);
        Assert.Equal("1", game.TextIn(CoinVideo + "/Badge"));
        game.Tap(CoinVideo);
        game.Tap(CoinVideo);
        Assert.Single(network.Ads).Close();
        AwaitToast(game, "ALERT/VIDEO/NOT_COMPLETE");
        game.Tap(CoinVideo);
        network.Ads[1].Fail();
        AwaitToast(game, "ALERT/GENERAL/PROBLEM");

        game.Tap(CoinVideo);
        // A late close from the first ad arrives while the third is running. Taking it for the
        // current ad would report an unfinished video.
        network.Ads[0].Close();
        network.Ads[2].Reward();
        network.Ads[2].Reward();
        network.Ads[2].Close();
        game.Advance(0.5);
        // The payout brings no error toast, and the badge with the number left is gone as none
        // remains.
        Assert.False(game.Shows("ErrorToast") || game.Shows(CoinVideo + "/Badge"));
        game.Advance(3);
        Assert.Equal((315, 10), (CurrencyController.GetDisplayBalance(), Prefs.InGameRewardVideoShown));
        game.Tap(CoinVideo);
        AwaitToast(game, "ALERT/VIDEO/LIMITATION", RemoteConfigController.Instance.AdsConfig.DailyInGameRvCap);
    }

    [Theory]
    [InlineData("IR", true)]
    [InlineData("DE", false)]
    public void Before_the_first_probes_and_the_privacy_question_are_answered_a_coin_video_claims_no_reason(string region, bool mayShowAds)
    {
        using var machine = new TestMachine { Prepare = _ => PlayScreen.GivePast(30) };
        machine.Settings.With("Privacy.Region", region);
        // The probes get no answer, so at first the game cannot know whether it is offline.
        machine.Network.StaySilent(".probe.");
        using var game = HeadlessGame.Start(machine);
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        game.Advance(1);
        FaceButton button = game.Find(CoinVideo).Get<FaceButton>();
        Assert.Equal(Icons.Lock, button.Icon);
        game.Tap(CoinVideo);
        AwaitToast(game, "ALERT/VIDEO/UNAVAILABLE");

        // After the silence the two regions part: where ads may be shown the icon turns to
        // offline, elsewhere it stays locked.
        game.Advance(30);
        Assert.Equal(mayShowAds ? Icons.Offline : Icons.Lock, button.Icon);
    }

    [Fact]
    public void The_ending_leaves_as_its_interstitial_opens_with_its_prize_and_only_once()
    {
        using HeadlessGame game = PlayScreen.Open(16, scriptsAds: true);
        ScriptedAdService network = game.ScriptedAds;
        game.Advance(90);
        game.FinishLevel();
        game.Tap("Win/Next");
        // The tap alone does not leave the ending; it stays until the ad reports that it has
        // opened.
        Assert.True(game.Shows("Win"));
        Assert.Single(network.Ads).Open();
        game.WaitFor("Home");

        game.EnterLevel();
        // The close arrives when the player is already in the next level. It must neither lead
        // away from there nor pay the prize again.
        network.Ads[0].Close();
        game.Advance(1);
        Assert.Equal((true, 295), (game.Shows("Main"), CurrencyController.GetDisplayBalance()));
    }

    /// <summary>
    /// Sets 99 coins, few enough for the letter offer to appear, and marks its lesson as seen so
    /// that it does not interfere. Tests about the lesson set that mark back.
    /// </summary>
    private static HeadlessGame OpenShortOfCoins(out ScriptedAdService network, int level = 30)
    {
        HeadlessGame game = PlayScreen.Open(level, prepare: () => (Prefs.Coins, Prefs.SeenRewardAdHintTutorial) = (99, true), scriptsAds: true);
        network = game.ScriptedAds;
        return game;
    }

    private static void AwaitToast(HeadlessGame game, LocalizeKey key, params object[] arguments)
    {
        game.WaitFor(LocalizationUtils.GetLocalizedStringWithParameters(key, arguments), mostSeconds: 1);
        // Waits until no panel is showing, so that a toast still on screen cannot be taken for the
        // next one.
        game.AdvanceUntil(() => !game.Get<IUiManager>().IsPanelShowing);
    }
}
