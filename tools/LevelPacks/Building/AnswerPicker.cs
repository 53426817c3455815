using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>Chooses which of a wheel's words get a row, and says how good a day they make. Lower costs are better.</summary>
public sealed class AnswerPicker(AnswerHistory history)
{
    private const int FewestAnswers = 8;
    private const int FewestExtraWords = 3;

    private const double RarityCost = 6;
    private const double WearinessCost = 0.6;
    private const double SameLengthCost = 0.09;
    private const double MissingAnswerCost = 0.12;
    private const double MainWordWeight = 0.8;
    private const double FavouriteMainBonus = 0.3;
    private const double DerivedMainCost = 0.25;

    // Played against the clock, so the wheel should be taken in at a glance.
    private const double LargeWheelCost = 0.5;

    /// <summary>The answers, the main word last; null when too many of the wheel's words rest on that day.</summary>
    public (Word[] Answers, double Cost)? Pick(Wheel wheel, int day)
    {
        if (history.IsResting(wheel.Main, day))
            return null;

        List<(Word Word, double Cost)> open =
            [.. wheel.Others.Where(word => !history.IsResting(word, day)).Select(word => (word, Cost(word, day)))];
        int aim = FewestAnswers + day % 3;
        int wanted = Math.Min(aim, wheel.WordCount - FewestExtraWords);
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
        if (count < FewestAnswers)
            return null;

        return ([.. picked, wheel.Main], total / picked.Count + MainWordCost(wheel, day) + MissingAnswerCost * (aim - count));
    }

    // Squared: a somewhat rarer word hardly matters, a really rare one does.
    private double Cost(Word word, int day) =>
        RarityCost * word.Rarity * word.Rarity + WearinessCost * history.Weariness(word, day);

    private double MainWordCost(Wheel wheel, int day) =>
        MainWordWeight * Cost(wheel.Main, day)
        + (wheel.IsDerived ? DerivedMainCost : 0)
        + (wheel.Main.Length == Lexicon.MostLetters ? LargeWheelCost : 0)
        - (wheel.Main.IsFavourite ? FavouriteMainBonus : 0);
}
