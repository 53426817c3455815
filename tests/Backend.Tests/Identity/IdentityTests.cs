/*
 * Checks how a device signs in, keeps its secret and hands its queue over to an identity. The
 * client stores the secret before it sends it, so a lost or unusable answer can be followed by the
 * same sign-in. While a sign-in is open, called a hand-off here, later calls join it or line up
 * behind it, and newly tracked events wait for its outcome. The tests hold the sign-in's answer
 * open, act in the meantime, then release, refuse or cancel it and inspect the requests and
 * records.
 */
using System.Text;
using Quorvanta.Backend.Identity;
using static Quorvanta.Backend.Tests.ClientRig;

namespace Quorvanta.Backend.Tests.Identity;

public sealed class IdentityTests
{
    private const string Credentials = "installation-credential";
    /// <summary>
    /// Two different secrets in valid form, so that a test can tell which one was sent or stored.
    /// </summary>
    private const string Current = "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA";
    private const string Pending = "__________________________________________8";

    [Fact]
    public void A_device_stays_one_player_and_signs_in_again_only_when_its_token_runs_out()
    {
        using var rig = new ClientRig();
        var answer = rig.Hold();
        Task<PlayerIdentity> first = rig.Client.IdentifyAsync();
        Task<PlayerIdentity> joined = rig.Client.IdentifyAsync();
        // Runs posted work only. Two callers must have caused a single request by now.
        rig.Advance(0);
        (object? device, object? secret) = (rig.SignIns.Single()["device_id"], rig.SignIns[0]["installation_secret"]);
        Assert.Equal($$"""{"device_id":"{{device}}","installation_secret":"{{secret}}"}""", Encoding.UTF8.GetString(rig.Requests[0].Body!));
        // The answer is still held, so this shows that the secret is stored before the backend
        // replies.
        Assert.Equal(
            $$"""{"version":2,"credentials":[{"version":1,"device_id":"{{device}}","current_secret":"{{secret}}"}]}""",
            rig.Records[Credentials]);

        answer.SetResult(null);
        PlayerIdentity player = rig.Await(first);
        Assert.Same(player, rig.Await(joined));
        Assert.Equal(
            $$"""{"version":1,"player_id":"{{player.PlayerId}}","token":"{{player.Token}}","expires_at":"2026-07-16T12:00:00.000Z","device_id":"{{device}}"}""",
            rig.Records["identity"]);

        rig.Restart();
        // A token counts as run out when 60 seconds are left. At 61 seconds the stored one is used
        // again; one second later a new sign-in brings another token for the same player.
        rig.Time.SetUtcNow(player.ExpiresAt.AddSeconds(-61));
        Assert.Equal(player.Token, rig.Identify().Token);
        rig.Advance(1);
        PlayerIdentity renewed = rig.Identify();
        Assert.NotEqual(player.Token, renewed.Token);
        Assert.Equal(player.PlayerId, renewed.PlayerId);
    }

    /// <summary>
    /// The unusable answers are malformed JSON, a bad player id, an empty token, an expiry with an
    /// offset in place of Z, and an expiry equal to the current moment, which already counts as
    /// expired. A null message stands for the text that the last four share.
    /// </summary>
    [Theory]
    [InlineData("<html>", "identify returned malformed JSON")]
    [InlineData("""{"player_id":"7","token":"t","expires_at":"2027-01-01T00:00:00Z"}""", null)]
    [InlineData("""{"player_id":"0123456789ABCDEF0123456789ABCDEF","token":"","expires_at":"2027-01-01T00:00:00Z"}""", null)]
    [InlineData("""{"player_id":"0123456789ABCDEF0123456789ABCDEF","token":"t","expires_at":"2027-01-01T00:00:00+00:00"}""", null)]
    [InlineData("""{"player_id":"0123456789ABCDEF0123456789ABCDEF","token":"t","expires_at":"2026-07-15T12:00:00Z"}""", null)]
    public void After_an_unusable_answer_the_next_start_presents_the_same_device_and_secret(string body, string? message)
    {
        using var rig = new ClientRig();
        rig.Answer(200, body);
        Assert.Equal(message ?? "identify returned an invalid or expired identity",
            rig.Fails<NorvekProtocolError>(rig.Client.IdentifyAsync()).Message);

        rig.Restart();
        rig.Identify();

        // The whole bodies are equal, so the second client took both the device id and the secret
        // from storage.
        Assert.Equal(rig.SignIns[0], rig.SignIns[1]);
    }

    [Fact]
    public void A_secret_that_could_not_be_stored_is_never_sent()
    {
        // Only the credential record fails to write; the other records still work.
        using var rig = new ClientRig { FailsToWrite = key => key == Credentials };

        var error = rig.Fails<NorvekStorageError>(rig.Client.IdentifyAsync("desk"));

        Assert.Equal("Unable to persist installation credential; identity request was not sent", error.Message);
        // The caller and the listener receive the same exception object.
        Assert.Same(error, rig.Errors.Single());
        Assert.Empty(rig.Requests);
        rig.FailsToWrite = _ => false;
        rig.Identify("desk");
        Assert.Contains((string)rig.SignIns[0]["installation_secret"]!, rig.Records[Credentials]);
    }

    /// <summary>
    /// Other damaged records are removed, but this one blocks the sign-in and stays as it was,
    /// since replacing it would lose the secret that the device signs in with. Among the cases are
    /// a device listed twice, secrets with a wrong character, and a pending secret equal to the
    /// current one. The version 1 record fails only because no "device" record says whom it belongs
    /// to.
    /// </summary>
    [Theory]
    [InlineData("unreadable", "The disk is broken.")]
    [InlineData("{}", "Invalid installation credential record")]
    [InlineData("""{"version":3}""", "Unsupported installation credential version")]
    [InlineData($$"""{"version":1,"current_secret":"{{Current}}"}""", "Legacy installation credential has no device binding")]
    [InlineData("""{"version":2,"credentials":[]}""", "Invalid installation credential set")]
    [InlineData($$"""{"version":2,"credentials":[{"version":1,"device_id":"a","current_secret":"{{Current}}"},{"device_id":"a"}]}""",
        "Invalid installation credential device binding")]
    [InlineData("""{"version":2,"credentials":[{"version":1,"device_id":"a","current_secret":"AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAB"}]}""",
        "Invalid installation credential entry")]
    [InlineData("""{"version":2,"credentials":[{"version":1,"device_id":"a","current_secret":"AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA+A"}]}""",
        "Invalid installation credential entry")]
    [InlineData($$"""{"version":2,"credentials":[{"version":1,"device_id":"a","current_secret":"{{Current}}","pending_secret":"{{Current}}","pending_mode":"recovery-first"}]}""",
        "Invalid installation credential entry")]
    public void Credentials_that_cannot_be_read_block_the_sign_in_and_stay_stored(string record, string cause)
    {
        // The word "unreadable" is a switch that makes the read itself throw.
        using var rig = new ClientRig { FailsToRead = key => key == Credentials && record == "unreadable" };
        rig.Records[Credentials] = record;

        var error = rig.Fails<NorvekStorageError>(rig.Client.IdentifyAsync());

        Assert.Equal("Installation credential is unavailable; identity authentication was not sent", error.Message);
        Assert.Equal(
            ("Ignored corrupt persisted installation credential", cause), (rig.Errors[^1].Message, rig.Errors[^1].InnerException?.Message));
        Assert.Equal(record, rig.Records[Credentials]);
        Assert.Empty(rig.Requests);
    }

    /// <summary>
    /// If the pending secret works, it becomes the current one. If it is refused as an invalid key,
    /// the current secret is tried and the pending one is kept in another mode. After any other
    /// refusal, such as the tenant mismatch here, the sign-in fails and the record keeps its mode.
    /// </summary>
    [Theory]
    [InlineData(null, new[] { Pending }, $"\"current_secret\":\"{Pending}\"}}]}}")]
    [InlineData("ERR_AUTH_INVALID_KEY", new[] { Pending, Current },
        $"\"{Current}\",\"pending_secret\":\"{Pending}\",\"pending_mode\":\"otp-retry-only\"}}]}}")]
    [InlineData("ERR_AUTH_TENANT_MISMATCH", new[] { Pending }, "\"pending_mode\":\"recovery-first\"}")]
    public void A_pending_secret_is_tried_first_and_the_current_one_only_when_it_is_invalid(
        string? refusal, string[] sent, string storedEnd)
    {
        using var rig = new ClientRig();
        rig.Records["device"] = "desk";
        // This identity is valid until 2030, yet a sign-in follows, because the pending secret has
        // to be settled first.
        rig.Records["identity"] =
            $$"""{"version":1,"player_id":"{{Guid.Empty}}","token":"fresh","expires_at":"2030-01-01T00:00:00Z","device_id":"desk"}""";
        // The old record form names no device. It can be read here because the "device" record
        // supplies one.
        rig.Records[Credentials] =
            $$"""{"version":1,"current_secret":"{{Current}}","pending_secret":"{{Pending}}","pending_mode":"recovery-first"}""";
        // Only the first sign-in is refused. A second one reaches the backend and succeeds.
        if (refusal is not null)
            rig.Answer(401, Envelope(refusal));

        Exception? failure = Record.Exception(() => rig.Identify());

        Assert.Equal(refusal == "ERR_AUTH_TENANT_MISMATCH", failure is not null);
        Assert.Equal(sent, rig.SignIns.Select(body => body["installation_secret"]));
        Assert.EndsWith(storedEnd, rig.Records[Credentials]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Events_tracked_during_a_hand_off_share_its_fate(bool succeeds)
    {
        using var rig = new ClientRig();
        rig.Initialize();
        var answer = rig.Hold();
        Task identify = rig.Client.IdentifyAsync();
        List<string?> ids = rig.Track(2);
        Task flush = rig.Client.FlushAsync();
        rig.Advance(0.5);
        // While the hand-off is open the events are neither stored nor sent, and the flush waits
        // with them.
        Assert.DoesNotContain("events.0", rig.Records);
        Assert.Empty(rig.Batches);

        // Catches the batch that would follow a successful sign-in, so that the events can be
        // examined while they are still stored.
        rig.Hold();
        answer.SetResult(succeeds ? null : new(403, null, null));

        if (succeeds)
        {
            rig.Await(identify);
            // The events were tracked before the player was known, and they keep that state when
            // they are stored.
            Assert.Contains("\"player_id\":null", rig.Records["events.1"]);
            // Disposing the old client ends its held batch. The new client then delivers the
            // events from storage.
            rig.Restart();
            rig.Await(rig.Client.FlushAsync());
            Assert.Equal(ids, rig.Delivered);
        }
        else
        {
            // The flush fails with the very exception of the hand-off it waited for.
            Assert.Same(rig.Fails<NorvekError>(identify), rig.Fails<NorvekError>(flush));
            Assert.Equal(["Discarded 2 event(s) because their identity handoff failed"], rig.Reports);
            // The discarded events still used up their numbers, so tail and next both stand at 2.
            Assert.Equal("""{"version":1,"tail":2,"next":2}""", rig.Records["events.meta"]);
        }
    }

    [Fact]
    public void Cancelling_ends_the_hand_off_for_its_maker_but_only_the_wait_for_a_joiner()
    {
        using var rig = new ClientRig();
        using CancellationTokenSource maker = new(), impatient = new();
        rig.Initialize();
        rig.Hold();
        Task making = rig.Client.IdentifyAsync("desk", maker.Token);
        Task leaving = rig.Client.IdentifyAsync("desk", impatient.Token);
        // Joins without naming a device or passing a token, so it depends wholly on the maker.
        Task staying = rig.Client.IdentifyAsync();

        // A joiner gives up only its own wait, and the request goes on.
        impatient.Cancel();
        rig.Fails<OperationCanceledException>(leaving);
        Assert.False(making.IsCompleted);
        maker.Cancel();

        rig.Fails<OperationCanceledException>(making);
        // This caller cancelled nothing, so it gets an SDK error and not a cancellation.
        NorvekError error = rig.Fails<NorvekError>(staying);
        Assert.Equal(("ERR_SDK_NOT_IDENTIFIED", "Anonymous identity handoff was canceled"), (error.Code, error.Message));
    }

    [Fact]
    public void A_hand_off_that_winds_down_after_disposal_leaves_the_next_clients_queue_alone()
    {
        using var rig = new ClientRig();
        rig.Initialize();
        var slowToAbort = new TaskCompletionSource<NorvekHttpResponse?>();
        // The answer ignores its token, unlike one from Hold, so the request is still open after
        // its client has been disposed.
        rig.Script(_ => slowToAbort.Task, times: 1);
        Task abandoned = rig.Client.IdentifyAsync("desk");
        rig.Track(1);
        rig.Restart();
        rig.Identify();
        List<string?> ids = rig.Track(2);

        // The old hand-off ends only now, when the records belong to another client. Discarding
        // its own event must not touch them.
        slowToAbort.SetCanceled();
        rig.Fails<OperationCanceledException>(abandoned);
        // The restart makes the last client read the queue from storage, where any damage by the
        // old hand-off would show. The event tracked with the abandoned hand-off never arrives.
        rig.Restart();
        rig.Identify();
        rig.Advance(1);

        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void Hand_offs_run_in_order_and_a_flush_goes_by_the_newest()
    {
        using var rig = new ClientRig();
        rig.Initialize();
        var answer = rig.Hold();
        _ = rig.Client.IdentifyAsync("x");
        // Asked for while "x" is the newest hand-off, but it must not fail with it, because "y"
        // follows before the answer comes.
        Task flush = rig.Client.FlushAsync();
        _ = rig.Client.IdentifyAsync("y");
        List<string?> ids = rig.Track(1);
        // The sign-in for "y" waits until the one for "x" has ended.
        Assert.Single(rig.SignIns);

        answer.SetResult(new(403, null, null));
        rig.Await(flush);

        Assert.Equal("y", rig.Client.DeviceId);
        Assert.Equal(ids, rig.Delivered);
    }

    [Fact]
    public void Another_device_id_needs_an_empty_queue_and_begins_a_session()
    {
        using var rig = new ClientRig();
        rig.Identify("y");
        rig.Track(1);
        // The same device id is accepted with events in the queue and does not begin a new
        // session.
        rig.Identify("y");
        rig.Track(1);
        Assert.Equal(
            "deviceId must be 1-128 printable ASCII characters", rig.Fails<NorvekValidationError>(rig.Client.IdentifyAsync("")).Message);
        Assert.Equal(
            "Cannot switch deviceId while queued events remain; flush them first",
            rig.Fails<NorvekValidationError>(rig.Client.IdentifyAsync("Z")).Message);

        // This second empties the queue, after which the switch to "Z" is allowed. The third event
        // falls into a new session, which gives the counts 2 and 1.
        rig.Advance(1);
        rig.Identify("Z");
        rig.Track(1);
        rig.Advance(1);

        Assert.Equal([2, 1], rig.Batches.SelectMany(batch => batch).CountBy(item => item["session_id"]!).Select(session => session.Value));
        // The credentials of both devices are kept, with the entry for "Z" ahead of the one for
        // "y".
        Assert.Matches("\"Z\".*\"y\"", rig.Records[Credentials]);
    }
}
