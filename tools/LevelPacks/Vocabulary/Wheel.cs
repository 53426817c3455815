namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>A set of letters that can carry a level. Anagrams share one, so LISTEN never returns as SILENT.</summary>
/// <param name="main">The best-known word that takes all the letters.</param>
/// <param name="others">Every further word that may be an answer beside it.</param>
public sealed class Wheel(Word main, Word[] others)
{
    public Word Main => main;

    public Word[] Others => others;

    /// <summary>How many real words fit, answers included.</summary>
    public required int WordCount { get; init; }

    /// <summary>The main word is only a shorter word with an ending, like SLOWLY: little joy to find.</summary>
    public required bool IsDerived { get; init; }

    /// <summary>The letters in alphabetical order, which anagrams share.</summary>
    public static string LettersOf(string folded) => string.Concat(folded.Order());
}
