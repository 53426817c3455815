using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Building;

/// <summary>The two packs of a language.</summary>
public sealed record LanguagePacks(Lexicon Lexicon, IReadOnlyList<GameLevel> Main, IReadOnlyList<GameLevel> Daily)
{
    private const int LevelsWithFirstChoice = 300;

    public static LanguagePacks Build(Language language)
    {
        var lexicon = new Lexicon(new WordLists(language));
        HashSet<Wheel> used = [];
        var main = new PackBuilder(lexicon, used);
        var daily = new PackBuilder(lexicon, used);

        // The best wheels go to the levels that most players see.
        foreach (Word[] answers in lexicon.Opening)
            main.Add(answers);
        main.FillUpTo(LevelsWithFirstChoice, Curve.MainLevel);
        daily.FillUpTo(Curve.DailyLevels, Curve.DailyLevel);
        main.FillUpTo(Curve.MainLevels, Curve.MainLevel);
        return new LanguagePacks(lexicon, main.Levels, daily.Levels);
    }
}
