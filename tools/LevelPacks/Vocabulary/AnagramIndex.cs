namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>Finds the words that can be built from a handful of letters.</summary>
public sealed class AnagramIndex<T>(IEnumerable<T> words, Func<T, string> fold)
{
    private readonly ILookup<string, T> _byLetters = words.ToLookup(word => Wheel.LettersOf(fold(word)));

    /// <summary>The words that share all their letters, group by group.</summary>
    public IEnumerable<IGrouping<string, T>> Anagrams => _byLetters;

    public IEnumerable<T> Within(string letters, int minLength)
    {
        string sorted = Wheel.LettersOf(letters);
        return Enumerable.Range(1, (1 << sorted.Length) - 1)
            .Where(subset => int.PopCount(subset) >= minLength)
            .Select(subset => new string([.. sorted.Where((_, position) => (subset >> position & 1) == 1)]))
            .Distinct()
            .SelectMany(part => _byLetters[part]);
    }
}
