/*
 * Write queues each line, dropping the oldest once 500 are held, echoes it to the optional writer
 * and then tells the listeners.
 */
namespace Quorvanta.Engine;

public enum ConsoleLevel { Info, Warning, Error }

public readonly record struct ConsoleLine(ConsoleLevel Level, string Text);

/// <summary>Lies under all logging and remembers the latest lines. Works from any thread.</summary>
public sealed class GameConsole(TextWriter? echo)
{
    private const int Capacity = 500;

    private readonly Queue<ConsoleLine> _lines = new();

    public event Action<ConsoleLine>? LineWritten;

    public IReadOnlyList<ConsoleLine> Lines
    {
        get
        {
            // The copy lets callers enumerate while other threads write.
            lock (_lines)
                return [.. _lines];
        }
    }

    public void Info(string text) => Write(ConsoleLevel.Info, text);

    public void Warning(string text) => Write(ConsoleLevel.Warning, text);

    public void Error(string text) => Write(ConsoleLevel.Error, text);

    public void Write(ConsoleLevel level, string text)
    {
        var line = new ConsoleLine(level, text);
        // Echoing under the lock keeps the echo in the queue's order.
        lock (_lines)
        {
            if (_lines.Count == Capacity)
                _lines.Dequeue();
            _lines.Enqueue(line);
            echo?.WriteLine($"{level}: {text}");
        }

        // Raised outside the lock, on the writing thread, so a slow listener does not block other
        // writers.
        LineWritten?.Invoke(line);
    }
}
