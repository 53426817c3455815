/*
 * Sorts the arguments into game programs and bench names, then runs the named benches in the order
 * given, or all of them when none is named. Wrong use prints the help and returns 2.
 */
using Quorvanta.Bench;

// Whatever is not an existing file counts as a bench name, so a mistyped path is refused below as
// an unknown bench.
string[] programs = [.. args.Where(File.Exists).Select(Path.GetFullPath)], asked = [.. args.Where(argument => !File.Exists(argument))];
using var window = new WindowBench(programs);
// Ordered, because this sequence is both the default run and the list in the help.
OrderedDictionary<string, Action> benches = new()
{
    ["starts"] = window.MeasureStarts,
    ["rest"] = window.MeasureRest,
    ["tour"] = window.MeasureTour,
    ["headless-tour"] = TourBench.Run,
    ["frames"] = FrameBench.Run,
    ["map"] = MapBench.Run,
    ["rankings"] = LeaderboardBench.Run,
    ["levels"] = LevelBench.Run,
    ["queue"] = EventBench.Run,
    ["analytics"] = AnalyticsBench.Run,
};

if (programs.Length is not (1 or 2) || !asked.All(benches.ContainsKey))
{
    Console.Error.WriteLine($"""
        Measures a published game, and an older one beside it. Needs a display of 1920 × 1080; xvfb-run gives one.
        Leave the focus to the game: no ad opens without it.
          dotnet publish src/Desktop -o artifacts/game
          dotnet run -c Release --project tools/Bench -- artifacts/game/Quorvanta [OLDER/Quorvanta] [{string.Join(' ', benches.Keys)}]
        """);
    return 2;
}

foreach (string name in asked.Length > 0 ? asked : [.. benches.Keys])
    benches[name]();
return 0;
