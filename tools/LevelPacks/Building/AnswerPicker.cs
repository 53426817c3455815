using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>Chooses which of a wheel's words get a row, and says how good a level they make. Lower costs are better.</summary>
public sealed class AnswerPicker(AnswerHistory history)
{
    private const int FewestExtraWords = 3;

    private const double WearinessCost = 0.6;
    private const double SameLengthCost = 0.09;
    private const double MissingAnswerCost = 0.12;
    private const double MainWordWeight = 0.8;
    private const double FavouriteMainBonus = 0.15;
    private const double DerivedMainCost = 0.25;

    /// <summary>The answers, the main word last; null when the wheel cannot fill the shape just now.</summary>
    public (Word[] Answers, double Cost)? Pick(Wheel wheel, LevelShape shape)
    {
        if (history.IsResting(wheel.Main))
            return null;

        List<(Word Word, double Cost)> open =
            [.. wheel.Others.Where(word => !history.IsResting(word)).Select(word => (word, Cost(word, shape)))];
        int wanted = Math.Min(shape.Answers, wheel.WordCount - FewestExtraWords);
        List<Word> picked = [];
        var perLength = new int[Lexicon.MostLetters + 1];
        double total = 0;
        while (picked.Count + 1 < wanted && open.Count > 0)
        {
            // Each further word of one length costs more, so the rows form a staircase instead of a heap of short words.
            (Word word, double cost) = open.MinBy(each => each.Cost + SameLengthCost * perLength[each.Word.Length]);
            total += cost + SameLengthCost * perLength[word.Length]++;
            picked.Add(word);
            open.RemoveAll(each => each.Word.IsFormOfSameWordAs(word));
        }

        int count = picked.Count + 1;
        if (count < shape.FewestAnswers)
            return null;

        return ([.. picked, wheel.Main], total / picked.Count + MainWordCost(wheel, shape) + MissingAnswerCost * (shape.Answers - count));
    }

    // Squared: a somewhat rarer word hardly matters, a really rare one does.
    private double Cost(Word word, LevelShape shape) =>
        shape.Gentleness * word.Rarity * word.Rarity + WearinessCost * history.Weariness(word);

    private double MainWordCost(Wheel wheel, LevelShape shape) =>
        MainWordWeight * Cost(wheel.Main, shape)
        + (wheel.IsDerived ? DerivedMainCost : 0)
        - (wheel.Main.IsFavourite ? FavouriteMainBonus * shape.Gentleness : 0);
}
