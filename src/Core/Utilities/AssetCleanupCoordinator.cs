using SkiaSharp;

namespace Quorvanta.Core.Utilities;

/// <summary>Gives back the memory of pictures that nothing shows. Requests from any thread share one pass at a frame's end.</summary>
public sealed class AssetCleanupCoordinator
{
    private readonly Lock _gate = new();
    private string? _latestReason;
    private TaskCompletionSource? _done;

    /// <summary>Handles release assets at once; what remains is native memory behind dead objects and in Skia's caches.</summary>
    internal Func<Task> UnloadUnusedAssets { get; set; } = () => App.Current.RunInBackground(() =>
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        SKGraphics.PurgeAllCaches();
    });

    public static void Initialize()
    {
        App.Current.LowMemory -= HandleLowMemory;
        App.Current.LowMemory += HandleLowMemory;
    }

    public static void RequestCleanup(string? reason) => RequestCleanupAsync(reason).Forget();

    /// <summary>Ends when no request is left to serve. It never fails.</summary>
    public static Task RequestCleanupAsync(string? reason) => App.Shared<AssetCleanupCoordinator>().Enqueue(reason);

    private static void HandleLowMemory() => RequestCleanup("Application.lowMemory");

    private Task Enqueue(string? reason)
    {
        TaskCompletionSource done;
        lock (_gate)
        {
            _latestReason = string.IsNullOrWhiteSpace(reason) ? "Unknown" : reason;
            if (_done is not null)
                return _done.Task;
            done = _done = new TaskCompletionSource();
        }

        RunCleanupLoopAsync(done).Forget();
        return done.Task;
    }

    private async Task RunCleanupLoopAsync(TaskCompletionSource done)
    {
        try
        {
            await Wait.MainThread();
            await Wait.EndOfFrame();
            while (TakeRequest() is { } reason)
            {
                await UnloadAsync(reason);
                await Wait.EndOfFrame();
            }
        }
        catch (Exception e)
        {
            // Or every later request would join a worker that is gone.
            lock (_gate)
                (_latestReason, _done) = (null, null);
            if (e is not OperationCanceledException)
                MyDebug.LogError(new InvalidOperationException("Asset cleanup worker stopped unexpectedly.", e));
        }
        finally
        {
            done.SetResult();
        }
    }

    private async Task UnloadAsync(string reason)
    {
        try
        {
            await UnloadUnusedAssets();
        }
        catch (Exception e)
        {
            MyDebug.LogError(new InvalidOperationException($"UnloadUnusedAssets failed. Latest request: {reason}", e));
        }
    }

    private string? TakeRequest()
    {
        lock (_gate)
        {
            string? reason = _latestReason;
            _latestReason = null;
            if (reason is null)
                _done = null;
            return reason;
        }
    }
}
