using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>Grows one pack level by level, always with the best wheel that is left.</summary>
public sealed class PackBuilder
{
    private const double OtherPackCost = 0.5;

    private readonly Lexicon _lexicon;
    private readonly AnswerHistory _history = new();
    private readonly AnswerPicker _picker;
    private readonly List<Wheel> _unused;
    private readonly HashSet<Wheel> _usedInAnyPack;
    private readonly List<GameLevel> _levels = [];

    /// <param name="lexicon">The language's words.</param>
    /// <param name="usedInAnyPack">Shared by the packs of a language, which keep off each other's wheels while they can.</param>
    public PackBuilder(Lexicon lexicon, HashSet<Wheel> usedInAnyPack)
    {
        _lexicon = lexicon;
        _picker = new AnswerPicker(_history);
        _unused = [.. lexicon.Wheels];
        _usedInAnyPack = usedInAnyPack;
    }

    public IReadOnlyList<GameLevel> Levels => _levels;

    public void FillUpTo(int lastLevel, Func<int, Language, LevelShape> curve)
    {
        while (_levels.Count < lastLevel)
            Add(BestAnswersFor(curve(_levels.Count + 1, _lexicon.Language)));
    }

    /// <summary>Adds a level with these answers, the last of which is its main word.</summary>
    public void Add(Word[] answers)
    {
        Word main = answers[^1];
        if (_unused.Find(wheel => wheel.Main.Folded.Order().SequenceEqual(main.Folded.Order())) is { } used)
        {
            _unused.Remove(used);
            _usedInAnyPack.Add(used);
        }

        _history.AddLevel(answers);
        _levels.Add(new GameLevel
        {
            MainWord = main.Folded,
            AnswerWords = [.. InGridOrder(answers[..^1].Select(word => word.Spelling)), main.Spelling],
            ExtraWords =
            [
                .. InGridOrder(_lexicon.WordsWithin(main.Folded)
                    .ExceptBy(answers.Select(word => word.Folded), word => word.Folded)
                    .Select(word => word.Spelling)),
            ],
            MinLength = _lexicon.Language.MinLength(main.Length),
            LevelNumber = _levels.Count + 1,
            Language = _lexicon.Language.Name,
            Difficulty = DifficultyScore.Of(answers),
        });
    }

    private Word[] BestAnswersFor(LevelShape shape)
    {
        (Word[]? Answers, double Cost) best = (null, double.MaxValue);
        foreach (Wheel wheel in _unused.Where(wheel => shape.Takes(wheel.Main.Length) && wheel.Others.Length + 1 >= shape.FewestAnswers))
        {
            if (_picker.Pick(wheel, shape) is not var (answers, cost))
                continue;

            cost += _usedInAnyPack.Contains(wheel) ? OtherPackCost : 0;
            if (cost < best.Cost)
                best = (answers, cost);
        }

        return best.Answers
            ?? throw new InvalidDataException($"{_lexicon.Language.Name}: no wheel is left for level {_levels.Count + 1}, {shape}.");
    }

    // Ordinal, so that the packs do not depend on the collation tables of the machine that builds them.
    private static IEnumerable<string> InGridOrder(IEnumerable<string> words) =>
        words.OrderBy(word => word.Length).ThenBy(word => word, StringComparer.Ordinal);
}
