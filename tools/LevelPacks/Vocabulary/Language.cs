using Quorvanta.Game.Play;

namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>What the generator has to know of a language besides its words.</summary>
public sealed record Language(string Name)
{
    public static Language Persian { get; } = new("Persian")
    {
        TwoLetterWordsUpToWheel = 4,
        OddInMainWord = "أإؤئء",
        Endings = [new("ها"), new("ات"), new("ی", MinStem: 4), new("ا", MinStem: 4), new("تن", "ت"), new("ته", "ت"), new("دن", "د"), new("ده", "د")],
    };

    public static Language English { get; } = new("English")
    {
        Endings = [new("S"), new("ES"), new("ED"), new("ED", "E"), new("IED", "Y"), new("ING"), new("ING", "E"), new("LY"), new("ILY", "Y")],
    };

    public static Language Arabic { get; } = new("Arabic")
    {
        TwoLetterWordsUpToWheel = 3,
        OddInMainWord = "ؤئ",
        HasFewLongWords = true,
        Endings = [new("ه"), new("ات"), new("ون"), new("ين"), new("ا"), new("ي"), new("يه")],
    };

    public static Language Turkish { get; } = new("Turkish")
    {
        Endings =
        [
            .. "MAK MEK MA ME IŞ İŞ UŞ ÜŞ NMAK NMEK ILMAK İLMEK ULMAK ÜLMEK INMAK İNMEK UNMAK ÜNMEK".Split(' ')
                .Select(ending => new Ending(ending, MinStem: 2)),
            new("LAR"), new("LER"),
        ],
    };

    public static IReadOnlyList<Language> All { get; } = [Persian, English, Arabic, Turkish];

    public bool HasFewLongWords { get; private init; }

    /// <summary>Two-letter words are real words in Persian and Arabic, but on a large wheel they are filler.</summary>
    private int TwoLetterWordsUpToWheel { get; init; }

    /// <summary>Letters whose folded form would puzzle a player on the wheel.</summary>
    private string OddInMainWord { get; init; } = "";

    private Ending[] Endings { get; init; } = [];

    public string Fold(string word) => GameplayDataValidator.NormalizeWord(word, Name);

    public string Spell(string word) => WordNormalizeUtil.ToUpper(word, Name);

    public int MinLength(int wheelLetters) => wheelLetters <= TwoLetterWordsUpToWheel ? 2 : 3;

    public bool SuitsWheel(string spelling) => !spelling.AsSpan().ContainsAny(OddInMainWord);

    /// <summary>What the word would be without a regular ending. A wrong guess only makes an answer an extra word.</summary>
    public IEnumerable<string> StemsOf(string folded) => Endings
        .Where(ending => folded.EndsWith(ending.Text, StringComparison.Ordinal))
        .Select(ending => (Stem: folded[..^ending.Text.Length] + ending.InStem, ending.MinStem))
        .Where(guess => guess.Stem.Length >= guess.MinStem)
        .Select(guess => guess.Stem);

    private sealed record Ending(string Text, string InStem = "", int MinStem = 3);
}
