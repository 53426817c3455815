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

    /// <summary>How tired of the word a player is: 0 for a new one, towards 1 for one that came often and lately.</summary>
    public double Weariness(Word word) => _uses.TryGetValue(word, out var use)
        ? (use.Times / (use.Times + 8.0) + 20.0 / (_levels - use.LastLevel + 20)) / 2
        : 0;
}
