/*
 * Reads the word files of a language once, in the constructor, and offers them as collections for
 * Lexicon to arrange. Lines drops blank lines and those starting with # and splits the rest into
 * fields, and Words also puts each field into the spelling of the packs. Refused words are read
 * first, because the common and accepted lists are filtered by them.
 */
namespace Quorvanta.LevelPacks.Vocabulary;

/// <summary>The files of one language in the folder "words", in the spelling of the packs.</summary>
public sealed class WordLists
{
    public WordLists(Language language)
    {
        // Must be set first: FileName and Words use it for each file read below.
        Language = language;
        // The second field says how far a word is refused. With 'answer' it is kept out of Common
        // but can still be accepted as an extra word; with 'all' it is kept out of both.
        ILookup<string, string> refused =
            Lines("refused").ToLookup(line => line.ElementAtOrDefault(1) ?? "", line => language.Spell(line[0]));
        if (refused.FirstOrDefault(kind => kind.Key is not ("answer" or "all")) is { } unknown)
            throw new InvalidDataException($"{language.Name}: {unknown.First()} is refused as '{unknown.Key}', not as 'answer' or 'all'.");

        Offensive = [.. refused["all"]];
        HashSet<string> noAnswers = [.. refused["answer"], .. Offensive];
        Common =
        [
            .. Lines("common", "tsv")
                .Select(line => (Spelling: language.Spell(line[0]), Rank: RankOf(line)))
                .Where(word => !noAnswers.Contains(word.Spelling)),
        ];
        // Except also removes duplicates, so a word in both files is listed once.
        Accepted = [.. Words("valid").Concat(Words("added")).SelectMany(line => line).Except(Offensive)];
        Favourites = [.. Words("favourites").SelectMany(line => line)];
        IrregularForms = [.. Words("forms")];
        Numbered = [.. Words("numbered")];
    }

    public static string Folder { get; } = Path.Combine(AppContext.BaseDirectory, "words");

    public Language Language { get; }

    /// <summary>What may be an answer.</summary>
    public IReadOnlyList<(string Spelling, int Rank)> Common { get; }

    /// <summary>What counts when it is swiped.</summary>
    public IReadOnlyList<string> Accepted { get; }

    public HashSet<string> Offensive { get; }

    public HashSet<string> Favourites { get; }

    /// <summary>Each entry is a word followed by its forms that no ending gives away.</summary>
    public IReadOnlyList<string[]> IrregularForms { get; }

    /// <summary>The answers of the numbered levels, each level's main word last.</summary>
    public IReadOnlyList<string[]> Numbered { get; }

    /// <summary>
    /// Fields after the rank are ignored. A missing or unreadable rank stops the build, since
    /// rarity is worked out from it.
    /// </summary>
    private int RankOf(string[] line) => line is [_, var text, ..] && int.TryParse(text, out int rank)
        ? rank
        : throw new InvalidDataException($"{FileName("common", "tsv")}: the line '{string.Join(' ', line)}' has no rank.");

    private string FileName(string list, string extension) => $"{list}-{Language.Name.ToLowerInvariant()}.{extension}";

    private IEnumerable<string[]> Words(string list) => Lines(list).Select(line => Array.ConvertAll(line, Language.Spell));

    /// <summary>
    /// The file is opened only when the result is enumerated, and again for each enumeration, so a
    /// missing file fails there.
    /// </summary>
    private IEnumerable<string[]> Lines(string list, string extension = "txt")
    {
        return File.ReadLines(Path.Combine(Folder, FileName(list, extension)))
            .Where(line => !string.IsNullOrWhiteSpace(line) && line[0] != '#')
            .Select(line => line.Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries));
    }
}
