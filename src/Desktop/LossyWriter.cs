using System.Text;

namespace Quorvanta.Desktop;

/// <summary>
/// For the standard output and error. A game outlives the terminal that started it, and the disk behind them may be full:
/// what can't be written there is given up, for nothing but the log is lost with it.
/// </summary>
internal sealed class LossyWriter(TextWriter inner) : TextWriter
{
    public override Encoding Encoding => inner.Encoding;

    public static void GuardStandardStreams()
    {
        Console.SetOut(new LossyWriter(Console.Out));
        Console.SetError(new LossyWriter(Console.Error));
    }

    public override void Write(char value) => Try(inner.Write, value);

    public override void Write(string? value) => Try(inner.Write, value);

    public override void WriteLine(string? value) => Try(inner.WriteLine, value);

    private static void Try<T>(Action<T> write, T value)
    {
        try
        {
            write(value);
        }
        catch (Exception)
        {
            // To report it would be to write again.
        }
    }
}
