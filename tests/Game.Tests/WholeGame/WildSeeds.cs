namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>Where the random searches begin. WILD_SEEDS=500 looks further, and WILD_SEEDS=100-200 or 7,9 at a part.</summary>
public static class WildSeeds
{
    public static TheoryData<int> Usual => [.. NamedOr("1-4")];

    public static IEnumerable<int> NamedOr(string usual)
    {
        string named = Environment.GetEnvironmentVariable("WILD_SEEDS") ?? usual;
        if (named.Contains(','))
            return named.Split(',').Select(int.Parse);
        string[] range = named.Split('-');
        int first = range.Length > 1 ? int.Parse(range[0]) : 1;
        return Enumerable.Range(first, int.Parse(range[^1]) - first + 1);
    }
}
