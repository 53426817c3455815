namespace Quorvanta.Core.Utilities;

public static class PluginExtension
{
    /// <summary>Not <see cref="Random.Shuffle{T}(T[])"/>, which swaps in another order: a seed must always give the same wheel.</summary>
    public static void Shuffle<T>(this IList<T> values, int? seed = null)
    {
        Random random = seed is { } fixedSeed ? new Random(fixedSeed) : App.Current.Chance;
        for (int i = values.Count - 1; i > 0; i--)
        {
            int j = random.Next(i + 1);
            (values[i], values[j]) = (values[j], values[i]);
        }
    }
}
