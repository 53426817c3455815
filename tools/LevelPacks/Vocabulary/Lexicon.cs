namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>A language's words, arranged by the wheels they fit.</summary>
public sealed class Lexicon
{
    public const int MostLetters = 7;

    private const int FewestLetters = 5;
    private const int ShortestNoticedInsult = 4;

    private readonly Dictionary<string, Word> _common;
    private readonly AnagramIndex<Word> _answers;
    private readonly AnagramIndex<(string Spelling, string Folded)> _accepted;
    private readonly AnagramIndex<string> _offensive;
    private readonly ILookup<string, string> _baseForms;

    public Lexicon(WordLists lists)
    {
        Language = lists.Language;
        _baseForms = lists.IrregularForms
            .SelectMany(family => family.Skip(1).Select(form => (Form: form, Base: Language.Fold(family[0]))))
            .ToLookup(pair => pair.Form, pair => pair.Base);
        _common = lists.Common
            .Select(word => NewWord(word.Spelling, word.Rank, lists.Favourites.Contains(word.Spelling)))
            .DistinctBy(word => word.Folded)
            .ToDictionary(word => word.Spelling);
        _answers = new(_common.Values, word => word.Folded);

        // Of two spellings that fold alike, the everyday one is shown.
        _accepted = new(
            _common.Keys.Concat(lists.Accepted)
                .Select(word => (Spelling: word, Folded: Language.Fold(word)))
                .DistinctBy(word => word.Folded),
            word => word.Folded);
        _offensive = new(lists.Offensive, Language.Fold);
        Numbered = [.. lists.Numbered.Select((level, index) => Array.ConvertAll(level, word => _common.GetValueOrDefault(word)
            ?? throw new InvalidDataException($"{Language.Name}: numbered level {index + 1} asks for {word}, which is no answer.")))];
        Wheels = [.. _answers.Anagrams.Select(WheelOf).OfType<Wheel>()];
    }

    public Language Language { get; }

    /// <summary>What a new level may choose from.</summary>
    public IReadOnlyList<Wheel> Wheels { get; }

    /// <summary>The answers of the numbered levels, each level's main word last.</summary>
    public IReadOnlyList<Word[]> Numbered { get; }

    public bool MayBeAnswer(string spelling) => _common.ContainsKey(spelling);

    public Word Answer(string spelling) => _common[spelling];

    /// <summary>Every real word that the letters can build and that is long enough to count.</summary>
    public IEnumerable<(string Spelling, string Folded)> WordsWithin(string letters) =>
        _accepted.Within(letters, Language.MinLength(letters.Length));

    private Word NewWord(string spelling, int rank, bool isFavourite)
    {
        string folded = Language.Fold(spelling);
        string[] stems = [folded, .. Language.StemsOf(folded), .. _baseForms[spelling]];
        return new Word(spelling, folded, rank, stems) { IsFavourite = isFavourite };
    }

    private Wheel? WheelOf(IGrouping<string, Word> anagrams)
    {
        string letters = anagrams.Key;
        if (letters.Length is < FewestLetters or > MostLetters || MayReadAsInsult(letters))
            return null;

        Word? main = anagrams
            .Where(word => Language.SuitsWheel(word.Spelling) && !_baseForms.Contains(word.Spelling))
            .MinBy(word => (!word.IsFavourite, word.Rarity));
        if (main is null)
            return null;

        ILookup<bool, Word> related = _answers.Within(letters, Language.MinLength(letters.Length))
            .Where(word => word != main)
            .ToLookup(main.IsFormOfSameWordAs);
        return new Wheel(main, [.. related[false]]) { WordCount = WordsWithin(letters).Count(), IsDerived = related[true].Any() };
    }

    // An insult that takes all the letters, or all but one, would stand on the wheel after a few shuffles.
    private bool MayReadAsInsult(string letters) => _offensive.Within(letters, Math.Max(letters.Length - 1, ShortestNoticedInsult)).Any();
}
