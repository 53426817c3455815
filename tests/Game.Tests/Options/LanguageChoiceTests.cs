/*
 * Plays the language question through a headless game, both as a newcomer meets it and as a player
 * reaches it later from the settings. The tests drive the interface by control names, let game
 * time pass between taps, and then compare the shown screen with the stored preferences. Levels
 * are stored counting from zero but shown and reported counting from one, so expected values
 * differ by one between the two. Panels must be given time to open before the next tap, which is
 * why waits stand between the steps.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.Options;

public sealed class LanguageChoiceTests
{
    /// <summary>
    /// Closing the question keeps Persian and skips the splash screen, but when Persian is not
    /// offered, closing ends in English and passes the splash, just as tapping a language does.
    /// </summary>
    [Theory]
    [InlineData("English", "English", true)]
    [InlineData("Persian", "Persian", true)]
    [InlineData("Close", "Persian", false)]
    [InlineData("Close", "English", true, false)]
    public void A_newcomer_is_asked_once_and_goes_straight_into_the_first_level(
        string tap, string language, bool passesSplash, bool offersPersian = true)
    {
        using var machine = new TestMachine();
        ConfigurationEndpoint server = machine.Services.Endpoint<ConfigurationEndpoint>();
        JsonNode document = JsonNode.Parse(server.Document)!;
        // The served document is changed before launch so that the game starts with this list. The
        // last case shows that entry 0 is Persian.
        document["HomeConfig"]!["Languages"]!["LanguageList"]![0]!["IsEnable"] = offersPersian;
        server.Document = document.ToJsonString();
        using var game = HeadlessGame.Launch(machine);
        game.WaitFor("SelectLanguage/Card");
        game.Advance(1);

        game.Tap($"SelectLanguage/{tap}");
        // Stops at the first screen after Home, because the next line must see whether that is the
        // splash or already the level.
        game.AdvanceUntil(() => CurrentMain(game) != "Home");
        Assert.Equal(passesSplash, CurrentMain(game) == "SplashScreen");
        game.AdvanceUntil(() => CurrentMain(game) == "Main");
        game.Advance(3);
        Assert.Equal((language, 0, true), (LanguageHandler.CurrentLanguage, GameState.CurrentLevel, Prefs.FirstAskLanguage));

        game.Restart(kill: true);
        // The question stood over Home the first time, so Home is shown on purpose to give it a
        // chance to come up again.
        game.Await(game.Get<IUiManager>().ShowMain("Home"));
        game.Advance(1);
        Assert.False(game.Shows("SelectLanguage"));
    }

    [Fact]
    public void A_question_that_was_left_open_comes_back()
    {
        using var game = HeadlessGame.Launch();
        game.WaitFor("SelectLanguage/Card");

        game.Restart();

        game.WaitFor("SelectLanguage/Card", mostSeconds: 1);
    }

    [Fact]
    public void Rows_are_the_offered_languages_each_with_its_own_level_in_its_own_words()
    {
        using var game = HeadlessGame.Start();
        Prefs.SetPlayedGame();
        // Stored values count from zero: the last entry, 11, is Turkish and reads as level 12, and
        // the third, 2, is Arabic and reads as level 3.
        Prefs.SetLevelsBaseOnLanguage([0, 0, 2, 11]);
        LanguageHandler.GetLanguageModelByLanguage("English")!.IsEnable = false;
        OpenFromSettings(game);

        Assert.False(game.Shows("SelectLanguage/English"));
        Assert.Equal("Ş Türkçe Seviye 12", game.TextIn("SelectLanguage/Turkish"));
        Assert.True(Assert.Single(game.FindAll("Selected")).IsInside(game.Find("SelectLanguage/Persian")));

        game.Press(Key.Escape);
        game.Advance(1);
        Assert.Equal("Settings", game.Get<IUiManager>().CurrentPanelView!.ViewName);

        // Persian and Turkish both read as level 1250 here, although 1250 and 1249 are stored.
        Prefs.SetLevelsBaseOnLanguage([1250, 0, 2, 1249]);
        game.Tap("Settings/Language");
        game.Advance(1);
        Assert.Contains("مرحله ۱۲۵۰", game.TextIn("SelectLanguage/Persian"));
        game.Tap("SelectLanguage/Turkish");
        game.WaitFor("SplashScreen");
        game.WaitFor("Home/Play");
        Assert.Equal("Seviye 1250", game.TextIn("Home/Play"));

        OpenFromSettings(game);
        Assert.Contains("المرحلة ٣", game.TextIn("SelectLanguage/Arabic"));
    }

    [Fact]
    public void A_level_that_is_left_for_another_language_waits_as_it_was()
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber: 12, "English");
        game.Swipe(game.Level.AnswerWords[0]);
        game.Advance(3);
        string grid = game.Grid;

        SwitchTo("Persian");
        // Trimming dots and blanks leaves nothing if the Persian grid holds no letter yet.
        Assert.Equal((0, ""), (GameState.CurrentLevel, game.Grid.Trim('.', ' ')));
        Assert.Equal(["12 back_to_menu"], game.Reported("progression_abandoned", "level_number", "abandon_reason"));
        // Three seconds after the swipe and two waits of one second in SwitchTo make five; the
        // range leaves room for the taps.
        Assert.InRange(Prefs.LevelTimeProgress, 5, 7);
        SwitchTo("English");
        Assert.Equal((11, grid), (GameState.CurrentLevel, game.Grid));
        Assert.Empty(game.Errors);

        void SwitchTo(string language)
        {
            game.Find("Main").FindInChildren<SettingButton>().Single().OnButtonClick();
            game.Advance(1);
            game.Tap("Settings/Language");
            game.Advance(1);
            game.Tap($"SelectLanguage/{language}");
            game.WaitFor("Home/Play");
            // A language change leads back to Home, so the level has to be entered again before
            // its grid can be compared.
            game.EnterLevel();
        }
    }

    private static string CurrentMain(HeadlessGame game) => game.Get<IUiManager>().CurrentMain;

    /// <summary>
    /// Must start on Home with no panel open, and returns once the language list has had a second
    /// to appear.
    /// </summary>
    private static void OpenFromSettings(HeadlessGame game)
    {
        foreach (string button in new[] { "OpenSettings", "Settings/Language" })
        {
            game.Advance(1);
            game.Tap(button);
        }

        game.Advance(1);
    }
}
