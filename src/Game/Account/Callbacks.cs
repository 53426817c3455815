namespace Quorvanta.Game.Account;

/// <summary>Joins the account's async methods to the callbacks that other features hand in.</summary>
internal static class Callbacks
{
    /// <param name="report">Hears what the callback throws. Without one, that is a failure of the game.</param>
    public static void Then<T>(this Task<T> work, Action<T>? callback, Action<Exception>? report = null)
    {
        DeliverAsync().Forget();

        async Task DeliverAsync()
        {
            T result = await work;
            if (callback is not null)
                Guard.RunWith(result, callback, report);
        }
    }

    /// <summary>The other way round: awaits what a call hands to its callback.</summary>
    public static Task<T> Answer<T>(Action<Action<T>> call)
    {
        var answer = new TaskCompletionSource<T>();
        call(result => answer.TrySetResult(result));
        return answer.Task;
    }
}
