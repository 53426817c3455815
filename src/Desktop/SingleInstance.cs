using System.IO.Pipes;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Desktop;

/// <summary>
/// One game per data folder: two on one store would overwrite each other. The first holds a lock file, which the system
/// frees however the process ends, and listens on a pipe that only the same user can open.
/// </summary>
internal sealed class SingleInstance : IDisposable
{
    private const PipeOptions Options = PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous;
    private const int MostArguments = 64;
    private const int MostBytes = 256 * 1024;

    /// <summary>A second start says all it has to at once. While one caller is heard, the next must wait.</summary>
    private static readonly TimeSpan LongestMessage = TimeSpan.FromSeconds(2);

    /// <summary>Long enough for a game that is still starting, or still quitting.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    private readonly FileStream _lock;
    private readonly string _folder;
    private readonly CancellationTokenSource _closing = new();
    private Task _listening = Task.CompletedTask;

    private SingleInstance(FileStream fileLock, string folder) => (_lock, _folder) = (fileLock, folder);

    /// <returns>Null when a running game has taken the arguments.</returns>
    /// <exception cref="IOException">The folder is taken by a game that does not answer, or cannot be written.</exception>
    public static SingleInstance? ClaimOrHandOver(string dataFolder, string[] arguments)
    {
        long start = TimeProvider.System.GetTimestamp();
        while (true)
        {
            try
            {
                return new(new FileStream(Path.Combine(dataFolder, "game.lock"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None),
                    dataFolder);
            }
            catch (IOException) when (TimeProvider.System.GetElapsedTime(start) < Patience)
            {
                if (TryHandOver(dataFolder, arguments))
                    return null;
            }
        }
    }

    /// <param name="onSecondStart">Called on another thread with the arguments of each later start.</param>
    public void Listen(Action<string[]> onSecondStart, Action<string> warn) =>
        _listening = Task.Run(() => ListenAsync(onSecondStart, warn));

    /// <summary>A start from now on waits for the folder and becomes the next game.</summary>
    public void StopListening()
    {
        _closing.Cancel();
        _listening.Wait();
    }

    public void Dispose()
    {
        StopListening();
        _closing.Dispose();
        _lock.Dispose();
    }

    internal static string PipeName(string folder) =>
        "quorvanta-" + Convert.ToHexString(
            SHA256.HashData(Encoding.UTF8.GetBytes(Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)))), 0, 8);

    private static bool TryHandOver(string folder, string[] arguments)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", PipeName(folder), PipeDirection.Out, Options);
            pipe.Connect(timeout: 250);
            using var writer = new BinaryWriter(pipe);
            writer.Write(arguments.Length);
            Array.ForEach(arguments, writer.Write);
            return true;
        }
        catch (Exception e) when (e is TimeoutException or IOException)
        {
            return false;
        }
        catch (Exception e) when (e is UnauthorizedAccessException or SocketException { SocketErrorCode: SocketError.AccessDenied })
        {
            throw new IOException("A game that an administrator or another user has started is using it. Please close that one first.", e);
        }
    }

    private async Task ListenAsync(Action<string[]> onSecondStart, Action<string> warn)
    {
        try
        {
            using var pipe = new NamedPipeServerStream(PipeName(_folder), PipeDirection.In, 1, PipeTransmissionMode.Byte, Options);
            while (true)
            {
                await pipe.WaitForConnectionAsync(_closing.Token);
                using MemoryStream? message = await ReceiveAsync(pipe);
                pipe.Disconnect();
                if (message is null)
                    warn("A second start said too much, or took too long, and was not heard.");
                else if (ReadArguments(message) is { } arguments)
                    onSecondStart(arguments);
            }
        }
        catch (OperationCanceledException)
        {
            // The game is quitting.
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or SocketException)
        {
            warn($"A second start can no longer reach this game: {e.Message}");
        }
    }

    private async Task<MemoryStream?> ReceiveAsync(Stream pipe)
    {
        using var deadline = new CancellationTokenSource(LongestMessage, TimeProvider.System);
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(deadline.Token, _closing.Token);
        byte[] bytes = new byte[MostBytes + 1];
        try
        {
            int length = await pipe.ReadAtLeastAsync(bytes, bytes.Length, throwOnEndOfStream: false, stop.Token);
            return length <= MostBytes ? new MemoryStream(bytes, 0, length) : null;
        }
        catch (OperationCanceledException) when (!_closing.IsCancellationRequested)
        {
            return null;
        }
    }

    private static string[]? ReadArguments(MemoryStream message)
    {
        using var reader = new BinaryReader(message);
        try
        {
            return [.. Enumerable.Range(0, Math.Clamp(reader.ReadInt32(), 0, MostArguments)).Select(_ => reader.ReadString())];
        }
        catch (Exception e) when (e is IOException or FormatException)
        {
            return null; // The other process died halfway.
        }
    }
}
