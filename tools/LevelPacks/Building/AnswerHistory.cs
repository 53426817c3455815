using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>When and how often a pack has asked for each word.</summary>
public sealed class AnswerHistory
{
    private readonly Dictionary<Word, (int Times, int LastLevel)> _uses = [];
    private int _levels;

    public void AddLevel(IEnumerable<Word> answers)
    {
        _levels++;
        foreach (Word answer in answers)
            _uses[answer] = (_uses.GetValueOrDefault(answer).Times + 1, _levels);
    }

    public bool IsResting(Word word) => _uses.TryGetValue(word, out var use) && _levels - use.LastLevel < Curve.AnswerRest;

    /// <summary>How tired of the word a player is: 0 for a new one, about 1 for one that came often and lately.</summary>
    public double Weariness(Word word)
    {
        if (!_uses.TryGetValue(word, out var use))
            return 0;

        // The first returns weigh most, but the weight never levels off, or a few short words would fill every other grid.
        double often = use.Times / (use.Times + 8.0) + use.Times / 60.0;
        double lately = 20.0 / (_levels - use.LastLevel + 20);
        return (often + lately) / 2;
    }
}
