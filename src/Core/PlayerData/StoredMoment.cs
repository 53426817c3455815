namespace Quorvanta.Core.PlayerData;

/// <summary>
/// The rule for everything that the game remembers by date: a moment that lies in the future was noted while the clock was ahead, and
/// counts as now. So what is used up today stays used up today, and is there again tomorrow instead of on that distant date.
/// </summary>
public static class StoredMoment
{
    /// <param name="latest">Now; for a day, today; for the end of something that lasts, the end it would have if it began now.</param>
    /// <param name="replace">Stores what the moment counts as from here on. Left as it was, it would be "now" again tomorrow.</param>
    public static T Read<T>(T stored, T latest, Action<T> replace) where T : IComparable<T>
    {
        if (stored.CompareTo(latest) <= 0)
            return stored;

        replace(latest);
        return latest;
    }

    /// <summary>For a moment in ticks. Those that are no date at all are left to the reader, who knows what to put in their place.</summary>
    public static long Read(long ticks, DateTime now, Action<long> replace) =>
        ticks > DateTime.MaxValue.Ticks ? ticks : Read(ticks, now.Ticks, replace);
}
