/*
 * Checks game time, real time, background work, the frame interval, quitting and tweens in a
 * headless game. Time passes as the tests ask for it, through Frame, Advance or the machine's
 * clock, so seconds of play take no real waiting. Each test case has a game of its own, and the
 * quitting test starts a second one on the same machine to see what was kept.
 */
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests;

public sealed class TimeTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void While_game_time_stands_still_real_time_and_posted_work_go_on(bool minimised)
    {
        // Both ways must stop game time: a minimised window and a time scale of zero.
        if (minimised)
            _game.Minimise();
        else
            _game.App.Time.Scale = 0;
        Task game = Wait.Seconds(1);
        Task real = Wait.RealSeconds(1);
        Task<bool> job = _game.App.RunInBackground(() => _game.App.IsMainThread);

        _game.Advance(1);

        // One second has passed in real time, so the real wait is over while the game's has not
        // moved. The job answers false because it ran off the main thread, and Await lets the game
        // run until the answer is there.
        Assert.Equal((false, true), (game.IsCompleted, real.IsCompleted));
        Assert.False(_game.Await(job));
    }

    [Fact]
    public void Background_jobs_that_end_in_one_frame_end_in_the_order_in_which_they_began()
    {
        using var second = new ManualResetEventSlim();
        List<string> ended = [];
        // The first job cannot return before the second has called Set, so the work itself does
        // not end in the order asserted below. The continuations run synchronously, on the thread
        // that completes the task, so the list shows the order of completion.
        _game.App.RunInBackground(second.Wait).ContinueWith(_ => ended.Add("first"), TaskContinuationOptions.ExecuteSynchronously);
        _game.App.RunInBackground(second.Set).ContinueWith(_ => ended.Add("second"), TaskContinuationOptions.ExecuteSynchronously);

        _game.Frame();

        Assert.Equal(["first", "second"], ended);
    }

    [Fact]
    public void An_hour_of_sleep_costs_the_game_less_than_half_a_second()
    {
        _game.Machine.Clock.Advance(TimeSpan.FromHours(1));
        _game.Frame();

        // A long gap between frames is cut short: of 3600 seconds the game's time takes at most
        // 0.41.
        Assert.InRange(_game.App.Time.Now, 0.3, 0.41);
    }

    [Fact]
    public void The_loop_rests_when_nothing_moves_and_wakes_for_the_next_delay()
    {
        _game.Frame(2);
        // At rest the loop needs a frame each 0.1 seconds. A delay due in 0.05 shortens that to
        // 0.05, and a tween asks for the full rate of 60 frames a second, even one that merely
        // waits.
        Assert.Equal(0.1, _game.App.FrameInterval.TotalSeconds, 3);
        Wait.Seconds(0.05).Forget();
        Assert.Equal(0.05, _game.App.FrameInterval.TotalSeconds, 3);
        Tween.After(1, () => { });
        Assert.Equal(1 / 60.0, _game.App.FrameInterval.TotalSeconds, 3);
    }

    [Fact]
    public void A_failure_that_nobody_awaits_is_logged()
    {
        _game.ExpectsFailures = true;

        // The condition is false at first and throws once the frame number is above 1. The failure
        // thus happens inside the loop, where no caller is left to catch it.
        Wait.Until(() => _game.App.Time.Frame > 1 ? throw new InvalidOperationException("lost") : false).Forget();
        _game.Frame(3);

        Assert.Contains("lost", Assert.Single(_game.Errors));
    }

    [Fact]
    public void Last_steps_share_two_seconds_and_what_they_write_is_kept()
    {
        // This step ignores the budget and would take a minute. Quitting has to leave it behind
        // after 2 seconds.
        _game.App.OnQuit(_ => Wait.RealSeconds(60, CancellationToken.None));
        _game.App.OnQuit(async budget =>
        {
            // The steps run side by side, so this one ends at 1.5 seconds, within the budget. Its
            // value is kept only if the store is closed after the last steps.
            await Wait.RealSeconds(1.5, budget);
            _game.App.Store.Plain.SetInt("last", 7);
        });

        _game.Quit();

        Assert.InRange(_game.App.Time.RealNow, 2, 2.1);
        using var next = HeadlessGame.StartEmpty(_game.Machine);
        Assert.Equal(7, next.App.Store.Plain.GetInt("last"));
    }

    [Fact]
    public void A_sequence_plays_its_steps_on_one_time_line_and_loops()
    {
        SceneObject dot = _game.App.Stage.Root.AddChild("Dot");
        int calls = 0;
        // One pass takes 3 seconds: 1 to move out, with the fade beside it, then the callback,
        // then 1 of delay and 1 to move back. Two passes fill the 6 seconds of the loop below.
        Task end = Tween.Sequence()
            .Append(dot.MoveXTo(100, 1, Ease.Linear)).Join(dot.FadeTo(0, 0.5f))
            .AppendCallback(() => calls++)
            .Append(dot.MoveXTo(0, 1, Ease.Linear).Delayed(1))
            .Looped(2).AsTask();

        List<(int, int, int)> seen = [];
        for (int i = 0; i < 12; i++)
        {
            _game.Advance(0.5);
            seen.Add(((int)MathF.Round(dot.Position.X), (int)dot.Alpha, calls));
        }

        // Samples are half a second apart. The fifth, at 2.5 seconds, is halfway back at 50, and
        // the eighth, at 4 seconds, is the end of the second way out, with the second call. Alpha
        // is cut to a whole number, so 0 means anything below 1.
        Assert.Equal([(50, 0, 0), (100, 0, 1), (100, 0, 1), (100, 0, 1), (50, 0, 1), (0, 0, 1), (50, 0, 1), (100, 0, 2)], seen[..8]);
        Assert.True(end.IsCompletedSuccessfully);
    }

    [Theory]
    [InlineData("target")]
    [InlineData("id")]
    [InlineData("owner")]
    [InlineData("destroyed")]
    public void A_killed_shake_never_completes_and_leaves_its_object_at_rest(string by)
    {
        SceneObject row = _game.App.Stage.Root.AddChild("Row").At(Anchor.Top, 10, 20);
        Fill owner = row.Add<Fill>();
        bool completed = false;
        Task end = row.ShakePosition(new Vector2(30, 0), 1).WithId("shake").BoundTo(owner.WhileEnabled).OnComplete(() => completed = true)
            .AsTask();
        _game.Frame(4);
        // Makes sure the shake has moved the row, as the check for its resting place would
        // otherwise prove nothing.
        Assert.NotEqual(10, row.Position.X);

        Action kill = by switch
        {
            "target" => () => row.KillTweens(),
            "id" => () => Tween.KillAll("shake"),
            "owner" => () => owner.Enabled = false,
            _ => row.Destroy,
        };
        kill();
        // Two seconds are more than the shake's whole second, so a tween that had survived would
        // complete here.
        _game.Advance(2);

        Assert.Equal((false, true, new Vector2(10, 20)), (completed, end.IsCanceled, row.Position));
    }
}
