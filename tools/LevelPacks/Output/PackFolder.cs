/*
 * Writes the packs as JSON below the given path, one folder for each language, and keeps a version
 * number for each pack. Write reads the old versions from LevelsInformation.json, writes both pack
 * files, and then replaces that list with the new versions and counts. A pack whose text is the
 * same as before keeps its version, so running the generator again without changes gives the same
 * output.
 */
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Quorvanta.LevelPacks.Building;
using Quorvanta.LevelPacks.Vocabulary;

namespace Quorvanta.LevelPacks.Output;

/// <summary>The folder from which the game loads its levels.</summary>
public sealed class PackFolder(string path, TimeProvider clock)
{
    /// <summary>
    /// Daily level 1 falls on this day. 2028 is a leap year, so level 60 gets the key 2028-02-29.
    /// </summary>
    private static readonly DateOnly FirstDay = new(2028, 1, 1);

    /// <summary>
    /// Persian, Arabic and Turkish letters stay readable instead of becoming escape codes.
    /// Properties that are null, zero or false are left out of a level.
    /// </summary>
    private static readonly JsonSerializerOptions Json = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
    };

    public void WriteChaptersAndNotices()
    {
        Directory.CreateDirectory(path);
        File.WriteAllText(Path.Combine(path, "MainLevelsInfo.json"), """{"LevelsInfo":[[5,10,15,20],[20,20,20,20]]}""" + "\n");
        foreach (string notice in Directory.EnumerateFiles(Path.Combine(WordLists.Folder, "licences")))
            File.Copy(notice, Path.Combine(path, Path.GetFileName(notice)), overwrite: true);
    }

    public void Write(LanguagePacks packs)
    {
        string folder = Directory.CreateDirectory(Path.Combine(path, packs.Lexicon.Language.Name)).FullName;
        string list = Path.Combine(folder, "LevelsInformation.json");
        // Must be read before the list is overwritten below, since WritePack needs the previous
        // version of each pack.
        Dictionary<string, int> versions = ReadVersions(list);
        object[] entries =
        [
            WritePack("MainLevels", packs.Main, level => level.LevelNumber.ToString()),
            WritePack("DailyLevels", packs.Daily, level => FirstDay.AddDays(level.LevelNumber - 1).ToString("O")),
        ];
        File.WriteAllText(list, JsonSerializer.Serialize(new { Informations = entries }) + "\n");

        object WritePack(string label, IReadOnlyList<GameLevel> levels, Func<GameLevel, string> key)
        {
            // One level a line, so that a change reads well in a diff.
            IEnumerable<string> lines = levels.Select(level => $"\"{key(level)}\":{JsonSerializer.Serialize(level, Json)}");
            string text = "{\"Levels\":{\n" + string.Join(",\n", lines) + "\n}}\n";
            string file = Path.Combine(folder, label + ".json");

            // Two higher, for the game's own data host has given the last one to players as one newer.
            bool isUnchanged = File.Exists(file) && File.ReadAllText(file) == text;
            // A changed pack takes today's number unless the last one is too close: after
            // 202612270, a second change on that day gives 202612272. A pack that is not in the
            // list yet has 0 as its last version, so today's number wins.
            int version = versions.TryGetValue(label, out int last) && isUnchanged ? last : Math.Max(VersionOfToday(), last + 2);
            File.WriteAllText(file, text);
            return new { Lable = label, Version = version, TotalCount = levels.Count };
        }
    }

    /// <summary>The day and a 0: 202612270. So the newest pack wins, whoever made it.</summary>
    private int VersionOfToday() => int.Parse(clock.GetUtcNow().ToString("yyyyMMdd0", CultureInfo.InvariantCulture));

    private static Dictionary<string, int> ReadVersions(string list) => File.Exists(list)
        ? JsonNode.Parse(File.ReadAllText(list))!["Informations"]!.AsArray()
            .ToDictionary(entry => (string)entry!["Lable"]!, entry => (int)entry!["Version"]!)
        : [];
}
