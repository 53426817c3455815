/*
 * Works the log console inside a running game: DebuggerController switches it on, MyDebug fills
 * it, and taps and the wheel operate it. The results are read from the text on screen, the
 * clipboard and the stored setting. That setting outlives a restart, which the first test needs,
 * since it logs its lines in the game's second run. The second test lets several switches overlap
 * one slow load.
 */
using Quorvanta.Game.Developer;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Developer;

public sealed class LogConsoleTests
{
    [Theory]
    [InlineData("Persian", "۲")]
    [InlineData("English", "2")]
    public void The_console_counts_errors_filters_and_copies_while_the_game_goes_on_around_it(string language, string two)
    {
        using var machine = new TestMachine { Prepare = _ => Prefs.Language = language };
        using var game = HeadlessGame.Start(machine);
        DebuggerController.Instance.ToggleShowConsoleStatus();
        game.Frame();

        // The game is killed, not closed, so the switch must already have been stored by the frame
        // before. Nothing turns the console on again after this.
        game.Restart(kill: true);
        Array.ForEach([.. Enumerable.Range(0, 200)], number => MyDebug.Info($"Line {number}"));
        MyDebug.LogWarning("The garden is thirsty.");
        MyDebug.LogError("The fountain is dry, and has been ever since the channel that leads to it was filled with leaves.");
        MyDebug.LogError("No roses.");
        game.Advance(1);
        // Only the two errors count, not the warning or the 200 lines, and the digit is in the
        // script of the language.
        Assert.Equal(two, game.TextIn("InGameDebugConsole/Handle"));
        game.SavePicture($"console/{language}-handle");

        game.Tap("InGameDebugConsole/Handle");
        game.Advance(0.5);
        game.SavePicture($"console/{language}");
        Assert.Contains("Line 199", game.TextIn("InGameDebugConsole/Lines"));
        game.TurnWheel(game.Find("InGameDebugConsole/Lines").WorldCentre, 10);
        game.Advance(1);
        Assert.Contains("Line 140", game.TextIn("InGameDebugConsole/Lines"));

        game.Tap("InGameDebugConsole/Info");
        game.Tap("InGameDebugConsole/Warning");
        game.Tap("InGameDebugConsole/Copy");
        // With the other two kinds switched off, only errors are copied. Splitting at line breaks
        // also proves that the long error, however it is laid out on screen, is copied as one
        // line.
        Assert.Equal(game.Errors.Select(error => "Error: " + error), machine.Platform.ClipboardText.Split('\n'));
        Assert.EndsWith("No roses.", game.TextIn("InGameDebugConsole/Lines"));
        Assert.DoesNotContain("thirsty", game.TextIn("InGameDebugConsole/Lines"));

        // The taps on the console must not have reached the screen behind it, while a tap beside
        // it must still start the game.
        Assert.False(game.Get<IUiManager>().IsPanelShowing);
        game.Tap("Home/Play");
        game.WaitFor("Main");
        game.Tap("InGameDebugConsole/Close");
        DebuggerController.Instance.ToggleShowConsoleStatus();
        Assert.False(game.Shows("InGameDebugConsole"));
        game.Restart();
        Assert.False(game.Shows("InGameDebugConsole"));
    }

    [Fact]
    public void A_console_that_is_hidden_while_it_loads_ends_up_shown_once()
    {
        using var game = HeadlessGame.Start();
        // Each load now takes five frames, so the calls below arrive before the console exists.
        game.App.Assets.BeforeLoad = _ => Wait.Frames(5);

        DebuggerController.Instance.ToggleShowConsoleStatus();
        DebuggerController.Instance.ToggleShowConsoleStatus();
        game.Await(DebuggerController.Instance.SetShowConsoleStatusAsync(false));
        game.Advance(0.5);

        // Calls made during the load neither build a second console nor cancel the first: one is
        // there, and the stored setting is true, although the last call passed false.
        Assert.Single(game.FindAll("InGameDebugConsole"));
        Assert.True(game.App.Store.Plain.GetBool("debugger.show-console"));
    }
}
