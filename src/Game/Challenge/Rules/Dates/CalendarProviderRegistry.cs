/*
 * Finds the calendar that a track names by its id, ignoring case. The providers are created once
 * and shared by all callers, and a new calendar can be found only after it is added to the array.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge.Rules.Dates;

public static class CalendarProviderRegistry
{
    private static readonly CalendarProviderBase[] Providers = [new PersianCalendarProvider(), new GregorianCalendarProvider()];

    /// <summary>
    /// A null id matches no provider and answers false.
    /// </summary>
    public static bool TryGetProvider(string? calendarId, [NotNullWhen(true)] out CalendarProviderBase? provider) =>
        (provider = Array.Find(Providers, known => known.CalendarId.Equals(calendarId, StringComparison.OrdinalIgnoreCase))) is not null;

    public static CalendarProviderBase GetRequiredProvider(string calendarId) => TryGetProvider(calendarId, out CalendarProviderBase? found)
        ? found
        : throw new InvalidOperationException($"Monthly Challenge calendar provider was not found: {calendarId}");
}
