namespace Quorvanta.LevelPacks.Building;

/// <summary>What a place in a pack asks of its level.</summary>
/// <param name="Letters">The size of the wheel.</param>
/// <param name="Answers">The number of answers it aims at.</param>
/// <param name="FewestAnswers">The number it settles for.</param>
/// <param name="Gentleness">How strongly rare words are avoided; 1 is the usual.</param>
public sealed record LevelShape(int Letters, int Answers, int FewestAnswers, double Gentleness = 1)
{
    /// <summary>A wheel of one more letter will do as well, if its words are better.</summary>
    public bool MayGrow { get; init; }

    public bool Takes(int letters) => letters == Letters || (MayGrow && letters == Letters + 1);
}
