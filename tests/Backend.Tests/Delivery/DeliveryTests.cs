/*
 * Checks how the client sends events and what it does when sending fails: repeats within one
 * request, the longer back-off between background attempts, refused batches, and renewal of an
 * expired token. Each test builds a ClientRig, usually signs in first so that scripted answers
 * fall to later requests, then moves the fake clock and compares the logged requests and waits
 * with what the backend counted. The order of scripted answers matters, because sign-ins and
 * batches draw from the same script.
 */
using Quorvanta.Backend.Delivery;
using static Quorvanta.Backend.Tests.ClientRig;

namespace Quorvanta.Backend.Tests.Delivery;

public sealed class DeliveryTests
{
    /// <summary>
    /// Six attempts leave five waits, which double from 500 ms. Jitter scales them by 0.8 + 0.4 ×
    /// chance: chance 0 gives 400 and chance 0.75 gives 550. A Retry-After of 3 replaces the
    /// schedule, even the fifth wait that would be 6400, and one of 30 is cut to 8000. The value
    /// 1.5 has no effect on the waits. A 404 is not repeated at all.
    /// </summary>
    [Theory]
    [InlineData(503, null, 0.5, new double[] { 500, 1000, 2000, 4000, 8000 })]
    [InlineData(408, null, 0.0, new double[] { 400, 800, 1600, 3200, 6400 })]
    [InlineData(425, "1.5", 0.75, new double[] { 550, 1100, 2200, 4400, 8800 })]
    [InlineData(429, "3", 0.0, new double[] { 3000, 3000, 3000, 3000, 3000 })]
    [InlineData(503, "30", 0.0, new double[] { 8000, 8000, 8000, 8000, 8000 })]
    [InlineData(404, null, 0.5, new double[0])]
    public void A_request_is_repeated_as_its_answer_deserves(int status, string? retryAfter, double chance, double[] waits)
    {
        using var rig = new ClientRig(options => options with { MaximumAttempts = 6 }) { Chance = chance };
        rig.Answer(status, Envelope("BUSY"), times: 6, retryAfter);

        Assert.Equal(status, rig.Fails<NorvekApiError>(rig.Client.IdentifyAsync()).HttpStatus);

        Assert.Equal(waits, rig.WaitedMilliseconds);
        Assert.Equal(waits.Length + 1, rig.Requests.Count);
    }

    /// <summary>
    /// The batch holds two events, so the valid rejection indexes are 0 and 1, each at most once,
    /// and accepted plus rejected must make 2. An answer that breaks this removes nothing from the
    /// queue. Errors about the content of a 200 answer carry HTTP status 0.
    /// </summary>
    [Theory]
    [InlineData(400, """{"error":{"code":"ERR_VALIDATION","message":"x"}}""", "NorvekValidationError 400 x")]
    [InlineData(403, """{"error":{"code":"ERR_AUTH_TENANT_MISMATCH","message":"x"}}""", "NorvekAuthError 403 x")]
    [InlineData(
        409, """{"error":{"code":"CONFLICT","message":7}}""", "NorvekProtocolError 409 track/flush returned an invalid error envelope")]
    [InlineData(404, "<html>", "NorvekProtocolError 404 track/flush failed with HTTP 404 and malformed JSON")]
    [InlineData(200, "[]", "NorvekProtocolError 0 track/flush returned malformed JSON")]
    [InlineData(200, """{"accepted":2.5,"rejected":[]}""", "NorvekProtocolError 0 track/flush returned an invalid ingest result")]
    [InlineData(200, """{"accepted":1,"rejected":[{"index":2,"code":"X"}]}""",
        "NorvekProtocolError 0 track/flush returned invalid rejection metadata")]
    [InlineData(200, """{"accepted":0,"rejected":[{"index":1,"code":"X"},{"index":1,"code":"X"}]}""",
        "NorvekProtocolError 0 track/flush returned invalid rejection metadata")]
    [InlineData(200, """{"accepted":1,"rejected":[]}""", "NorvekProtocolError 0 track/flush result does not account for the batch")]
    public void A_batch_refused_as_a_whole_stays_queued_until_the_next_event(int status, string body, string error)
    {
        using var rig = new ClientRig();
        rig.Identify();
        List<string?> ids = rig.Track(2);
        // Scripted after the sign-in, so that the batch receives it.
        rig.Answer(status, body);

        NorvekError failure = rig.Fails<NorvekError>(rig.Client.FlushAsync());
        // Ten minutes bring no second batch: after such a refusal time alone does not start
        // another attempt. The next tracked event does, and all three events then go out in order.
        rig.Advance(600);

        Assert.Equal(error, $"{failure.GetType().Name} {failure.HttpStatus} {failure.Message}");
        Assert.Single(rig.Batches);
        ids.AddRange(rig.Track(1));
        rig.Advance(1);
        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void Rejected_events_leave_the_queue_and_one_tracked_in_flight_stays()
    {
        using var rig = new ClientRig();
        rig.Identify();
        rig.Track(3);
        // The flush has taken its three events by the time the fourth is tracked, so the answer
        // must settle only those three.
        var answer = rig.Hold();
        Task<FlushResult> flush = rig.Client.FlushAsync();
        List<string?> late = rig.Track(1);
        // A count written as 2.0 passes as an integer. Two accepted, one rejected and the late
        // event remaining give FlushResult(2, 1, 1). The backend never saw this batch, so it
        // counts only the late event.
        answer.SetResult(new(200, null, """{"accepted":2.0,"rejected":[{"index":1,"code":"ERR_SCHEMA"}]}"""u8.ToArray()));

        Assert.Equal(new FlushResult(2, 1, 1), rig.Await(flush));
        Assert.Equal(("ERR_SCHEMA", "Server rejected queued event at batch index 1"), (rig.Errors.Single().Code, rig.Errors[0].Message));
        rig.Advance(1);
        Assert.Equal(late, rig.Delivered);
    }

    [Fact]
    public void Flushes_take_turns_and_a_cancelled_one_changes_nothing()
    {
        // The long interval keeps background delivery from sending a batch of its own during the
        // test.
        using var rig = new ClientRig(options => options with { FlushInterval = TimeSpan.FromHours(1) });
        rig.Identify();
        List<string?> ids = rig.Track(150);
        // Nobody sets this result, so only the cancellation can end the first flush.
        rig.Hold();
        using var cancel = new CancellationTokenSource();
        Task first = rig.Client.FlushAsync(cancel.Token);
        Task<FlushResult> second = rig.Client.FlushAsync();
        Assert.Single(rig.Batches);

        cancel.Cancel();

        rig.Fails<OperationCanceledException>(first);
        // The second flush starts again from the oldest event. One flush sends one batch, here 100
        // of the 150 events.
        Assert.Equal(new FlushResult(100, 0, 50), rig.Await(second));
        Assert.Equal(ids[..100], rig.Delivered);
    }

    [Fact]
    public void The_back_off_grows_to_its_cap_outlives_a_restart_and_ends_with_a_success()
    {
        // With a single attempt per request there are no waits inside a request, so each recorded
        // wait belongs to background delivery.
        using var rig = new ClientRig(options => options with { MaximumAttempts = 1 });
        rig.Identify();
        rig.Fail(new IOException("No route"), times: 11);
        List<string?> ids = rig.Track(1);

        // The first second is the flush interval. The next ten waits follow failures one to ten
        // and bring the sum to 513 seconds, when the eleventh attempt fails. Its wait would double
        // to 512 but is capped at 300, and 513 + 300 seconds after 12:00:00 is 12:13:33.
        rig.Advance(513);
        Assert.Equal([1, 1, 1, 2, 4, 8, 16, 32, 64, 128, 256, 300], rig.WaitedMilliseconds.Select(wait => wait / 1000));
        Assert.Equal("""{"version":1,"failures":11,"next_attempt_at":"2026-07-15T12:13:33.000Z"}""", rig.Records["recovery"]);
        Assert.All(rig.Errors,
            error => Assert.Equal(("Network request failed after 1 attempts", "No route"), (error.Message, error.InnerException?.Message)));

        rig.Restart();
        // The device clock now reads 11:08:33, which puts the saved time 65 minutes ahead.
        // Initialization cuts that to the cap of 300 seconds, hence 11:13:33.
        rig.ClockError = TimeSpan.FromHours(-1);
        rig.Initialize();
        Assert.Contains("11:13:33.000Z", rig.Records["recovery"]);
        rig.Advance(299);
        Assert.Empty(rig.Delivered);
        rig.Advance(1);

        Assert.Equal(ids, rig.Delivered);
        Assert.Equal("""{"version":1,"failures":0,"next_attempt_at":"0001-01-01T00:00:00.000Z"}""", rig.Records["recovery"]);
    }

    [Fact]
    public void A_cancellation_from_elsewhere_does_not_end_background_delivery()
    {
        using var rig = new ClientRig();
        rig.Identify();
        // The transport reports a cancellation that the client did not ask for. It has to count as
        // a failed attempt and not as a request to stop.
        rig.Fail(new TaskCanceledException());
        List<string?> ids = rig.Track(1);
        rig.Advance(1);
        Assert.Equal(["Background recovery deferred"], rig.Reports);

        ids.AddRange(rig.Track(1));
        rig.Advance(1);

        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void An_expired_token_costs_one_sign_in_and_one_resend()
    {
        using var rig = new ClientRig();
        rig.Identify();
        // The token lasts one day, so the backend refuses the next batch. The client then signs in
        // and sends the batch once more, which makes two of each.
        rig.Time.Advance(TimeSpan.FromDays(2));
        List<string?> ids = rig.Track(1);

        rig.Await(rig.Client.FlushAsync());
        Assert.Equal(ids, rig.Delivered);
        Assert.Equal((2, 2), (rig.SignIns.Count, rig.Batches.Count));

        rig.Track(1);
        rig.Answer(401, Envelope("ERR_AUTH_EXPIRED_TOKEN"));
        // A null result passes the sign-in to the backend, so the refresh works between two
        // refused sends. The second refusal is final: one more sign-in and two more batches, then
        // the error.
        rig.Hold().SetResult(null);
        rig.Answer(401, Envelope("ERR_AUTH_EXPIRED_TOKEN"));
        rig.Fails<NorvekAuthError>(rig.Client.FlushAsync());
        Assert.Equal((3, 4), (rig.SignIns.Count, rig.Batches.Count));
    }

    [Fact]
    public void After_a_failed_refresh_the_old_token_is_sent_again_and_asks_for_another()
    {
        using var rig = new ClientRig();
        string oldToken = rig.Identify().Token;
        rig.Time.Advance(TimeSpan.FromDays(2));
        // The backend itself refuses the batch with the expired token, and the scripted 403 then
        // meets the refresh.
        rig.Hold().SetResult(null);
        rig.Answer(403, Envelope("MAINTENANCE"));
        List<string?> ids = rig.Track(1);

        rig.Advance(1);
        Assert.DoesNotContain("identity", rig.Records);
        Assert.Contains("device", rig.Records);
        rig.Advance(1);

        // Requests 0 to 2 are the first sign-in, the refused batch and the failed refresh. The
        // stored identity is gone by then, but the old token is still sent, and its refusal leads
        // to the sign-in that works.
        Assert.Equal($"Bearer {oldToken}", rig.Requests[3].Headers["Authorization"]);
        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void Stored_events_are_tried_again_after_a_failed_hand_off_held_them_up()
    {
        using var rig = new ClientRig();
        rig.Identify();
        List<string?> ids = rig.Track(2);
        rig.Restart();
        // The stored token has expired, so identifying needs a request and the hand-off stays open
        // while the answer is held.
        rig.Time.Advance(TimeSpan.FromDays(2));
        var answer = rig.Hold();
        Task identify = rig.Client.IdentifyAsync();
        rig.Advance(5);

        // The failed hand-off counts as one failure in the recovery record, and background
        // delivery tries again a second later without a new event.
        answer.SetResult(new(403, null, null));
        rig.Fails<NorvekProtocolError>(identify);
        Assert.Contains("\"failures\":1", rig.Records["recovery"]);
        rig.Advance(1);

        Assert.Equal(ids, rig.Delivered);
    }
}
