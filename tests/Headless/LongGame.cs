/*
 * Scripts a machine's network to answer the level requests with a generated, gzipped JSON pack
 * that repeats one small level under each number.
 */
using System.IO.Compression;
using System.Text.Json;

namespace Quorvanta.Headless;

public static class LongGame
{
    /// <summary>An English player whose level server has a longer pack than the game ships with.</summary>
    public static TestMachine WithChapters(int count)
    {
        // One chapter gives 50 levels and each further one 80, so 3 give 210; a count below 1
        // makes Range throw.
        Dictionary<int, GameLevel> levels =
            Enumerable.Range(1, 50 + 80 * (count - 1)).ToDictionary(number => number, number => new GameLevel
            {
                MainWord = "CAT",
                AnswerWords = ["ACT", "CAT"],
                MinLength = 3,
                LevelNumber = number,
                Language = "English",
            });
        using var archive = new MemoryStream();
        // Disposing the gzip stream writes its trailer, so that must come before ToArray, which
        // still works on the closed stream.
        using (var gzip = new GZipStream(archive, CompressionLevel.Fastest))
            JsonSerializer.Serialize(gzip, new { Levels = levels });

        var machine = new TestMachine { Prepare = _ => Prefs.Language = "English" };
        machine.Network.Answer("LevelsInformation.txt", 200,
            """{"Informations":[{"Lable":"MainLevels","Version":999912300},{"Lable":"DailyLevels","Version":999912300}]}"""u8.ToArray());
        machine.Network.Answer("Levels.json.gz", 200, archive.ToArray());
        return machine;
    }
}
