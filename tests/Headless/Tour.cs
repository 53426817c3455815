using Quorvanta.Game.Play.Tutorials;

namespace Quorvanta.Headless;

/// <summary>A minute through the game's screens by the pointer alone, for whoever watches its frames.</summary>
public static class Tour
{
    /// <summary>The player stands before the last level of the first chapter.</summary>
    public static void Prepare(App _)
    {
        Prefs.Language = Prefs.CurrentLanguage = "Persian";
        Prefs.UnlockedLevel = 49;
        Prefs.FirstAskLanguage = true;
        Prefs.SetPlayedGame();
        foreach (string phase in Enum.GetNames<Phase>())
            Prefs.SetSeenTutorial(phase);
        Prefs.CurrentLanguage = "";
    }

    /// <param name="onStep">Hears what the player does next, while the screen is at rest.</param>
    public static void Play(HeadlessGame game, Action<string> onStep)
    {
        Step("Home", () => { }, seconds: 3);
        Tap("OpenSettings");
        Tap("Settings/Sound");
        Tap("Settings/Sound");
        Tap("Settings/Language");
        Tap("SelectLanguage/Close");
        Tap("Settings/Close");
        Tap("OpenMap");
        Step("Scrolling up", () => Scroll(unitsPerFrame: 40), seconds: 2);
        Step("Scrolling down", () => Scroll(unitsPerFrame: -70), seconds: 2);
        Tap("Card 1/Season 4");
        Tap("Level 50", seconds: 3);
        Tap("Button-Hint", seconds: 2);
        Step("An extra word", () => game.Swipe(game.Level.ExtraWords[0]), seconds: 2);
        Tap("Button-ExtraWord");
        Tap("ExtraWord/Close");
        foreach (string answer in game.Level.AnswerWords)
            Step("An answer", () => game.Swipe(answer), seconds: 0.8);
        Step("Win", () => game.WaitFor("Win"), seconds: 4);
        Tap("Win/SeasonReward", seconds: 3);
        Tap("Prize/Open", seconds: 3);
        Tap("Prize/Claim", seconds: 6);
        Tap("Chapter/Back", seconds: 2);
        Tap("Home/Play", seconds: 3);
        Tap("Button-Shuffle");

        void Tap(string what, double seconds = 1.2) => Step(what, () => game.Tap(what), seconds);

        void Scroll(float unitsPerFrame) =>
            game.Drag([.. Enumerable.Range(-10, 20).Select(frame => new Vector2(540, 960 + frame * unitsPerFrame))]);

        void Step(string name, Action act, double seconds)
        {
            onStep(name);
            act();
            game.Advance(seconds);
        }
    }
}
