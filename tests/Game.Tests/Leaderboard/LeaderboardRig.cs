/*
 * Gives leaderboard tests a signed-in player, a crowd of rivals and short steps for using the
 * page. Begin has to run first, because it creates the Game that the other members use. Open,
 * Close, SwitchTo and Scroll then act as a player would and let game time pass, so that their
 * effects can be read from List, RowCount and IsLoading.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Tests.Account;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Leaderboard;

public abstract class LeaderboardRig : AccountRig
{
    /// <summary>The end of the week in which every test begins.</summary>
    protected static readonly DateTimeOffset WeekEnd = new(2026, 7, 17, 20, 30, 0, TimeSpan.Zero);

    protected HeadlessGame Game { get; private set; } = null!;

    protected ScrollView List => Game.Find("Rows").Get<ScrollView>();

    protected int RowCount => List.Content.Children.Count;

    protected bool IsLoading => Game.Shows("Leaderboard/Waiting");

    /// <param name="place">The player's among the rivals; 0 for a player without a score.</param>
    protected Rival[] Begin(int rivals, int place = 0, string language = "English", TestMachine? machine = null)
    {
        Game = Install(machine: machine, prepare: () =>
        {
            PlayScreen.GivePast(levelNumber: 5, language);
            Prefs.SetFirstVisitGame();
            Prefs.SeenWeeklyLeaderboardTutorial = true;
        });
        // An address not ending in .example means a real server, whose answers need real time to
        // arrive.
        bool overSocket = !AccountClient.Address.EndsWith(".example", StringComparison.Ordinal);
        Game.AdvanceUntil(() => PlayFabController.IsLogin && !IsBlocked, mostSeconds: 120, overSocket);
        Rival[] crowd = Rival.Crowd(rivals);
        // The total is ten times the weekly score, so one place value sets the player's standing
        // on both boards.
        if (place > 0)
        {
            ScoreHandler.SetTotalScore(10 * (Rival.ScoreAt(place) + 50));
            ScoreHandler.SetTotalWeekScore(Rival.ScoreAt(place) + 50);
            PlayFabController.UpdatePlayerLevel();
        }

        Game.Advance(1);
        return crowd;
    }

    protected void Open(double seconds = 1)
    {
        Game.Tap("OpenLeaderboard");
        Game.WaitFor("Leaderboard");
        Game.Advance(seconds);
    }

    protected void Close()
    {
        Game.Tap("Leaderboard/Close");
        Game.Advance(0.5);
    }

    protected void SwitchTo(string tab, double seconds = 1)
    {
        Game.Tap($"Tabs/{tab}");
        Game.Advance(seconds);
    }

    protected void Scroll(float notches, double seconds = 0.5)
    {
        // The sign is turned so that positive notches scroll down the list.
        Game.TurnWheel(List.Object.WorldCentre, -notches);
        Game.Advance(seconds);
    }

    /// <summary>Wholly, and above the place of the pinned card.</summary>
    protected bool IsInView(int rank) =>
        Game.Find($"Row {rank}").WorldRect is var row && row.Top >= List.Object.WorldRect.Top - 1
        && row.Bottom <= List.Object.WorldRect.Bottom - 160;

    /// <summary>
    /// Service and device must agree on the time, or only one of them would see the week end. The
    /// frame lets the game notice the change.
    /// </summary>
    protected void SetClocks(DateTimeOffset now)
    {
        Service.Clock.SetUtcNow(now);
        Game.Machine.Clock.SetUtcNow(now);
        Game.Frame();
    }
}
