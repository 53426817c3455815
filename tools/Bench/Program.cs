using Quorvanta.Bench;

if (args is not [string program] || !File.Exists(program))
{
    Console.Error.WriteLine("""
        Measures a published game. Needs a display; xvfb-run gives one.
          dotnet publish src/Desktop -o artifacts/game
          dotnet run -c Release --project tools/Bench -- artifacts/game/Quorvanta
        """);
    return 2;
}

WindowBench.Run(Path.GetFullPath(program));
TourBench.Run();
FrameBench.Run();
MapBench.Run();
LeaderboardBench.Run();
LevelBench.Run();
EventBench.Run();
AnalyticsBench.Run();
return 0;
