using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

internal static class PlayScreen
{
    /// <summary>A player who has come this far, with the level's entrance over.</summary>
    public static HeadlessGame Open(
        int levelNumber, string language = "English", Action? prepare = null, bool seenTutorials = true, bool scriptsAds = false)
    {
        HeadlessGame game = HeadlessGame.StartEmpty();
        if (scriptsAds)
            game.Machine.ScriptAds();
        game.Machine.Prepare = _ =>
        {
            GivePast(levelNumber, language, seenTutorials);
            prepare?.Invoke();
        };
        game.Restart();
        game.EnterLevel();
        return game;
    }

    /// <summary>For <see cref="TestMachine.Prepare"/>.</summary>
    public static void GivePast(int levelNumber, string language = "English", bool seenTutorials = true)
    {
        Prefs.Language = Prefs.CurrentLanguage = language;
        Prefs.FirstAskLanguage = true;
        Prefs.SetPlayedGame();
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = levelNumber - 1;
        foreach (string phase in seenTutorials ? Enum.GetNames<Phase>() : [])
            Prefs.SetSeenTutorial(phase);
    }

    extension(HeadlessGame game)
    {
        /// <summary>The grid as the player reads it, with a dot for each empty cell.</summary>
        public string Grid => string.Join(' ', game.FindAll("Main/Row").Select(row => string.Concat(
            row.FindInChildren<Cell>()
                .Select(cell => cell.Object.FindInChildren<Text>().First().Value is { Length: > 0 } letter ? letter : "."))));

        /// <summary>How the grid reads when just these answers have been found.</summary>
        public string GridWith(params string[] found) =>
            string.Join(' ', game.Level.AnswerWords.Select(word => found.Contains(word) ? word : new string('.', word.Length)));

        public IEnumerable<string> Sounds => game.App.Audio.Played.Select(sound => sound.Name);

        public void EnterLevel()
        {
            game.Advance(1);
            game.Tap("Home/Play");
            game.Advance(2.5);
        }

        /// <summary>Letters of the wheel that make no word.</summary>
        public string Nonsense(int letters)
        {
            GameLevel level = game.Level;
            return Enumerable.Range(0, 100)
                .Select(seed => new string([.. level.MainWord.OrderBy(letter => (letter * 31 + seed * 17) % (seed + 7))])[..letters])
                .First(word => !level.AnswerWords.Concat(level.ExtraWords).Contains(word));
        }
    }
}
