/*
 * Plays a newcomer's first 29 levels and records which prompt the home screen opens before each
 * next level. A pass of the loop finishes a level, leaves its ending, notes and answers the
 * prompt, and starts the next level. After each eighth level a day goes by and the game restarts,
 * which begins a new run. The list gathered is compared as a whole, so a prompt that is missing,
 * extra or early shows up.
 */
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.LiveOps;

public sealed class FirstDaysTests(ITestOutputHelper output)
{
    [Fact]
    public void From_the_first_launch_to_level_30_the_home_screen_asks_one_thing_at_a_time_and_two_in_a_run()
    {
        using var machine = new TestMachine { ShowsOptionalPrompts = true };
        machine.ScriptAds();
        using var game = HeadlessGame.Launch(machine);
        List<string> prompts = [];
        game.WaitFor("SelectLanguage");
        game.Advance(1);
        game.Tap("SelectLanguage/Close");

        for (int level = 1; level < 30; level++)
        {
            game.Advance(1);
            game.FinishLevel();
            LeaveEnding(game);
            Pass($"{level + 1}");

            // An evening has eight levels.
            if (level % 8 == 0)
            {
                machine.Clock.Advance(TimeSpan.FromDays(1));
                game.Restart();
                Pass($"{level + 1}, next day");
            }

            game.TapWhenReady("Home/Play");
        }

        // Between two restarts there are two prompts at most. After level 8, for instance, the
        // first run has already shown its gift and its wheel, so nothing is listed for 9 until the
        // next day.
        Assert.Equal(
            [
                "2: GiftPopup", "7: Spinner",
                "9, next day: Spinner", "15: RateGame",
                "17, next day: Spinner", "18: RemoveAdsPopup",
                "25, next day: Spinner", "26: LoginPanel",
            ],
            prompts);
        Assert.Empty(game.Errors);

        void Pass(string when)
        {
            string prompt = game.Prompt();
            output.WriteLine($"Before level {when}: {prompt}");
            // The tutorial is answered like the others but not listed, as it is no offer.
            if (prompt is not ("" or "HomeTutorial"))
                prompts.Add($"{when}: {prompt}");
            Answer(game);
        }
    }

    private static void LeaveEnding(HeadlessGame game)
    {
        // Whether leaving opens an ad depends on the game's own rules, so the count before is
        // compared with the count after, and an ad is closed only if one came.
        int ads = game.ScriptedAds.Ads.Count;
        game.Advance(2);
        bool endsSeason = game.Shows("Win/SeasonReward");
        game.TapWhenReady(endsSeason ? "Win/SeasonReward" : "Win/Next");
        game.Advance(0.2);
        if (game.ScriptedAds.Ads.Count > ads)
            game.CloseAd();
        // Only the end of a season has a prize to claim and a chapter screen to leave before home
        // is reached.
        if (!endsSeason)
            return;

        game.ClaimPrize();
        game.Advance(6);
        game.TapWhenReady("Chapter/Back");
    }

    /// <summary>Takes what is given and declines the rest.</summary>
    private static void Answer(HeadlessGame game)
    {
        // Closing one panel may uncover or open another, so this asks again until none is left.
        // Prompt lets a second pass each time, which gives the next one time to appear.
        while (game.Prompt() is not "" and var prompt)
        {
            if (prompt == "Spinner")
            {
                game.Tap("Spin");
                // The wheel closes by itself after the spin, so there is nothing more to tap.
                game.AdvanceUntil(() => !game.Shows("Spinner"));
            }
            else if (prompt is "GiftPopup" or "DoubleReward")
            {
                game.Tap("Claim");
            }
            else
            {
                game.Press(Key.Escape);
                game.AdvanceUntil(() => !game.Shows(prompt), awaited: $"{prompt} closes");
            }
        }
    }
}
