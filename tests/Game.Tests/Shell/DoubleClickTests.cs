/*
 * Checks that a hasty second click or Escape does no more than a single one, while a quick click
 * elsewhere still counts. Each test starts its own game at the home screen through the shop rig
 * and disposes of it at the end. The theory on clicks walks to a screen step by step, then sends
 * raw pointer events for the last step and counts the changes of main view.
 */
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Shell;

public sealed class DoubleClickTests
{
    /// <param name="way">What is clicked, one after the other. The last gets the double click.</param>
    /// <param name="pause">0 puts both clicks into one frame.</param>
    [Theory]
    [InlineData(42, "Home/Challenge", 0, "DailyStreak StreakTutorial")]
    [InlineData(12, "Home/Play, win, Win/Next", 0.12, "Home")]
    [InlineData(42, "Home/Play, win, Win/Next", 0.25, "Home")]
    [InlineData(42, "Home/Play, Button-Back", 0.4, "Home")]
    [InlineData(42, "OpenMap, Chapter/Back", 0.12, "Home")]
    [InlineData(42, "Home/Play, Main/Coins, Shop/Close", 0.25, "Main")]
    [InlineData(42, "OpenSettings, Settings/Language", 0.25, "Home SelectLanguage")]
    public void A_double_click_leads_where_one_click_does(int level, string way, double pause, string screen)
    {
        using HeadlessGame game = ShopRig.AtHome(level);
        IUiManager ui = game.Get<IUiManager>();
        Prefs.InterstitialAdShownAtLevel = level;
        string[] steps = way.Split(", ");
        foreach (string step in steps[..^1])
        {
            // "win" is no object to tap but ends the running level; the other steps are object
            // names.
            if (step == "win")
                game.FinishLevel();
            else
                game.Tap(step);
            game.Advance(1.5);
        }

        // The first word of the expected screen is the main view. "Home/Play, Button-Back" stands
        // on Main and expects Home, so one change; "OpenSettings, Settings/Language" stays on
        // Home, so none.
        int changes = 0, expectedChanges = screen.Split(' ')[0] == ui.CurrentMain ? 0 : 1;
        ui.MainViewChanging += () => changes++;
        // Fixed before the first click, so the second hits the same pixel even if another screen
        // has come up there by then.
        Vector2 pixel = game.App.Stage.ToPixels(game.Find(steps[^1]).WorldCentre);
        foreach (double seconds in (double[])[pause, 1.5])
        {
            game.App.Input.PointerDown(pixel);
            game.App.Input.PointerUp(pixel);
            game.Advance(seconds);
        }

        Assert.Equal((screen, expectedChanges), ($"{ui.CurrentMain} {ui.CurrentPanelView?.ViewName}".Trim(), changes));
    }

    [Theory]
    [InlineData(ViewNames.NotificationPermission)]
    [InlineData(ViewNames.Spinner)]
    [InlineData(ViewNames.RateGame)]
    [InlineData(ViewNames.HomeTutorial)]
    public void A_second_escape_answers_nothing_that_has_just_appeared(string prompt)
    {
        using HeadlessGame game = ShopRig.AtHome();
        UiView view = game.Await(game.Get<IUiManager>().ShowPanel(prompt, ShowOrder.OVERRIDE_CURRENT))!;
        // At 0.3 seconds Escape must still be ignored; after another 0.3, at 0.6, it must close
        // the prompt.
        game.Advance(0.3);
        game.Press(Key.Escape);
        Assert.True(view.IsOpen);

        game.Advance(0.3);
        game.Press(Key.Escape);
        Assert.False(view.IsOpen);
    }

    [Fact]
    public void A_quick_click_in_another_place_counts_at_once()
    {
        using HeadlessGame game = ShopRig.AtHome();
        game.Tap("OpenMap");
        game.Advance(1.5);
        game.Tap("Chapter/Back");
        // No time passes between the two taps, so only their different places keep the second from
        // being dropped.
        game.Tap("Home/Play");
        game.WaitFor("Button-Shuffle", mostSeconds: 1);
    }
}
