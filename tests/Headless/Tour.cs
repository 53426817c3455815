/*
 * Walks a headless game through its screens with taps, swipes, drags and the Escape key.
 * Everything goes through Step, which announces an action, carries it out and then lets the game
 * run on; Tap adds a wait until its target can be tapped. Play and PlayLevelsOnly chain the
 * private parts, and each part relies on the screen that the one before it left behind. Prepare
 * gives the player the progress these parts expect, so it has to run before the game starts, for
 * instance as the machine's Prepare.
 */
using Quorvanta.Game.Play.Tutorials;

namespace Quorvanta.Headless;

/// <summary>Two minutes through the game's screens by the pointer alone, for whoever watches its frames.</summary>
/// <param name="onStep">Hears what the player does next, while the screen is at rest.</param>
public sealed class Tour(HeadlessGame game, Action<string> onStep)
{
    /// <summary>The player stands before the last level of the first chapter.</summary>
    public static void Prepare(App app)
    {
        // Language stays Persian; CurrentLanguage holds it only while the values below are
        // written, and is cleared after the tutorials are marked.
        Prefs.Language = Prefs.CurrentLanguage = "Persian";
        // One less than the number on the map: 49 here lets FinishChapter tap "Level 50".
        Prefs.UnlockedLevel = 49;
        Prefs.FirstAskLanguage = true;
        Prefs.SetPlayedGame();
        foreach (string phase in Enum.GetNames<Phase>())
            Prefs.SetSeenTutorial(phase);
        Prefs.CurrentLanguage = "";
        // The day comes from the game's own clock, not the computer's, so it agrees with the date
        // that the game sees.
        foreach (string tutorial in (string[])["profile_tutorial", "monthly_challenge_tutorial"])
            PlayerPrefsUtility.SetDate(tutorial, app.Clock.GetUtcNow().Date);
    }

    /// <summary>Gift and wheel come by themselves, so a machine needs <see cref="TestMachine.ShowsOptionalPrompts"/>.</summary>
    public void Play()
    {
        Step("Home", () => { }, seconds: 3);
        Tap("GiftPopup/Claim", seconds: 3);
        ChangeSettings();
        FinishChapter();
        Tap("Spinner/Spin", seconds: 9);
        Tap("DoubleReward/Claim", seconds: 3);
        Buy();
        ReadRankings();
        PlayChallenge();
        BeginLevel();
        // No time passes after this tap, so that WatchAd takes over at once.
        Tap("Button-SpecialReward", seconds: 0);
        Step("An ad", game.WatchAd, seconds: 3);
    }

    /// <summary>The first minute of it, without prompts: settings, map and levels.</summary>
    public void PlayLevelsOnly()
    {
        Step("Home", () => { }, seconds: 3);
        ChangeSettings();
        FinishChapter();
        BeginLevel();
    }

    /// <summary>
    /// Leaves things as they were: the sound is tapped twice, and the language list is closed
    /// without a choice.
    /// </summary>
    private void ChangeSettings()
    {
        Tap("OpenSettings");
        Tap("Settings/Sound");
        Tap("Settings/Sound");
        Tap("Settings/Language");
        Tap("SelectLanguage/Close");
        Tap("Settings/Close");
    }

    private void FinishChapter()
    {
        Tap("OpenMap");
        // Scroll passes 20 points, for frames -10 to 9. At 40 units a frame the finger goes from y
        // = 560 to 1320, at -70 from 1660 to 330.
        Step("Scrolling up", () => Scroll(unitsPerFrame: 40), seconds: 2);
        Step("Scrolling down", () => Scroll(unitsPerFrame: -70), seconds: 2);
        Tap("Card 1/Season 4");
        Tap("Level 50", seconds: 3);
        Tap("Button-Hint", seconds: 2);
        // Needs a level with at least one extra word; without one the index throws.
        Step("An extra word", () => game.Swipe(game.Level.ExtraWords[0]), seconds: 2);
        Tap("Button-ExtraWord");
        Tap("ExtraWord/Close");
        SwipeAnswersUntil("Win");
        Tap("Win/SeasonReward", seconds: 3);
        Tap("Prize/Open", seconds: 3);
        Tap("Prize/Claim", seconds: 6);
        Tap("Chapter/Back", seconds: 2);
    }

    private void Buy()
    {
        Tap("bundle_season/Open");
        Step("Leaving the offer", () => game.Press(Key.Escape));
        Tap("OpenShop");
        Step("Scrolling the shop", () => Scroll(unitsPerFrame: -40), seconds: 2);
        Tap("Shop/Price");
        Tap("TestPurchase/Buy", seconds: 3);
        // ReadRankings begins with a button of the home screen, so every panel has to be gone by
        // then.
        Step("Leaving the shop", BackToHome);
    }

    private void ReadRankings()
    {
        Tap("OpenLeaderboard");
        Tap("LeaderboardTutorial/OK");
        Tap("Tabs/AllTime");
        Tap("Leaderboard/Close");
    }

    private void PlayChallenge()
    {
        Tap("Home/Challenge", seconds: 2);
        Tap("StreakTutorial/OK");
        Tap("DailyStreak/Start", seconds: 2);
        Tap("DailyChallengeTutorial/OK");
        SwipeAnswersUntil("DailyChallengeFinish");
        Tap("DailyChallengeFinish/Continue", seconds: 4);
        Tap("DailyStreak/Back", seconds: 2);
    }

    /// <summary>
    /// Ends inside the level, not at home, so nothing that starts from the home screen can follow
    /// it.
    /// </summary>
    private void BeginLevel()
    {
        Tap("Home/Play", seconds: 3);
        Tap("Button-Shuffle");
    }

    private void SwipeAnswersUntil(string ending)
    {
        // TakeWhile looks at the screen anew before each answer, so the swiping stops as soon as
        // the ending shows, even with answers left over.
        foreach (string answer in game.Level.AnswerWords.TakeWhile(_ => !game.Shows(ending)))
            Step("An answer", () => game.Swipe(answer), seconds: 0.8);
        // The ending may come only some time after the last swipe.
        Step(ending, () => game.WaitFor(ending), seconds: 4);
    }

    /// <summary>
    /// Ends only when no panel is showing, so each panel on the way has to give way to Escape. The
    /// pause lets one close before the next press.
    /// </summary>
    private void BackToHome()
    {
        while (game.Get<IUiManager>().IsPanelShowing)
        {
            game.Press(Key.Escape);
            game.Advance(0.6);
        }
    }

    private void Scroll(float unitsPerFrame) =>
        game.Drag([.. Enumerable.Range(-10, 20).Select(frame => new Vector2(540, 960 + frame * unitsPerFrame))]);

    /// <summary>
    /// The step is announced before the wait, so a target that never becomes tappable fails after
    /// its name has been heard.
    /// </summary>
    private void Tap(string what, double seconds = 1.2) => Step(what, () =>
    {
        game.AdvanceUntil(() => game.CanTap(what), awaited: $"\"{what}\" can be tapped");
        game.Tap(what);
    }, seconds);

    /// <summary>
    /// The seconds pass after the action, to let its effects play out before the next step is
    /// announced.
    /// </summary>
    private void Step(string name, Action act, double seconds = 1.2)
    {
        onStep(name);
        act();
        game.Advance(seconds);
    }
}
