/*
 * Races cancellation against the handing over of a turn, with eight tasks at one Turnstile and
 * every second attempt cancelled from another thread. A lost turn leaves the others waiting until
 * the time limit, and a doubled one raises the count inside above 1.
 */
namespace Quorvanta.Backend.Tests;

public sealed class TurnstileTests
{
    [Fact]
    public async Task A_waiter_that_gives_up_as_its_turn_comes_neither_takes_the_turn_away_nor_lets_two_in()
    {
        var turnstile = new Turnstile();
        int inside = 0;

        async Task PassOftenAsync()
        {
            for (int i = 0; i < 20_000; i++)
            {
                using var impatient = new CancellationTokenSource();
                Task givingUp = i % 2 == 0 ? Task.Run(impatient.Cancel) : Task.CompletedTask;
                if (await Record.ExceptionAsync(() => turnstile.EnterAsync(impatient.Token)) is not OperationCanceledException)
                {
                    Assert.Equal(1, Interlocked.Increment(ref inside));
                    await Task.Yield();
                    Interlocked.Decrement(ref inside);
                    turnstile.Leave();
                }

                // Cancel must be over before the source is disposed.
                await givingUp;
            }
        }

        await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Task.Run(PassOftenAsync))).WaitAsync(TimeSpan.FromMinutes(1));
    }
}
