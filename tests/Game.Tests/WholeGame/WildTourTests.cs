/*
 * Makes 300 random moves in a headless game on a sound, silent or lying network, then repairs the
 * network and wins a level. Separate random sources steer the moves, the machine and the lies, so
 * that draws for one do not shift the others. The ledger and the prompt watch follow the game from
 * its start, and their records are judged after the last move. Mash picks each move and leaves the
 * clicks to ClickAnything.
 */
using System.Text;
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>The player of <see cref="WildPlayerTests"/>, let out of the level: clicks whatever can be clicked.</summary>
public sealed class WildTourTests
{
    /// <summary>
    /// All are valid JSON, so a lie gets past the parser to whoever reads the value. 2147483648 is
    /// one more than an int holds.
    /// </summary>
    private static readonly string[] Lies = ["null", "-1", "2147483648", "\"\"", "\"x\"", "[]", "{}", "[null]", "true"];

    public static TheoryData<string, int> Cases()
    {
        TheoryData<string, int> cases = [];
        // "3-3" is seed 3 alone; a bare "3" would mean 1 to 3.
        foreach (int seed in WildSeeds.NamedOr("3-3"))
            Array.ForEach(["sound", "silent", "lying"], network => cases.Add(network, seed));
        return cases;
    }

    [Theory]
    [MemberData(nameof(Cases))]
    public void Mashing_the_whole_game_breaks_nothing_and_leaves_a_level_to_be_won(string network, int seed)
    {
        // The second letter tells networks of equal length apart: for seed 3, sound gives 30 + 5 +
        // 111 = 146 and lying 30 + 5 + 121 = 156. A string's hash code would differ from run to
        // run.
        var dice = new Random(seed * 10 + network.Length + network[1]);
        using TestMachine machine = new TestMachine().WithEveryPrompt();
        machine.Chance = new Random(seed);
        machine.Prepare = _ => PlayScreen.GivePast(40, seed % 2 == 0 ? "English" : "Persian");
        using var game = HeadlessGame.Start(machine);
        var ledger = new Ledger(game);
        var watch = new PromptWatch(game);
        var lies = new Random(seed);
        if (network == "silent")
            machine.Network.StaySilent();
        if (network == "lying")
            machine.Network.Distort = body => Falsify(body, lies);

        for (int move = 0; move < 300; move++)
        {
            if (game.App.IsQuitting || dice.Next(100) == 0)
                ledger.Restart();
            Mash(game, dice);
            game.Frame(dice.Next(3) == 0 ? dice.Next(60) : dice.Next(4));
        }

        Assert.True(watch.Collisions.Count == 0, string.Join("; ", watch.Collisions));
        if (network == "sound")
            Assert.DoesNotContain(ledger.Errors, error => !error.Contains("Credit Balanced", StringComparison.Ordinal));

        // A lying account service may name any balance.
        if (network != "lying")
            Assert.Equal(290 + ledger.Sum, CurrencyController.GetBalance());

        machine.Network.ClearScripts();
        machine.Network.Distort = null;
        machine.ShowsOptionalPrompts = false;
        ledger.Restart();
        game.Advance(1);
        game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Main));
        game.FinishLevel();
    }

    internal static void Mash(HeadlessGame game, Random dice)
    {
        IUiManager ui = game.Get<IUiManager>();
        // In an open level half the moves are swipes and 12 in 40 are clicks. Elsewhere the rolls
        // below 20 fall through, and 32 in 40 are clicks.
        int roll = dice.Next(40);
        // The pattern takes in both views before && applies, so a panel or a cover rules out
        // either.
        bool isPlaying = ui.CurrentMain is ViewNames.Main or ViewNames.DailyChallenge && !ui.IsPanelShowing && !ui.IsCovered;
        if (roll < 20 && isPlaying && game.Get<GameplaySession>() is { Pan.NumLetters: > 0, Controller.GameLevel: { } level })
        {
            game.Swipe(dice.GetItems(level.AnswerWords, 1)[0]);
        }
        else if (roll < 32)
        {
            ClickAnything(game, dice);
        }
        else if (roll == 32)
        {
            game.Resize(dice.Next(240, 1400), dice.Next(320, 1200));
        }
        else if (roll < 35)
        {
            game.SetFocus(false);
            game.Minimise();
            game.Machine.Clock.Advance(TimeSpan.FromHours(dice.Next(3) * 13));
            if (game.Machine.Platform.Notifications.Scheduled is { Count: > 0 } scheduled && dice.Next(2) == 0)
                game.App.ReceiveArguments(FakeNotifications.ClickOn(scheduled[dice.Next(scheduled.Count)]));
            game.Restore();
            game.SetFocus(true);
        }
        else
        {
            game.Press(Key.Escape);
        }
    }

    internal static void ClickAnything(HeadlessGame game, Random dice)
    {
        // Signing in leads to a browser and real sockets.
        SceneObject[] controls = [.. game.App.Stage.Window.FindInChildren<Control>().Where(control => control.CanBeUsed)
            .Select(control => control.Object)
            .Where(control => control.Name != "Google" && game.App.Input.ObjectAt(control.WorldCentre)?.IsInside(control) == true)];
        Vector2 point = controls.Length > 0 ? dice.GetItems(controls, 1)[0].WorldCentre : Vector2.Zero;
        // A second click goes to the same point, even if the first has put something else there.
        for (int clicks = dice.Next(4) == 0 ? 2 : 1; clicks > 0; clicks--)
            game.TapAt(point);
    }

    /// <summary>Every other answer is cut short, or has one value of its JSON swapped for another kind.</summary>
    private static byte[] Falsify(byte[] body, Random dice)
    {
        // Random is not made for several threads at once, so answers take turns.
        lock (dice)
        {
            if (dice.Next(2) == 0)
                return body;
            // A body of 10 bytes keeps 0 to 9 of them; an empty one stays empty.
            if (body is not [(byte)'{', ..] || dice.Next(5) == 0)
                return body[..dice.Next(body.Length)];

            JsonNode answer = JsonNode.Parse(body)!;
            if (Below(answer).ToArray() is { Length: > 0 } values)
                dice.GetItems(values, 1)[0].ReplaceWith(JsonNode.Parse(dice.GetItems(Lies, 1)[0]));
            return Encoding.UTF8.GetBytes(answer.ToJsonString());
        }

        // Parents come before their descendants, and nulls are left out: {"a":{"b":1},"c":null}
        // gives {"b":1}, then 1. The root is not among them, because ReplaceWith needs a parent.
        static IEnumerable<JsonNode> Below(JsonNode node) =>
            ((node as JsonObject)?.Select(member => member.Value) ?? node as JsonArray ?? []).OfType<JsonNode>()
            .SelectMany(child => Below(child).Prepend(child));
    }
}
