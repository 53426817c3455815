using System.Text.Json.Serialization;

namespace Quorvanta.Core.Levels;

/// <summary>The revealed letters of one answer row. The JSON names and their order are the stored form.</summary>
public sealed class LineWordProgress
{
    public int NumberOfRevealedLetters => GuessedLetterFormation.AsSpan().Count('1');

    public bool IsCompleted => MainWord.Length > 0 && NumberOfRevealedLetters >= MainWord.Length;

    /// <summary>The row's answer, as the level spells it.</summary>
    [JsonPropertyName("mainWord")]
    public string MainWord { get; set => field = value ?? ""; } = "";

    /// <summary>One character per letter: '1' revealed, '0' hidden.</summary>
    [JsonPropertyName("guessedLetterFormation")]
    public string GuessedLetterFormation { get; set => field = value ?? ""; } = "";

    /// <summary>Older saves only counted the revealed leading letters. New ones write 0.</summary>
    [JsonPropertyName("letterGuessedCount")]
    public int LetterGuessedCount { get; set; }
}
