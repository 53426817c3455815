/*
 * Checks the persistent event queue: its order, capacity and batch limits, and how it copes with
 * damaged records, failing writes and parallel callers. An event is stored as "events.N" under a
 * running number, while "events.meta" holds the oldest number as tail and the next free one as
 * next, so equal values mean an empty queue. Tests edit the rig's Records between two clients to
 * imitate damage, then read the outcome from the reports, the remaining records and the backend's
 * count.
 */
using Quorvanta.Backend.Delivery;

namespace Quorvanta.Backend.Tests.Events;

public sealed class QueueTests
{
    [Fact]
    public void A_long_queue_survives_a_restart_and_goes_out_in_batches_oldest_first()
    {
        using var rig = new ClientRig();
        rig.Identify();
        List<string?> ids = rig.Track(240);
        rig.Restart();
        // Tracked before the new client has read its storage. These events must still be numbered
        // after the 240 stored ones.
        ids.AddRange(rig.Track(10));
        rig.Initialize();

        // The flush interval is one second, so nothing may go out just before it ends.
        rig.Advance(0.99);
        Assert.Empty(rig.Batches);
        rig.Advance(60);

        Assert.Equal([100, 100, 50], rig.Batches.Select(batch => batch.Count));
        Assert.Equal(ids, rig.Delivered);
        Assert.Equal([1000, 1000, 1000], rig.WaitedMilliseconds[^3..]);
        Assert.Equal("""{"version":1,"tail":250,"next":250}""", rig.Records["events.meta"]);
        Assert.Equal(["device", "events.meta", "identity", "installation-credential", "recovery"], rig.Records.Keys.Order());
        Assert.Empty(rig.Errors);
    }

    /// <summary>
    /// An initialized client stores each event at once, so dropping number 0 moves tail to 1.
    /// Before initialization the events wait in memory and the oldest is dropped before it gets a
    /// number, so the three survivors become 0 to 2.
    /// </summary>
    [Theory]
    [InlineData(true, """{"version":1,"tail":1,"next":4}""")]
    [InlineData(false, """{"version":1,"tail":0,"next":3}""")]
    public void A_full_queue_drops_its_oldest_event(bool isInitialized, string meta)
    {
        using var rig = new ClientRig(options => options with { MaximumQueuedEvents = 3 });
        if (isInitialized)
            rig.Initialize();

        List<string?> ids = rig.Track(4);
        // Four records are the metadata and three events.
        Assert.Equal(isInitialized ? 4 : 0, rig.Records.Count);
        rig.Initialize();
        Assert.Equal(meta, rig.Records["events.meta"]);
        rig.Advance(1);

        Assert.Equal(ids[1..], rig.Delivered);
        Assert.Equal(
            ("ERR_SDK_QUEUE_FULL", "Event queue reached 3; dropped 1 oldest event(s)"), (rig.Errors.Single().Code, rig.Errors[0].Message));
        // A client that never identified sends its events without a token.
        Assert.DoesNotContain("Authorization", rig.Requests.Single().Headers);
    }

    /// <summary>
    /// Each case breaks one thing in the stored JSON: an unknown schema version, a missing or
    /// mistyped player, a time without its zone, a nested property, or a cut-off end.
    /// </summary>
    [Theory]
    [InlineData("\"schema_version\":1", "\"schema_version\":2")]
    [InlineData("\"player_id\":null,", "")]
    [InlineData("\"player_id\":null", "\"player_id\":7")]
    [InlineData(".000Z", ".000")]
    [InlineData("\"props\":{}", "\"props\":{\"a\":[]}")]
    [InlineData("}}", "}")]
    public void A_damaged_event_is_dropped_and_its_neighbours_arrive(string sound, string damaged)
    {
        using var rig = new ClientRig();
        rig.Initialize();
        List<string?> ids = rig.Track(3);
        // Changed behind the client's back. The restart is needed because only a new client reads
        // the stored text again.
        rig.Records["events.1"] = rig.Records["events.1"].Replace(sound, damaged);

        rig.Restart();
        rig.Await(rig.Client.FlushAsync());

        Assert.Equal([ids[0], ids[2]], rig.Delivered);
        Assert.Equal(["Ignored corrupt queued event 1"], rig.Reports);
        Assert.DoesNotContain("events.1", rig.Records);
    }

    [Theory]
    [InlineData("events.meta", """{"version":1,"tail":0,"next":40001}""", "event queue metadata")]
    [InlineData("events.meta", """{"version":1,"tail":3,"next":2}""", "event queue metadata")]
    [InlineData("device", "دستگاه", "persisted device identity")]
    [InlineData("identity", """{"version":1,"player_id":"7","token":"t","expires_at":"2027-01-01T00:00:00Z","device_id":"d"}""",
        "persisted player identity")]
    [InlineData("config", """{"version":1,"etag":"abc","body":"{}"}""", "persisted config")]
    [InlineData("market-country", "ir", "persisted market country")]
    [InlineData("recovery", """{"version":1,"failures":-1,"next_attempt_at":"2026-01-01T00:00:00.000Z"}""", "persisted recovery state")]
    public void A_record_that_cannot_be_trusted_is_reported_and_removed(string key, string value, string what)
    {
        using var rig = new ClientRig();
        rig.Records[key] = value;

        rig.Initialize();

        Assert.Equal([$"Ignored corrupt {what}"], rig.Reports);
        // The bad record is deleted, and initialization alone writes nothing in its place.
        Assert.Empty(rig.Records);
    }

    [Fact]
    public void Neither_a_broken_disk_nor_a_broken_listener_stops_delivery()
    {
        // The throwing listener comes first in the combined delegate. Invoking the delegate as a
        // whole would stop there, so the reports arrive only if the client calls each listener
        // separately.
        using var rig = new ClientRig(
            options => options with { ErrorListener = (_ => throw new InvalidOperationException()) + options.ErrorListener });
        rig.FailsToWrite = _ => true;
        rig.Initialize();

        List<string?> ids = rig.Track(1);
        Assert.Equal(["Unable to persist SDK state", "Unable to persist SDK state"], rig.Reports);
        rig.Advance(1);

        // The event was never stored, so delivery has to work from memory.
        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void A_batch_is_filled_to_a_mebibyte_and_not_a_byte_further()
    {
        // Returns the size in bytes of the one batch sent. The 127 large events hold 8000 bytes of
        // text each, because the letter takes two bytes in UTF-8, and each padding character of
        // the last event adds exactly one byte. The batch size of 500 keeps the count from being
        // the limit.
        int BodyLength(int padding, int expectedEvents)
        {
            using var rig = new ClientRig(options => options with { BatchSize = 500 });
            for (int i = 0; i < 127; i++)
                rig.Client.Track("big", new JsonMap { ["a"] = new string('ب', 4000) });
            rig.Client.Track("last", new JsonMap { ["a"] = new string('x', padding) });
            Assert.Equal(new FlushResult(expectedEvents, 0, 128 - expectedEvents), rig.Await(rig.Client.FlushAsync()));
            return rig.Requests.Single().Body!.Length;
        }

        // The bytes left over with no padding are the padding that fills the body exactly. One
        // more pushes the last event out, and it stays queued.
        int room = 1_048_576 - BodyLength(0, expectedEvents: 128);

        Assert.Equal(1_048_576, BodyLength(room, expectedEvents: 128));
        BodyLength(room + 1, expectedEvents: 127);
    }

    [Fact]
    public void Events_from_many_threads_are_all_stored_once()
    {
        using var rig = new ClientRig();
        rig.Initialize();

        List<string?>[] ids = [.. Enumerable.Range(0, 4).AsParallel().WithDegreeOfParallelism(4).Select(_ => rig.Track(500))];

        // The threads interleave, so both sides are sorted. Numbers 0 to 1999 must all exist and
        // together hold each id once.
        Assert.Equal(
            ids.SelectMany(list => list).Order(),
            Enumerable.Range(0, 2000).Select(
                sequence => (string?)NorvekJson.DeserializeObject(rig.Records[$"events.{sequence}"])["event_id"]).Order());
    }
}
