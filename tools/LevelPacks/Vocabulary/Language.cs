namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>What the generator has to know of a language besides its words.</summary>
public sealed record Language(string Name)
{
    public static Language Persian { get; } = new("Persian")
    {
        TwoLetterWordsUpToWheel = 4,
        OddInMainWord = "أإؤئء",
        Endings =
        [
            .. Each("ها ات"),
            .. Each("ی ا", minStem: 4),

            // Infinitives and participles share the past stem.
            .. Each("تن ته", inStem: "ت"),
            .. Each("دن ده", inStem: "د"),
        ],
    };

    public static Language English { get; } = new("English")
    {
        Endings = [.. Each("S ES ED ING LY"), .. Each("ED ING", inStem: "E"), .. Each("IED ILY", inStem: "Y")],
    };

    public static Language Arabic { get; } = new("Arabic")
    {
        TwoLetterWordsUpToWheel = 3,
        OddInMainWord = "ؤئ",
        HasFewLongWords = true,
        ParticipleStart = "مت",
        Endings =
        [
            .. Each("ه ات ون ين ا ي يه"),

            // A verbal noun is its verb with an alef before the last letter.
            .. "بتثجحخدذرزسشصضطظعغفقكلمنه".Select(last => new Ending($"\u0627{last}", $"{last}", MinStem: 4)),
        ],
    };

    public static Language Turkish { get; } = new("Turkish")
    {
        Endings =
        [
            .. Each("MAK MEK MA ME IŞ İŞ UŞ ÜŞ NMAK NMEK ILMAK İLMEK ULMAK ÜLMEK INMAK İNMEK UNMAK ÜNMEK", minStem: 2),
            .. Each("LAR LER"),
            .. Each("I İ U Ü CA CE ÇA ÇE LI Lİ LU LÜ SIZ SİZ SUZ SÜZ", minStem: 4),
        ],
    };

    public static IReadOnlyList<Language> All { get; } = [Persian, English, Arabic, Turkish];

    public bool HasFewLongWords { get; private init; }

    /// <summary>Two-letter words are real words in Persian and Arabic, but on a large wheel they are filler.</summary>
    private int TwoLetterWordsUpToWheel { get; init; }

    /// <summary>Letters whose folded form would puzzle a player on the wheel.</summary>
    private string OddInMainWord { get; init; } = "";

    private Ending[] Endings { get; init; } = [];

    /// <summary>A word that starts so is the participle of the verb that is left without its first letter.</summary>
    private string? ParticipleStart { get; init; }

    public string Fold(string word) => GameplayDataValidator.NormalizeWord(word, Name);

    public string Spell(string word) => WordNormalizeUtil.ToUpper(word, Name);

    public int MinLength(int wheelLetters) => wheelLetters <= TwoLetterWordsUpToWheel ? 2 : 3;

    public bool SuitsWheel(string spelling) => !spelling.AsSpan().ContainsAny(OddInMainWord);

    /// <summary>What the word would be without a regular inflection. A wrong guess only makes an answer an extra word.</summary>
    public IEnumerable<string> StemsOf(string folded)
    {
        if (ParticipleStart is not null && folded.StartsWith(ParticipleStart, StringComparison.Ordinal))
            yield return folded[1..];

        foreach (Ending ending in Endings.Where(ending => folded.EndsWith(ending.Text, StringComparison.Ordinal)))
        {
            string stem = folded[..^ending.Text.Length] + ending.InStem;
            if (stem.Length >= ending.MinStem)
                yield return stem;
        }
    }

    private static IEnumerable<Ending> Each(string endings, string inStem = "", int minStem = 3) =>
        endings.Split(' ').Select(ending => new Ending(ending, inStem, minStem));

    /// <summary>A word that ends in Text may be a form of the word that ends in InStem instead, if that is long enough.</summary>
    private sealed record Ending(string Text, string InStem, int MinStem);
}
