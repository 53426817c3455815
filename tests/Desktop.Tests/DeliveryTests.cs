/*
 * Steps a Delivery through days of January 2027 on a clock that the tests move by hand, and checks
 * what it shows, opens, takes back and leaves on disk. The test class itself plays the message
 * service: the delivery calls its TryShowAsync and TakeBackAsync, and a test raises Answered in
 * the user's place. RunAsync calls StepAsync and advances the clock by the wait it returns, until
 * a given time or until null says that the work is over. Deliveries started within one test share
 * the schedule, the autostart entry and the recorded lists, so a second one stands for the next
 * session.
 */
using Quorvanta.Desktop.Notifications;
using Quorvanta.Headless;

namespace Quorvanta.Desktop.Tests;

public sealed class DeliveryTests : IDisposable, IDesktopMessages
{
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;
    /// <summary>
    /// At gives a time without a zone and the zero offset makes it UTC; the expected texts rely on
    /// the clock's local time being the same.
    /// </summary>
    private readonly MachineClock _clock = new(new DateTimeOffset(At("10 09:00"), TimeSpan.Zero));
    private readonly List<string> _shown = [];
    private readonly List<uint> _takenBack = [];
    private readonly List<string> _opened = [];
    private readonly ScheduleFile _file;
    private readonly AutostartEntry _autostart;
    private bool _isServiceDown;
    private bool _isWanted = true;

    public DeliveryTests()
    {
        (_file, _autostart) = (new ScheduleFile(_folder), new AutostartEntry(_folder, _folder));
        // The entry is there before a delivery starts, so its absence later shows that the
        // delivery removed it. Left needs the folder too, as GetFiles throws without it.
        _autostart.Write();
        // Added before "first" although it is due ten hours later: the expected order follows the
        // due times, not the order of adding.
        _file.Add(new ScheduledNotification("streak", "", "", "", At("11 20:00"), IsOnlyForItsDay: true));
        _file.Add(new ScheduledNotification("first", "", "", "", At("11 10:00")));
        _file.Add(new ScheduledNotification("second", "", "", "", At("12 10:00")));
    }

    private event Action<ShownMessage, bool>? Answered;

    event Action<ShownMessage, bool>? IDesktopMessages.Answered
    {
        add => Answered += value;
        remove => Answered -= value;
    }

    private (bool Schedule, bool Autostart) Left =>
        (_file.Read().Count > 0, Directory.GetFiles(Path.Combine(_folder, "autostart"), "*.desktop").Length > 0);

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData("10 09:00", "10 09:00", "first 11 10:00, streak 11 20:00, second 12 10:00", "13 10:00")]
    [InlineData("10 23:00", "11 19:00", "first 11 19:00, streak 11 21:00, second 12 10:00", "13 10:00")]
    [InlineData("10 23:00", "20 08:00", "first 20 08:00, second 20 10:00", "21 10:00")]
    [InlineData("11 11:00", "12 08:00", "first 11 10:00, second 12 10:00", "13 10:00")]
    public async Task What_fell_due_while_the_machine_was_off_follows_two_hours_apart(string off, string on, string shown, string ends)
    {
        // The first session lasts until the machine goes off. Where that is the starting time, as
        // in the first case, the loop takes no step.
        await RunAsync(Start(), until: off);
        _clock.SetUtcNow(new DateTimeOffset(At(on), TimeSpan.Zero));

        // False means that StepAsync returned null, which the cases expect one day after the last
        // message: shown 12 10:00, ended 13 10:00. When the machine comes back at 20 08:00, the
        // streak is dropped because its day is over, and "second" waits until 10:00 because
        // "first" has just come.
        Assert.False(await RunAsync(Start(), until: "31 00:00"));

        Assert.Equal((shown, At(ends), (false, false)), (string.Join(", ", _shown), _clock.GetLocalNow().DateTime, Left));
    }

    [Fact]
    public async Task After_a_clock_that_was_a_year_ahead_the_others_come_in_their_time()
    {
        Delivery delivery = Start();
        // Seen from there all three are overdue, yet one step shows one message, and it must not
        // discard the streak for good. The recorded text has no year, so it reads 10 09:00.
        _clock.AdjustTime(_clock.GetUtcNow().AddYears(1));
        await delivery.StepAsync();
        _clock.AdjustTime(_clock.GetUtcNow().AddYears(-1));

        Assert.False(await RunAsync(delivery, until: "31 00:00"));

        Assert.Equal("first 10 09:00, streak 11 20:00, second 12 10:00", string.Join(", ", _shown));
    }

    [Fact]
    public async Task A_showing_that_failed_is_tried_again_every_minute()
    {
        Delivery delivery = Start();
        _isServiceDown = true;
        // The tries since 11 10:00 have returned null without losing the message. The clock stands
        // at 10:30 when the service is back, so the next step shows it.
        await RunAsync(delivery, until: "11 10:30");
        _isServiceDown = false;
        await RunAsync(delivery, until: "11 10:32");

        Assert.Equal(["first 11 10:30"], _shown);
    }

    [Fact]
    public async Task One_shown_while_the_clock_was_a_year_ahead_does_not_hold_up_the_next_for_a_year()
    {
        _clock.Ahead = TimeSpan.FromDays(365);
        await Start().StepAsync();
        _clock.Ahead = TimeSpan.Zero;
        // A second delivery takes over here, so it has to learn from what was stored under the
        // wrong clock that "first" has been shown.
        await RunAsync(Start(), until: "13 00:00");

        Assert.Equal(["first 10 09:00", "streak 11 20:00", "second 12 10:00"], _shown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task It_ends_when_all_are_answered_and_leaves_the_schedule_only_to_a_game_that_it_started(bool isClicked)
    {
        Delivery delivery = Start();
        await RunAsync(delivery, until: "12 11:00");
        // Number 1 belongs to "first", but this one is from another service: a click on it must
        // open nothing.
        Answered!(new ShownMessage("another", 1), true);
        Answered(new ShownMessage("service", 1), false);
        Answered(new ShownMessage("service", 2), false);
        // Number 3, "second", is still unanswered, so there is work left.
        Assert.NotNull(await delivery.StepAsync());

        Answered(new ShownMessage("service", 3), isClicked);
        // Another answer to the same message must change nothing: a click still opens it once and
        // takes it back once.
        Answered(new ShownMessage("service", 3), false);

        Assert.Null(await delivery.StepAsync());
        Assert.Equal(isClicked ? ["second"] : [], _opened);
        Assert.Equal(isClicked ? [3u] : [], _takenBack);
        Assert.Equal((isClicked, isClicked), Left);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("[{\"Id\":null},")]
    public async Task An_emptied_or_damaged_schedule_ends_it_at_once_and_takes_back_what_shows(string? content)
    {
        Delivery delivery = Start();
        await RunAsync(delivery, until: "11 11:00");
        // With null the file stays away, otherwise it comes back as broken JSON. Either way number
        // 1, shown at 11 10:00, has to be taken back.
        _file.Delete();
        if (content is not null)
            File.WriteAllText(Path.Combine(_folder, ScheduleFile.FileName), content);

        Assert.Null(await delivery.StepAsync());
        Assert.Equal([1u], _takenBack);
        Assert.Equal((false, false), Left);
    }

    [Fact]
    public async Task No_longer_wanted_it_ends_before_its_next_message_and_does_not_start_with_the_next_session()
    {
        Delivery delivery = Start();
        // The loop ends as soon as the streak's time is reached, before the step that would show
        // it.
        await RunAsync(delivery, until: "11 20:00");
        _isWanted = false;

        Assert.Null(await delivery.StepAsync());
        Assert.Equal(["first 11 10:00"], _shown);
        Assert.Equal((true, false), Left);
    }

    [Fact]
    public void Texts_and_paths_are_escaped_for_whoever_reads_them()
    {
        Assert.Equal("a &amp; &lt;b>", SessionBus.BodyFor("a & <b>", ["body", "body-markup"]));
        Assert.Equal("a & <b>", SessionBus.BodyFor("a & <b>", ["body"]));
        // There are two layers of escaping: $ becomes \$ within the quotes, then that backslash is
        // doubled, so a single backslash ends up as four. The line break has to become the two
        // characters \n, or Hidden=true would be a line of its own in the entry.
        Assert.Equal("""
            "/my games/q" "\\$a \\"b\\" \\\\ 9%%\nHidden=true"
            """, AutostartEntry.ExecLine(["/my games/q", "$a \"b\" \\ 9%\nHidden=true"]));
    }

    Task<ShownMessage?> IDesktopMessages.TryShowAsync(ScheduledNotification notification)
    {
        if (_isServiceDown)
            return Task.FromResult<ShownMessage?>(null);
        // Added before it is counted, so numbers start at 1 and follow the order of showing.
        _shown.Add($"{notification.Id} {_clock.GetLocalNow():dd HH:mm}");
        return Task.FromResult<ShownMessage?>(new ShownMessage("service", (uint)_shown.Count));
    }

    Task IDesktopMessages.TakeBackAsync(ShownMessage message)
    {
        _takenBack.Add(message.Number);
        return Task.CompletedTask;
    }

    private static DateTime At(string dayAndTime) => DateTime.Parse($"2027-01-{dayAndTime}");

    private Delivery Start() => new(_file, _autostart, this, _clock, () => _isWanted, _opened.Add);

    /// <returns>Whether it still has work.</returns>
    private async Task<bool> RunAsync(Delivery delivery, string until)
    {
        // Each wait is taken in one go, so the clock can end up later than the given time.
        while (_clock.GetLocalNow().DateTime < At(until))
        {
            if (await delivery.StepAsync() is not { } wait)
                return false;
            _clock.Advance(wait);
        }

        return true;
    }
}
