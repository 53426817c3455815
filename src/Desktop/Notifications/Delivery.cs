using System.Collections.Concurrent;

namespace Quorvanta.Desktop.Notifications;

/// <summary>Decides, each time it is asked, what of the schedule is to be shown or taken back, and whether its work is done.</summary>
internal sealed class Delivery
{
    /// <summary>Timers stand still while the machine sleeps, so the wall clock is looked at again and again.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1);
    private static readonly TimeSpan CatchUpGap = TimeSpan.FromHours(2);
    private static readonly TimeSpan LongestStay = TimeSpan.FromDays(1);

    private readonly ScheduleFile _file;
    private readonly AutostartEntry _autostart;
    private readonly IDesktopMessages _desktop;
    private readonly TimeProvider _clock;
    private readonly Func<bool> _isWanted;
    private readonly Action<string> _openGame;
    private readonly Dictionary<string, DateTime> _shownAt;
    private readonly Dictionary<ShownMessage, string> _onScreen = [];
    private readonly ConcurrentQueue<(ShownMessage Message, bool IsClick)> _answers = new();
    private DateTime? _failingSince;
    private bool _hasOpenedGame;

    /// <param name="isWanted">Asked before every step: a delivery lives for days.</param>
    /// <param name="openGame">Gets the id of the notification that was clicked.</param>
    public Delivery(
        ScheduleFile file, AutostartEntry autostart, IDesktopMessages desktop, TimeProvider clock, Func<bool> isWanted,
        Action<string> openGame)
    {
        (_file, _autostart, _desktop, _clock, _isWanted, _openGame) = (file, autostart, desktop, clock, isWanted, openGame);
        _shownAt = file.ReadShown();
        desktop.Answered += (message, isClick) => _answers.Enqueue((message, isClick));
    }

    /// <returns>When to ask again at the latest; null when there is nothing left to wait for.</returns>
    public async Task<TimeSpan?> StepAsync()
    {
        if (!_isWanted())
        {
            _autostart.Delete();
            return null;
        }

        List<ScheduledNotification> schedule = [.. _file.Read().OrderBy(entry => entry.Time)];
        await TakeBackAsync(id => !schedule.Exists(entry => entry.Id == id));
        await HearAnswersAsync();

        DateTime now = _clock.GetLocalNow().DateTime;
        CountFutureAsNow(now);
        ScheduledNotification? last = schedule.FindLast(entry => _shownAt.ContainsKey(entry.Id));
        ScheduledNotification? next =
            schedule.Find(entry => !_shownAt.ContainsKey(entry.Id) && !(entry.IsOnlyForItsDay && entry.Time.Date < now.Date));
        if (next is null)
            return _onScreen.Count > 0 && last is not null && now < _shownAt[last.Id] + LongestStay ? LongestWait : Finish(schedule);

        // Those that fell due while the machine was off follow as far apart as they were meant to, or by the gap if that is less.
        DateTime due = next.Time;
        if (last is not null && _shownAt[last.Id] + Shorter(next.Time - last.Time, CatchUpGap) is var rested && rested > due)
            due = rested;
        if (now < due)
            return Shorter(due - now, LongestWait);

        if (await _desktop.TryShowAsync(next) is not { } message)
        {
            _failingSince ??= now;
            return now < _failingSince + LongestStay || now < schedule[^1].Time + LongestStay ? LongestWait : Finish(schedule);
        }

        (_onScreen[message], _shownAt[next.Id], _failingSince) = (next.Id, now, null);
        _file.WriteShown(_shownAt);
        return TimeSpan.Zero;
    }

    /// <summary>Once the delivery has ended, a click on what it left would lead nowhere.</summary>
    public Task TakeBackAllAsync() => TakeBackAsync(_ => true);

    private static TimeSpan Shorter(TimeSpan one, TimeSpan other) => one < other ? one : other;

    /// <summary>After a clock that was ahead, or a flight to the west, the next would wait for a showing that is still to come.</summary>
    private void CountFutureAsNow(DateTime now)
    {
        foreach (string id in _shownAt.Keys.ToArray())
        {
            StoredMoment.Read(_shownAt[id], now, time =>
            {
                _shownAt[id] = time;
                _file.WriteShown(_shownAt);
            });
        }
    }

    private async Task HearAnswersAsync()
    {
        while (_answers.TryDequeue(out var answer))
        {
            if (!_onScreen.Remove(answer.Message, out string? id) || !answer.IsClick)
                continue;

            // Some services, such as dunst, leave a message on the screen after its action.
            await _desktop.TakeBackAsync(answer.Message);
            _hasOpenedGame = true;
            _openGame(id);
        }
    }

    private async Task TakeBackAsync(Func<string, bool> hasToGo)
    {
        foreach (ShownMessage message in _onScreen.Where(shown => hasToGo(shown.Value)).Select(shown => shown.Key).ToArray())
        {
            _onScreen.Remove(message);
            await _desktop.TakeBackAsync(message);
        }
    }

    private TimeSpan? Finish(List<ScheduledNotification> schedule)
    {
        // A game that a click has started still has to read its payload; it empties the schedule itself.
        if (schedule.Count > 0 && _hasOpenedGame)
            return null;

        // Found empty, it may be being written anew by now: a leaving game cancels all, and then schedules.
        if (schedule.Count > 0)
            _file.Delete();
        _autostart.Delete();
        return null;
    }
}
