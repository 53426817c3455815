using System.Buffers;
using System.Globalization;
using System.Text;

namespace Quorvanta.Core.Levels;

/// <summary>
/// Folds words, so that a swipe matches an answer whatever its vowel marks, punctuation, case and letter variants.
/// Languages are given by name ("Persian"); one it does not know only loses marks and punctuation.
/// </summary>
public static class WordNormalizeUtil
{
    private const string CommaWithSukun = "\u060C\u0652";
    private const string VowelMarks = "\u064B\u064C\u064D\u064E\u064F\u0650\u0651\u0652\u0653\u0654\u0670";
    private const string Joiners = "\u200C\u0640";
    private const string Punctuation = " \n'`\".{})(\\,~!@#$%^&*_+=-/?|:;<>[]«»×\u061F\u061B";

    private static readonly SearchValues<char> Ignored = SearchValues.Create(VowelMarks + Joiners + Punctuation);
    private static readonly TextInfo TurkishCasing = CultureInfo.GetCultureInfo("tr-TR").TextInfo;

    /// <summary>The one upper-casing of folding, wheel and grid: in Turkish, i becomes İ and ı becomes I.</summary>
    public static string ToUpper(string word, string language) =>
        language == "Turkish" ? TurkishCasing.ToUpper(word) : word.ToUpperInvariant();

    /// <summary>The form in which swipes, answers and extra words are compared during play.</summary>
    public static string NormalizeStringProblematicLanguages(string word, string language) =>
        language is "Persian" or "Arabic" ? NormalizeStringAllLanguages(word, language) : GeneralNormalizer(word, language);

    /// <summary>The form in which a level is validated.</summary>
    public static string NormalizeStringAllLanguages(string word, string language)
    {
        string general = GeneralNormalizer(word, language);
        return language switch
        {
            "Persian" => PersianFullNormalizer(general),
            "Arabic" => ArabicFullNormalizer(general),
            "English" => EnglishFullNormalizer(general),
            "Spanish" => SpanishFullNormalizer(general),
            "Turkish" => TurkishFullNormalizer(general),
            _ => general,
        };
    }

    public static string GeneralNormalizer(string word, string language)
    {
        string letters = WithoutMarksAndPunctuation(word);
        return language switch
        {
            "Persian" => PersianGeneralNormalizer(letters),
            "Arabic" => ArabicGeneralNormalizer(letters),
            "English" or "Spanish" or "Turkish" => ToUpper(letters, language),
            _ => letters,
        };
    }

    public static string PersianGeneralNormalizer(string word) => WithPlainAlef(word)
        .Replace(Letter.Kaf, Letter.Keheh)
        .Replace(Letter.Hamza.ToString(), "")
        .Replace(Letter.WawWithHamza, Letter.Waw)
        .Replace(Letter.YehWithHamza, Letter.FarsiYeh)
        .Replace(Letter.TehMarbuta, Letter.Heh)
        .Replace(Letter.Yeh, Letter.FarsiYeh);

    public static string ArabicGeneralNormalizer(string word) => WithPlainAlef(word)
        .Replace(Letter.Keheh, Letter.Kaf)
        .Replace(Letter.FarsiYeh, Letter.Yeh)
        .Replace(Letter.AlefMaksura, Letter.Yeh);

    public static string PersianFullNormalizer(string word) => word
        .Replace(Letter.AlefWithMadda, Letter.Alef)
        .Replace(Letter.Hamza.ToString(), "")
        .Normalize(NormalizationForm.FormKD);

    public static string ArabicFullNormalizer(string word) => word
        .Replace(Letter.YehWithHamza, Letter.Hamza)
        .Replace(Letter.WawWithHamza, Letter.Hamza)
        .Replace(Letter.TehMarbuta, Letter.Heh)
        .Normalize(NormalizationForm.FormKD);

    public static string EnglishFullNormalizer(string word) => ToUpper(word.Normalize(NormalizationForm.FormKD), "English");

    public static string SpanishFullNormalizer(string word) => ToUpper(word.Normalize(NormalizationForm.FormKD), "Spanish");

    // Composed: Ş is a letter of its own on the wheel. Split into S and a mark, it would let MASA be built from AŞAMA.
    public static string TurkishFullNormalizer(string word) => ToUpper(word.Normalize(NormalizationForm.FormKC), "Turkish");

    private static string WithoutMarksAndPunctuation(string word) =>
        word.AsSpan().ContainsAny(Ignored)
            ? string.Concat(word.Replace(CommaWithSukun, "").Where(c => !Ignored.Contains(c)))
            : word;

    private static string WithPlainAlef(string word) => word
        .Replace(Letter.AlefWithHamzaBelow, Letter.Alef)
        .Replace(Letter.AlefWithHamzaAbove, Letter.Alef)
        .Replace(Letter.AlefWithMadda, Letter.Alef);

    /// <summary>Named, since several of these look alike and right-to-left literals scramble a line of code.</summary>
    private static class Letter
    {
        public const char Hamza = '\u0621';
        public const char AlefWithMadda = '\u0622';
        public const char AlefWithHamzaAbove = '\u0623';
        public const char WawWithHamza = '\u0624';
        public const char AlefWithHamzaBelow = '\u0625';
        public const char YehWithHamza = '\u0626';
        public const char Alef = '\u0627';
        public const char TehMarbuta = '\u0629';
        public const char Kaf = '\u0643';
        public const char Heh = '\u0647';
        public const char Waw = '\u0648';
        public const char AlefMaksura = '\u0649';
        public const char Yeh = '\u064A';
        public const char Keheh = '\u06A9';
        public const char FarsiYeh = '\u06CC';
    }
}
