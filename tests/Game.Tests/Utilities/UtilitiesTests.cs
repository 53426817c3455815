/*
 * Covers small helpers that share no state between tests: the last play date, stored JSON, text
 * shortening, asset cleanup and timers. Those that depend on time or on the running app start a
 * headless game and move its clock by hand, so delays and overlaps come out the same on every run.
 * The JSON and text tests are plain calls.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Utilities;

public sealed class UtilitiesTests
{
    [Theory]
    [InlineData("asia/tehran")]
    [InlineData("Iran")]
    public void The_last_play_date_follows_the_device_zone_and_repairs_itself(string zone)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Machine.Clock.SetLocalTimeZone(TimeZoneInfo.CreateCustomTimeZone(zone, TimeSpan.FromHours(3.5), "", ""));
        Assert.True(TimeZoneUtility.IsIranTimeZone());

        TimeController.SetLastPlayTime();
        // The clock stands at 08:30 UTC, and the zone's 3.5 hours make that 12:00 local.
        Assert.Equal(new DateTime(2026, 7, 15, 12, 0, 0), TimeController.GetLastPlayDate(DateTimeKind.Local));
        Assert.Equal(new DateTime(2026, 7, 15, 8, 30, 0), TimeController.GetLastPlayDate(DateTimeKind.Utc));

        // A negative stored value is not used as a date. Reading it gives a fallback and also
        // writes a positive value back, so the last check must follow the read.
        Prefs.LastPlayedDate = -1;
        Assert.Equal(new DateTime(2026, 7, 13, 15, 30, 0), TimeController.GetLastPlayDate(DateTimeKind.Utc));
        Assert.True(Prefs.LastPlayedDate > 0);
    }

    [Fact]
    public void Json_has_the_stored_forms_of_dates_and_fractions()
    {
        var offer = new Offer(new DateTime(2026, 3, 9, 14, 5, 0), 2);

        // Dates are written month first without a zone, and a whole double keeps its ".0".
        Assert.Equal("""{"Until":"03/09/2026 14:05:00","Price":2.0}""", InvariantJson.Serialize(offer));
        Assert.Equal(offer, InvariantJson.Parse<Offer>(InvariantJson.Serialize(offer)));
        // Reading accepts more than writing produces: an ISO date and a price without a fraction
        // give an equal offer.
        Assert.Equal(offer, InvariantJson.Parse<Offer>("""{"Until":"2026-03-09T14:05:00","Price":2}"""));
        Assert.Equal(["1.5", "a", "True"], InvariantJson.Parse("""[1.5,"a",true]""")!.AsArray().Select(InvariantJson.ToText));
    }

    /// <summary>
    /// The limit of 8 counts whole characters, not UTF-16 units. Ten characters keep five and gain
    /// " ...", while eight roses, though 16 units long, fit and stay as they are.
    /// </summary>
    [Theory]
    [InlineData("abcdefghij", "abcde ...")]
    [InlineData("abcd🌹fghij", "abcd🌹 ...")]
    [InlineData("abcde\u0301fghij", "abcde\u0301 ...")]
    [InlineData("🌹🌹🌹🌹🌹🌹🌹🌹", "🌹🌹🌹🌹🌹🌹🌹🌹")]
    public void A_long_text_is_cut_between_whole_characters(string text, string cut) =>
        Assert.Equal(cut, text.TruncateLongStringWith3Dots(8));

    [Fact]
    public void Cleanup_requests_share_a_pass_and_a_failed_pass_still_releases_them()
    {
        using var game = HeadlessGame.StartEmpty();
        int passes = 0;
        // The pass stays open for one second before it throws, which leaves time for other
        // requests to arrive during it.
        App.Shared<AssetCleanupCoordinator>().UnloadUnusedAssets = async () =>
        {
            passes++;
            await Wait.Seconds(1);
            throw new IOException();
        };
        AssetCleanupCoordinator.Initialize();

        Task[] requests = [.. Enumerable.Range(0, 10).Select(_ => AssetCleanupCoordinator.RequestCleanupAsync(" "))];
        game.Advance(0.5);
        // Half a second in, the first pass is still running, so this request needs a second one.
        game.App.ReportLowMemory();
        game.Await(Task.WhenAll(requests));

        // Ten requests made one pass, whose blank reason is reported as Unknown; the low memory
        // request made the other.
        Assert.Equal(2, passes);
        Assert.Collection(game.Errors, first => Assert.Contains("Unknown", first), second => Assert.Contains("lowMemory", second));
    }

    [Fact]
    public void A_scheduled_task_counts_game_time_and_ends_with_its_host()
    {
        using var game = HeadlessGame.StartEmpty();
        Host host = game.App.Stage.Window.AddChild("Host").Add<Host>();
        var done = new List<int>();
        Timer.Schedule(host, 1, () => done.Add(1));
        Timer.Schedule(host, 2, () => done.Add(2));

        // At scale 0 three seconds add no game time. The next 1.5 seconds reach the first task but
        // not the second.
        game.App.Time.Scale = 0;
        game.Advance(3);
        game.App.Time.Scale = 1;
        game.Advance(1.5);
        // Disabling the host drops the two-second task for good, and a task scheduled meanwhile is
        // refused with an error, even with no delay.
        host.Enabled = false;
        Timer.Schedule(host, 0, () => done.Add(3));
        host.Enabled = true;
        game.Advance(3);

        Assert.Equal([1], done);
        Assert.Equal(["Timer behaviour is not active"], game.Errors);
    }

    private sealed class Host : Component;

    /// <summary>
    /// A record compares by value, which the round-trip checks rely on.
    /// </summary>
    private sealed record Offer(DateTime Until, double Price);
}
