/*
 * Checks the letter wheel in two respects: how a swipe collects letters, and how the order of the
 * letters is made, shuffled and saved. The swipe tests send pointer positions to a running level
 * and read the preview, bubble and grid. The order tests ask the Pan for its indexes and compare
 * them with what is stored.
 */
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Wheel;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class WheelTests
{
    [Fact]
    public void A_fast_swipe_feels_every_letter_it_crosses_also_between_two_samples()
    {
        using HeadlessGame game = PlayScreen.Open(1);
        string word = game.Level.MainWord;
        Vector2[] way = game.WayOf(word);
        Vector2 overshoot = (way[1] - way[0]) * 0.4f;

        game.PressAt(way[0] - overshoot);
        // The first move jumps from before the first letter to 40% of a step beyond the second. No
        // sample lies on either centre, so the wheel has to test the line between samples and not
        // only their ends.
        game.MoveThrough(way[1] + overshoot, way[2]);
        Assert.Equal(word, game.TextIn("Preview"));
        game.Release();

        Assert.Equal(game.GridWith(word), game.Grid);
        // The pitch rises by 0.2 with each letter, so three values also prove that each letter was
        // felt once.
        Assert.Equal(
            [1.2f, 1.4f, 1.6f], game.App.Audio.Played.Where(sound => sound.Name == "Letter").Select(sound => MathF.Round(sound.Pitch, 1)));

        // The release may lie further on than the last move.
        string answer = game.Level.AnswerWords[0];
        way = game.WayOf(answer);
        game.PressAt(way[0]);
        game.MoveThrough(way[1..^1]);
        // The moves stop one letter short and the release lands on the last one, so the release
        // position must be taken into the word too.
        game.App.Input.PointerUp(game.App.Stage.ToPixels(way[^1]));
        game.Frame();
        Assert.Equal(game.GridWith(word, answer), game.Grid);
    }

    [Fact]
    public void Stepping_back_takes_the_last_letter_away_and_a_toast_ends_the_swipe_until_the_finger_lifts()
    {
        using HeadlessGame game = PlayScreen.Open(1);
        (string word, string answer) = (game.Level.MainWord, game.Level.AnswerWords[0]);
        Vector2[] way = game.WayOf(word);

        game.PressAt(way[0]);
        // After all three letters the finger goes back by way of the first to the second. Only the
        // third letter is taken off, which leaves the first two.
        game.MoveThrough(way[1], way[2], way[0], way[1]);
        Assert.Equal(word[..2], game.TextIn("Preview"));

        game.Await(game.Get<IUiManager>().ShowErrorToast("Oh"));
        game.Advance(3);
        // The finger is still down and the toast is over by now, yet touching a letter must not
        // start a new word. Only lifting and pressing again does.
        game.MoveThrough(way[2]);
        Assert.False(game.Shows("Bubble"));
        game.Release();
        Assert.Equal(game.GridWith(), game.Grid);

        game.Resize(1400, 700);
        game.Swipe(answer);
        game.PressAt(Vector2.Zero);
        Assert.Equal((game.GridWith(answer), false), (game.Grid, game.Shows("Bubble")));
    }

    [Fact]
    public void A_challenge_wheel_leaves_the_order_of_the_main_level_alone()
    {
        using HeadlessGame game = PlayScreen.Open(12);
        Pan wheel = game.Get<GameplaySession>().Pan!;
        int[] main = [.. wheel.Indexes];

        // Challenge levels keep their order under a key of their own. Loading one must leave the
        // order saved for index 11, which is level 12, untouched.
        GameState.CurrentLevelsType = GameState.LevelsType.DC;
        wheel.Load(new GameLevel { MainWord = "ABCDEF" });

        Assert.Equal(main, Prefs.GetPanWordIndexes(11));
        Assert.Equal(string.Join('|', wheel.Indexes), game.App.Store.Plain.GetString("pan_word_indexes_v2_dc_English"));
    }

    [Fact]
    public void The_first_order_is_the_same_everywhere_and_a_shuffle_during_the_entrance_is_seen_and_kept()
    {
        using HeadlessGame game = PlayScreen.Open(12);
        Pan wheel = game.Get<GameplaySession>().Pan!;
        List<int> fourthLevel = [0, 1, 2, 3, 4];
        fourthLevel.Shuffle(seed: 3);
        // The seed is the zero-based level, so the fourth level uses 3 and level 12 uses 11. The
        // literal order pins the shuffle itself: a changed algorithm would give players other
        // wheels.
        Assert.Equal([4, 0, 3, 2, 1], fourthLevel);
        List<int> expected = [0, 1, 2, 3, 4];
        expected.Shuffle(seed: 11);
        Assert.Equal(expected, wheel.Indexes);
        Assert.True(wheel.LetterLocalPosition(0) == new Vector2(0, -250) && wheel.LetterLocalPosition(1).X < 0);

        game.Press(Key.Escape);
        game.Advance(1);
        game.Tap("Home/Play");
        // At 0.45 seconds the letters are still coming in. The shuffle must not leave them half
        // faded, half grown or between two slots.
        game.Advance(0.45);
        game.Tap("Button-Shuffle");
        game.Advance(1);
        Assert.NotEqual(expected, wheel.Indexes);
        Assert.All(Enumerable.Range(0, 5), slot =>
        {
            SceneObject letter = wheel.LetterAt(slot).Object;
            Assert.Equal((1, Vector2.One), (letter.Alpha, letter.Scale));
            Assert.True(Vector2.Distance(wheel.LetterPosition(slot), letter.WorldCentre) < 0.01f);
        });

        string shuffled = wheel.PanWord;
        game.Restart();
        game.EnterLevel();
        Assert.Equal(shuffled, game.Get<GameplaySession>().Pan!.PanWord);
    }
}
