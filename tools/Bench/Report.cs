/*
 * Prints aligned result lines and picks percentiles from samples.
 */
namespace Quorvanta.Bench;

internal static class Report
{
    public static void Line(string what, double value, string unit, string goal = "") =>
        Console.WriteLine($"{what,-52}{value,9:0.##} {unit,-14}{(goal == "" ? "" : "goal: " + goal)}".TrimEnd());

    /// <summary>
    /// The index is rounded down: of 9 values the median is number 4, counted from 0. An empty
    /// collection throws.
    /// </summary>
    public static double Percentile(IReadOnlyCollection<double> values, int percent) =>
        values.Order().ElementAt(values.Count * percent / 100);
}
