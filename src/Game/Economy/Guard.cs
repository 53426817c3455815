namespace Quorvanta.Game.Economy;

/// <summary>For what follows a payment: the coins are stored, so a step that fails is reported and the next one runs.</summary>
internal static class Guard
{
    public static void Run(Action step, Action<Exception> report)
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            report(failure);
        }
    }
}
