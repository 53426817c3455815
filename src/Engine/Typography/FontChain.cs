namespace Quorvanta.Engine.Typography;

/// <summary>Font files under the content folder; a character is drawn by the first that has it.</summary>
/// <param name="LatinBaseline">How far the baseline lies below the middle of a line, as a share of the size. Also for pure numbers.</param>
/// <param name="ArabicBaseline">The same for a text with Arabic-script letters.</param>
public sealed record FontChain(IReadOnlyList<string> Files, float LatinBaseline, float ArabicBaseline)
{
    /// <summary>What a text uses until it is given a font.</summary>
    public static FontChain Default { get; } = new(["fonts/Vazirmatn-Medium.ttf"], 0.32f, 0.25f);

    /// <summary>Evens out faces that look larger or smaller than others of the same size.</summary>
    public float Scale { get; init; } = 1;

    /// <summary>Ems added to every space, for a face whose own is too narrow to part words.</summary>
    public float WordSpacing { get; init; }

    /// <summary>The chain to use in place of this one while the stage runs right to left.</summary>
    public FontChain? RightToLeft { get; init; }
}
