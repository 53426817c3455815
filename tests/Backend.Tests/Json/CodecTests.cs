/*
 * Pins down what NorvekJson reads and writes by comparing exact strings. Every test goes through
 * Outcome, which serializes what a delegate yields or returns the message of the refusal, so good
 * and bad input share one table. Reading is checked by a round trip, hence the expected text of an
 * accepted input also depends on the writer.
 */
namespace Quorvanta.Backend.Tests.Json;

public sealed class CodecTests
{
    /// <summary>
    /// Positions count from zero and can lie just past the culprit: the duplicate key in
    /// {"a":1,"a":2} is reported at 10, the colon after the second "a", because the key has to be
    /// read to its end before it can be compared.
    /// </summary>
    [Theory]
    [InlineData(""" { "b" : [ true , null , "x" ] , "a" : { } } """, """{"b":[true,null,"x"],"a":{}}""")]
    [InlineData("""["\/\b\f\n\r\t\"\\\u00E9\u001F\u2028\ud83d\ude00"]""", """["/\b\f\n\r\t\"\\é\u001f\u2028😀"]""")]
    [InlineData("[-0,1.0,1e20,1E-5,9223372036854775807,9223372036854775808]", "[0,1,1E+20,1E-05,9223372036854775807,9.22337203685478E+18]")]
    [InlineData("", "Unexpected end of JSON at character 0")]
    [InlineData("[1, ", "Unexpected end of JSON at character 4")]
    [InlineData("{} x", "Unexpected trailing JSON content at character 3")]
    [InlineData("truex", "Unexpected trailing JSON content at character 4")]
    [InlineData("tru", "Invalid JSON literal at character 0")]
    [InlineData("[true false]", "Expected ',' at character 6")]
    [InlineData("""{"a" 1}""", "Expected ':' at character 5")]
    [InlineData("""{"a":1,}""", "JSON object key must be a string at character 7")]
    [InlineData("""{"a":1,"a":2}""", "JSON object contains a duplicate key at character 10")]
    [InlineData("01", "JSON number has a leading zero at character 1")]
    [InlineData("[1,]", "JSON number requires a digit at character 3")]
    [InlineData("1.e3", "JSON number requires a digit at character 2")]
    [InlineData("\u00a01", "JSON number requires a digit at character 0")]
    [InlineData("1e400", "Invalid JSON number at character 5")]
    [InlineData("1۲", "Invalid JSON number at character 2")]
    [InlineData("\"ab", "Unterminated JSON string at character 3")]
    [InlineData("\"a\n\"", "Unescaped control character in JSON string at character 3")]
    [InlineData("\"\\", "Incomplete JSON escape at character 2")]
    [InlineData("\"\\x\"", "Invalid JSON escape at character 3")]
    [InlineData("\"\\u12\"", "Incomplete Unicode escape at character 3")]
    [InlineData("\"\\u12G4\"", "Invalid Unicode escape at character 6")]
    public void A_text_is_read_exactly_or_refused_with_its_position(string text, string outcome) =>
        Assert.Equal(outcome, Outcome(() => NorvekJson.Deserialize(text)));

    [Fact]
    public void A_value_is_written_in_its_agreed_form_or_refused()
    {
        // One list under two keys is no cycle and is written twice, so having met a container
        // before is not enough to refuse it.
        List<object?> shared = [1];
        List<object?> ring = [];
        ring.Add(ring);
        // The way back to this map leads through a list, and the message names the map, where the
        // loop closes.
        JsonMap knot = [];
        knot["list"] = new List<object?> { knot };
        (object? Value, string Outcome)[] cases =
        [
            (new object[] { 0.1 + 0.2, 1f / 3, 1.50m, ulong.MaxValue, (sbyte)-8 }, "[0.3,0.3333333,1.50,18446744073709551615,-8]"),
            (new List<int> { 1, 2 }, "[1,2]"),
            (new JsonMap { ["a"] = shared, ["b"] = shared }, """{"a":[1],"b":[1]}"""),
            (double.NaN, "JSON numbers must be finite"),
            (float.PositiveInfinity, "JSON numbers must be finite"),
            (ring, "JSON array graph contains a cycle"),
            (knot, "JSON object graph contains a cycle"),
            ('x', "Unsupported JSON value type: System.Char"),
            (DayOfWeek.Monday, "Unsupported JSON value type: System.DayOfWeek"),
            (new Dictionary<string, int>(), $"Unsupported JSON value type: {typeof(Dictionary<string, int>).FullName}"),
        ];

        Assert.All(cases, row => Assert.Equal(row.Outcome, Outcome(() => row.Value)));
    }

    [Fact]
    public void Sixty_five_nested_arrays_pass_and_one_more_does_not()
    {
        // The outermost array does not count as a level, so 65 brackets make 64 levels. One more
        // pair around them moves the innermost bracket to character 65, the position in the
        // message below.
        string deepest = new string('[', 65) + new string(']', 65);

        Assert.Equal(deepest, Outcome(() => NorvekJson.Deserialize(deepest)));
        Assert.Equal("JSON nesting exceeds 64 levels at character 65", Outcome(() => NorvekJson.Deserialize($"[{deepest}]")));
        // The extra array is added after reading, so here it is the writer that refuses, and it
        // has no position to give.
        Assert.Equal("JSON nesting exceeds 64 levels", Outcome(() => new[] { NorvekJson.Deserialize(deepest) }));
    }

    private static string Outcome(Func<object?> value)
    {
        try
        {
            // The delegate runs inside the try, so that a refusal while reading is caught like one
            // while writing. Other exceptions pass through and fail the test.
            return NorvekJson.Serialize(value());
        }
        catch (FormatException e)
        {
            return e.Message;
        }
    }
}
