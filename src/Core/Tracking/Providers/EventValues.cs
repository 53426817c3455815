/*
 * Adds typed readers to AnalyticsEvent for the provider mappings. Conversion uses the invariant
 * culture, so the device's language can't change how a number is read.
 */
using System.Globalization;

namespace Quorvanta.Core.Tracking;

/// <summary>Reads a property as the kind that a service wants. What is absent or does not convert is null.</summary>
internal static class EventValues
{
    extension(AnalyticsEvent analyticsEvent)
    {
        public string? Text(string key) =>
            analyticsEvent.Properties.GetValueOrDefault(key) is { } value ? Convert.ToString(value, CultureInfo.InvariantCulture) : null;

        // The text "12" gives 12 and "abc" gives null. A fraction is rounded, with halves going to
        // the even number: 2.5 gives 2.
        public long? Integer(string key) => Read(analyticsEvent, key, Convert.ToInt64);

        public double? Number(string key) => Read(analyticsEvent, key, Convert.ToDouble);
    }

    private static T? Read<T>(AnalyticsEvent analyticsEvent, string key, Func<object, IFormatProvider, T> convert) where T : struct
    {
        try
        {
            return analyticsEvent.Properties.GetValueOrDefault(key) is { } value ? convert(value, CultureInfo.InvariantCulture) : null;
        }
        catch (Exception e) when (e is FormatException or InvalidCastException or OverflowException)
        {
            return null;
        }
    }
}
