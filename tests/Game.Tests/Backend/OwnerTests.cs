/*
 * Checks the shared owner of the Norvek client: who holds it, how it changes from one player id to
 * another, and how its records rest on disk. Tests switch the backend on through SwitchOn, acquire
 * the owner, identify a player and track events, then read what the fake events endpoint received.
 * An id change first flushes the queue under the old player, so most cases arrange a queue and
 * then make that flush long, failing, contended or cut short.
 */
using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Quorvanta.Backend.Errors;
using Quorvanta.Core.Backend;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Backend;

namespace Quorvanta.Game.Tests.Backend;

public sealed class OwnerTests
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    [Fact]
    public void Consumers_share_one_client_until_the_last_lets_go()
    {
        using var game = HeadlessGame.StartEmpty();
        // With the backend switched off there are no settings at all, which is why SwitchOn can
        // assert a result only after enabling it.
        Assert.Null(NorvekClientSettings.Load(game.App.Settings));
        NorvekClientSettings settings = SwitchOn(game);
        Assert.Equal(
            "Norvek client settings are incomplete or invalid.",
            Assert.Throws<InvalidOperationException>(
                () => NorvekClientOwner.Acquire(settings with { PublishableKey = "sk_secret" })).Message);
        // This key passes the owner's own check and is turned down further in, hence the other
        // exception type.
        Assert.Throws<NorvekValidationError>(() => NorvekClientOwner.Acquire(settings with { PublishableKey = "pk_short" }));

        INorvekClientOwner owner = NorvekClientOwner.Acquire(settings with { MaximumQueuedEvents = 60_000 });
        // Settings are compared by effect, not literally: 60,000 and 50,000 queued events count as
        // equal, and so do the padded country and the blank store. The plain settings below differ
        // in their queue limit and are refused.
        Assert.Same(owner, NorvekClientOwner.Acquire(settings with { MaximumQueuedEvents = 50_000, MarketCountry = " ir ", Store = " " }));
        Assert.Equal(
            "All Norvek consumers must use the same client settings asset.",
            Assert.Throws<InvalidOperationException>(() => NorvekClientOwner.Acquire(settings)).Message);

        // Two acquisitions succeeded, so the first release leaves one holder and the owner still
        // answers. The refused calls above must not have counted as holders.
        owner.Release();
        Assert.Null(owner.Track("not_identified"));
        Assert.True(owner.FlushAsync().IsCompletedSuccessfully);
        owner.Release();
        Assert.Equal("NorvekClientOwner", Assert.Throws<ObjectDisposedException>(() => owner.Track("too_late")).ObjectName);
        // After the last release Track throws at once, while FlushAsync hands its failure back in
        // the task.
        Assert.True(owner.FlushAsync().IsFaulted);

        INorvekClientOwner next = NorvekClientOwner.Acquire(settings);
        // A surplus release of the ended owner must not take the new one away from its holder.
        owner.Release();
        game.Await(next.InitializeAsync());
        Assert.True(next.IsInitialized);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_whole_queue_goes_out_as_the_old_player_before_the_id_changes(bool restarts)
    {
        using var game = HeadlessGame.StartEmpty();
        INorvekClientOwner owner = NorvekClientOwner.Acquire(SwitchOn(game));
        // A blank id signs in without a user id, as null does.
        game.Await(owner.IdentifyAsync(" "));
        for (int i = 0; i < 250; i++)
            owner.Track("word_found");
        // Letting go and acquiring again makes the 250 events come back from storage instead of
        // memory.
        if (restarts)
        {
            owner.Release();
            owner = NorvekClientOwner.Acquire(SwitchOn(game));
        }

        Task handoff = owner.IdentifyAsync(" A1B2 ");
        // The id is trimmed before it is compared, so this call joins the change under way and
        // gets the same task. A different id is refused at once, by an exception and not by a
        // failed task.
        Assert.Same(handoff, owner.IdentifyAsync("A1B2"));
        Assert.Throws<InvalidOperationException>(() => { _ = owner.IdentifyAsync("C3D4"); });
        game.Await(handoff);
        owner.Track("word_found");
        game.Advance(2.5);

        Assert.Equal("A1B2", owner.IdentifiedUserId);
        Assert.True(owner.IdentifyAsync(null).IsCompletedSuccessfully);
        // Groups come in order of first arrival: 250 events for the old player, then the one
        // tracked after the change.
        Assert.Equal([250, 1], Received(game).CountBy(item => (string)item["player_id"]!).Select(player => player.Value));
    }

    [Fact]
    public void A_failed_flush_keeps_the_old_identity_and_a_later_try_succeeds()
    {
        using var game = HeadlessGame.StartEmpty();
        INorvekClientOwner owner = NorvekClientOwner.Acquire(SwitchOn(game));
        List<string> reports = [];
        // The first listener throws to show that the second is still called.
        owner.Error += _ => throw new InvalidOperationException();
        owner.Error += error => reports.Add(error.Code);
        game.Await(owner.IdentifyAsync(null));
        owner.Track("word_found");
        owner.Track("?");
        game.Machine.Network.Answer("/v1/events", status: 400);

        Assert.Throws<NorvekProtocolError>(() => game.Await(owner.IdentifyAsync("A1B2")));
        Assert.Equal((true, null), (owner.IsIdentified, owner.IdentifiedUserId));
        // Only the invalid event name reaches the listeners; the failed flush is reported through
        // the task.
        Assert.Equal(["ERR_SDK_VALIDATION"], reports);

        game.Machine.Network.ClearScripts();
        game.Await(owner.IdentifyAsync("A1B2"));
        // The event refused with a 400 stayed queued and arrives once on the second try.
        Assert.Single(Received(game));
    }

    [Fact]
    public void A_long_queue_is_drained_over_many_frames_and_side_by_side_with_background_delivery()
    {
        using var game = HeadlessGame.StartEmpty();
        INorvekClientOwner owner = NorvekClientOwner.Acquire(SwitchOn(game));
        game.Await(owner.IdentifyAsync(null));
        List<string?> ids = [.. Enumerable.Range(0, 2000).Select(_ => owner.Track("word_found"))];
        game.Advance(0.9);

        Task handoff = owner.IdentifyAsync("A1B2");
        // The call itself may not drain the queue: at most 100 of the 2000 events may have arrived
        // before frames go on.
        Assert.InRange(Received(game).Count, 0, 100);
        game.Await(handoff, mostSeconds: 1);

        // Equal lists prove that background delivery and the change of id neither repeat, lose nor
        // reorder an event.
        Assert.Equal(ids, Received(game).Select(item => (string?)item["event_id"]));
    }

    [Fact]
    public void A_listener_may_ask_the_owner_while_another_thread_changes_the_id()
    {
        using var game = HeadlessGame.StartEmpty();
        // With room for one event, the second Track below overflows the queue and raises the
        // error.
        INorvekClientOwner owner = NorvekClientOwner.Acquire(SwitchOn(game) with { MaximumQueuedEvents = 1 });
        game.Await(owner.IdentifyAsync(null));
        Task handoff = Task.CompletedTask;
        var changing = new Thread(() => handoff = owner.IdentifyAsync("A1B2"));
        bool wasAnswered = false;
        owner.Error += _ =>
        {
            // A full queue is reported with the client's lock held. A third thread asks, so that a deadlock cannot hang the test.
            changing.Start();
            // Waits until the changing thread is blocked. If it held the owner's lock while
            // waiting for the client's, the question on the next line would get no answer within
            // Patience.
            SpinWait.SpinUntil(() => changing.ThreadState.HasFlag(ThreadState.WaitSleepJoin), Patience);
            wasAnswered = Task.Factory.StartNew(() => owner.IsIdentified, TaskCreationOptions.LongRunning).Wait(Patience);
        };

        owner.Track("word_found");
        owner.Track("word_found");
        // The join guarantees that handoff has been assigned by the other thread before it is
        // read.
        changing.Join();
        game.Await(handoff, realTime: true);

        Assert.True(wasAnswered);
        Assert.Equal("A1B2", owner.IdentifiedUserId);
    }

    [Fact]
    public void A_kill_right_after_the_sign_in_left_does_not_lock_the_user_out()
    {
        using var machine = new TestMachine();
        var disk = (MemoryMedium)machine.Medium;
        var watcher = new DiskWatcher(machine.Services.Endpoint<SignInEndpoint>(), disk);
        machine.Services.Override(watcher);
        using (var killed = HeadlessGame.StartEmpty(machine))
            killed.Await(NorvekClientOwner.Acquire(SwitchOn(killed)).IdentifyAsync("A1B2"));
        // Puts the disk back to the moment the sign-in request arrived, as if the game had died
        // before it could store anything from the answer. The next game must still be able to sign
        // in as the same user.
        disk.Rows.Clear();
        foreach ((RowKey key, object value) in watcher.RowsAtSignIn)
            disk.Rows[key] = value;

        using var game = HeadlessGame.StartEmpty(machine);
        INorvekClientOwner owner = NorvekClientOwner.Acquire(SwitchOn(game));
        game.Await(owner.IdentifyAsync("A1B2"));

        Assert.True(owner.IsIdentified);
    }

    [Fact]
    public void Records_rest_encrypted_and_a_damaged_one_is_not_taken_for_absent()
    {
        using var machine = new TestMachine();
        var disk = (MemoryMedium)machine.Medium;
        using (var game = HeadlessGame.StartEmpty(machine))
        {
            var storage = new PreferencesNorvekStorage(game.App.Store);
            Assert.Null(storage.GetString("record"));
            game.App.Store.Plain.SetString("record", "left in the clear");
            Assert.Equal("left in the clear", storage.GetString("record"));
            storage.SetString("record", "");
            Assert.Equal("", storage.GetString("record"));
            game.Frame();
        }

        // One row of bytes is left, so the write also replaced the record in the clear. Flipping a
        // bit in the stored array itself must make the read throw; returning null would pass the
        // damage off as a missing record.
        Assert.IsType<byte[]>(Assert.Single(disk.Rows).Value)[0] ^= 1;

        using var restarted = HeadlessGame.StartEmpty(machine);
        Assert.ThrowsAny<CryptographicException>(() => new PreferencesNorvekStorage(restarted.App.Store).GetString("record"));
    }

    private static NorvekClientSettings SwitchOn(HeadlessGame game) =>
        NorvekClientSettings.Load(game.App.Settings.With("Backend.Enabled", "true"))!;

    private static IReadOnlyList<JsonNode> Received(HeadlessGame game) => game.Machine.Services.Endpoint<EventsEndpoint>().Received;

    private sealed class DiskWatcher(SignInEndpoint signIn, MemoryMedium disk) : IEndpoint
    {
        public Route Route => signIn.Route;
        public Dictionary<RowKey, object> RowsAtSignIn { get; private set; } = [];

        public ServiceResponse Answer(ServiceRequest request)
        {
            // Takes a copy, because the game goes on changing the rows. A later sign-in replaces
            // an earlier snapshot.
            RowsAtSignIn = new(disk.Rows);
            return signIn.Answer(request);
        }
    }
}
