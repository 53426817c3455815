/*
 * Checks what happens to an event between the Track call and the request: its stored and sent
 * form, the rules for names and properties, the grouping into sessions, and the end of the
 * client's life. Track returns an id if it accepts the event, and otherwise returns null and
 * reports the reason to the error listener. Most tests therefore compare the returned id, the
 * reports and the record "events.0".
 */
using System.Text;
using Quorvanta.Backend.Identity;

namespace Quorvanta.Backend.Tests.Events;

public sealed class TrackingTests
{
    [Fact]
    public void An_event_is_stored_and_sent_in_the_agreed_form()
    {
        using var rig = new ClientRig();
        PlayerIdentity player = rig.Identify("desk");

        string? id = rig.Client.Track("word_found", new JsonMap { ["word"] = "باران", ["score"] = 1.5 });
        string stored = rig.Records["events.0"];
        rig.Advance(1);

        // The session id is made by the client, so it is read back from the sent batch before the
        // whole text is compared.
        object? session = rig.Batches[0][0]["session_id"];
        Assert.Equal(
            $$$"""{"event_id":"{{{id}}}","name":"word_found","ts":"2026-07-15T12:00:00.000Z","session_id":"{{{session}}}","player_id":"{{{player.PlayerId}}}","schema_version":1,"props":{"word":"باران","score":1.5}}""",
            stored);
        NorvekHttpRequest request = rig.Requests[^1];
        // The stored text goes into the body character for character. Only sent_at is new, one
        // flush interval after the event's own time.
        Assert.Equal($$"""{"sent_at":"2026-07-15T12:00:01.000Z","events":[{{stored}}]}""", Encoding.UTF8.GetString(request.Body!));
        Assert.Equal(
            [$"X-Api-Key {ClientRig.Key}", "X-Norvek-SDK dotnet/0.4.1", "X-Norvek-Platform dotnet", "Content-Type application/json",
                $"Authorization Bearer {player.Token}"],
            request.Headers.Select(header => $"{header.Key} {header.Value}"));
    }

    /// <summary>
    /// The rows sit on both sides of each limit. A name has 3 to 64 characters. Whole numbers go up
    /// to 9007199254740991, and one more is refused both as an integer and as a float. The key "a"
    /// with 4092 two-byte letters makes 8 + 8184 = 8192 bytes, and a second key character makes
    /// 8193. A value of 1500.0 counts as an integer, 2.5 does not.
    /// </summary>
    [Fact]
    public void An_event_that_breaks_a_rule_is_reported_and_not_queued()
    {
        const string Flat = "Event properties must be flat finite JSON primitives";
        const string Economy = "economy_spend requires currency, positive integer amount, and source";
        (string Name, JsonMap? Properties, string? Report)[] cases =
        [
            (new string('a', 64), new() { ["a"] = 9007199254740991, ["b"] = 12.75m, ["c"] = true, ["d"] = null }, null),
            ("ab", null, "Event name must match ^[a-z][a-z0-9_]{2,63}$"),
            ("Level_start", null, "Event name must match ^[a-z][a-z0-9_]{2,63}$"),
            ("abc", new() { [new string('k', 129)] = 1 }, "Event property keys must be 1-128 characters"),
            ("abc", new() { ["a"] = 9007199254740992 }, Flat),
            ("abc", new() { ["a"] = 9007199254740992f }, Flat),
            ("abc", new() { ["a"] = double.NaN }, Flat),
            ("abc", new() { ["a"] = new[] { 1 } }, Flat),
            ("abc", new() { ["a"] = new string('ب', 4092) }, null),
            ("abc", new() { ["ab"] = new string('ب', 4092) }, "Event properties exceed 8192 UTF-8 bytes"),
            ("level_start", new() { ["level_id"] = 12 }, "level_start requires a 1-128 character level_id"),
            ("level_complete", new() { ["level_id"] = "12", ["duration_ms"] = 1500.0, ["score"] = -3 }, null),
            ("level_complete", new() { ["level_id"] = "12", ["score"] = 2.5 }, "score must be an integer"),
            ("level_complete", new() { ["level_id"] = "12", ["duration_ms"] = -1 }, "duration_ms must be a non-negative integer"),
            ("level_fail", new() { ["level_id"] = "12", ["fail_reason"] = null }, "fail_reason must be a 1-256 character string"),
            ("economy_spend", new() { ["currency"] = "coins", ["source"] = "shop", ["amount"] = 5 }, null),
            ("economy_spend", new() { ["currency"] = "coins", ["source"] = "shop", ["amount"] = 0 }, Economy),
            ("economy_spend", new() { ["currency"] = "coins", ["source"] = "shop", ["amount"] = 5, ["item_id"] = "" }, Economy),
        ];

        // Each row has a rig of its own, so the first event number is always 0 and reports cannot
        // mix.
        Assert.All(cases, row =>
        {
            using var rig = new ClientRig();
            rig.Initialize();
            string? id = rig.Client.Track(row.Name, row.Properties);
            // SingleOrDefault gives null when nothing was reported and throws when there is more
            // than one report.
            Assert.Equal(row.Report, rig.Reports.SingleOrDefault());
            Assert.Equal(row.Report is null, id is not null);
            Assert.Equal(row.Report is null, rig.Records.ContainsKey("events.0"));
        });
    }

    [Fact]
    public void Half_an_hour_of_silence_begins_a_session_and_a_clock_set_back_does_not()
    {
        using var rig = new ClientRig();
        rig.Initialize();
        // Silence is measured from the latest time seen, not from the last event. After 29 the
        // clock falls to -60 and then jumps to 58, but 58 - 29 is only 29 minutes, so the session
        // goes on. From 58 to 88 is exactly 30 and begins a new one, which gives four events and
        // one.
        foreach (int minute in new[] { 0, 29, -60, 58, 88 })
        {
            rig.ClockError = TimeSpan.FromMinutes(minute);
            rig.Track(1);
        }

        rig.Advance(1);

        Assert.Equal([4, 1], rig.Batches[0].CountBy(item => item["session_id"]!).Select(session => session.Value));
        // The event keeps the time that the device clock showed, even though it lies before its
        // predecessors.
        Assert.Equal("2026-07-15T11:00:00.000Z", rig.Batches[0][2]["ts"]);
    }

    [Fact]
    public void Disposal_ends_a_flush_and_refuses_more_but_keeps_the_queue()
    {
        using var rig = new ClientRig();
        rig.Identify();
        rig.Track(1);
        // The answer never comes, so the flush can end only through the disposal.
        rig.Hold();
        Task flush = rig.Client.FlushAsync();

        rig.Client.Dispose();

        rig.Fails<OperationCanceledException>(flush);
        Assert.Null(rig.Client.Track("too_late"));
        // A flush after disposal fails through its task, while InitializeAsync throws at the call
        // itself, before there is a task to await.
        Assert.Equal("ERR_SDK_CLOSED", rig.Fails<NorvekError>(rig.Client.FlushAsync()).Code);
        Assert.Throws<NorvekError>(() => { _ = rig.Client.InitializeAsync(); });
        rig.Advance(5);
        // Only the refused Track reaches the listener. The cancelled flush and the later calls
        // answer their callers alone.
        Assert.Equal(["NorvekClient is disposed"], rig.Reports);
        Assert.Contains("events.0", rig.Records);
    }
}
