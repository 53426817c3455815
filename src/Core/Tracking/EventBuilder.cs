/*
 * Builds an event in a chain that starts with Event and ends with Send or SendIfGiven. The methods
 * between normalize, limit or skip a value and store it through Value.
 */
using static Quorvanta.Core.Tracking.AnalyticsText;

namespace Quorvanta.Core.Tracking;

/// <summary>Gathers one event's properties in order. An optional one is left out when it is blank.</summary>
internal sealed class EventBuilder
{
    private readonly OrderedDictionary<string, object> _properties = [];
    private readonly string _name;

    private EventBuilder(string name) => _name = name;

    public static EventBuilder Event(string name) => new(name);

    /// <summary>
    /// A repeated key replaces the value but keeps its place.
    /// </summary>
    public EventBuilder Value(string key, object value)
    {
        _properties[key] = value;
        return this;
    }

    public EventBuilder OptionalValue(string key, object? value) => value is null ? this : Value(key, value);

    public EventBuilder Token(string key, string? value, int maxLength = NameLength, string fallback = Unknown) =>
        Value(key, NormalizeToken(value, fallback, maxLength));

    /// <summary>
    /// Blank text is left out, whereas Token would report "unknown". Text such as "!!!" is not
    /// blank, yet no character of it is kept, so it becomes "unknown" here too.
    /// </summary>
    public EventBuilder OptionalToken(string key, string? value, int maxLength = NameLength) =>
        string.IsNullOrWhiteSpace(value) ? this : Token(key, value, maxLength);

    public EventBuilder Identifier(string key, string? value) => Value(key, NormalizeIdentifier(value));

    public EventBuilder OptionalIdentifier(string key, string? value) => string.IsNullOrWhiteSpace(value) ? this : Identifier(key, value);

    /// <summary>
    /// Raises a negative value to zero: -5 is sent as 0, whereas IfPositive leaves out both.
    /// </summary>
    public EventBuilder AtLeastZero<T>(string key, T value)
        where T : INumber<T> => Value(key, T.Max(value, T.Zero));

    public EventBuilder IfPositive<T>(string key, T value)
        where T : INumber<T> => value > T.Zero ? Value(key, value) : this;

    public bool Send() => Analytics.Track(_name, _properties);

    /// <summary>Sends nothing when the id without which the event means nothing is blank.</summary>
    public bool SendIfGiven(string? id) => !string.IsNullOrWhiteSpace(id) && Send();
}
