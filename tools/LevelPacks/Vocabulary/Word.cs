namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>A word that may be an answer.</summary>
/// <param name="spelling">As the grid shows it.</param>
/// <param name="folded">As the wheel spells it.</param>
/// <param name="rank">Its place among the language's everyday words; 1 is the most frequent.</param>
/// <param name="stems">The word itself and whatever it may be a form of.</param>
public sealed class Word(string spelling, string folded, int rank, string[] stems)
{
    private const int RareFromRank = 5000;
    private const double HalfKnownRank = 3000;

    private readonly string[] _stems = stems;

    public string Spelling => spelling;

    public string Folded => folded;

    public int Length => folded.Length;

    /// <summary>Picked by hand as pleasant and known to every child, whatever the word counts say.</summary>
    public bool IsFavourite { get; init; }

    public bool IsRare => !IsFavourite && rank >= RareFromRank;

    /// <summary>From 0 for the most frequent word towards 1.</summary>
    public double Rarity => Math.Min(rank / (rank + HalfKnownRank), IsFavourite ? 0.2 : 1);

    public bool IsFormOfSameWordAs(Word other) => _stems.AsSpan().ContainsAny(other._stems);
}
