/*
 * Tells where the game keeps its data, and which machine, language and region it runs on. Main
 * reads the folder while ReadFacts runs on a pool thread. A language, region or model that cannot
 * be found becomes DeviceFacts.Unknown instead of an error.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace Quorvanta.Desktop;

internal static class ThisDevice
{
    /// <summary>The player's data: the system's folder for it, unless QUORVANTA_DATA_FOLDER names another.</summary>
    public static string DataFolder => ChosenFolder is { } chosen
        ? Path.GetFullPath(chosen)
        : Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Quorvanta");

    /// <summary>What the names of the data folder's files begin with: any, unless the player has chosen the folder.</summary>
    public static string[] DataFiles => ChosenFolder is null ? [""] :
    [
        "game.lock", "player.", "services.", "settings.json", "window.txt", "device-id", "notifications", "crash-reports", "images",
        "screenshot", "Share-", .. LanguageHandler.SupportedLanguages,
    ];

    /// <summary>
    /// Read from the environment at each use; an empty variable counts as no choice, like an unset
    /// one.
    /// </summary>
    private static string? ChosenFolder =>
        Environment.GetEnvironmentVariable(Settings.DataFolderVariable) is { Length: > 0 } chosen ? chosen : null;

    /// <summary>Must be asked before the process takes the invariant culture.</summary>
    public static DeviceFacts ReadFacts() => new()
    {
        Language = LanguageOf(CultureInfo.CurrentUICulture),
        Region = RegionOf(CultureInfo.CurrentCulture),
        Culture = CultureInfo.CurrentCulture,
        OperatingSystem = RuntimeInformation.OSDescription,
        Name = Environment.MachineName,
        Model = ReadModel(),
        DeviceClass = "Desktop",
        BuildId = typeof(Game.Startup.GameLoader).Module.ModuleVersionId.ToString("N"),
        MemoryMegabytes = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20),
    };

    /// <summary>
    /// The invariant culture has an empty name and no language to report. For others the region is
    /// dropped first: "pt-BR" gives "Portuguese".
    /// </summary>
    internal static string LanguageOf(CultureInfo culture) =>
        culture.Name == "" ? DeviceFacts.Unknown : CultureInfo.GetCultureInfo(culture.TwoLetterISOLanguageName).EnglishName;

    /// <summary>
    /// Skips the language and takes the first part of two letters: "zh-Hant-TW" gives "TW", while
    /// "fa" and "es-419" give Unknown.
    /// </summary>
    internal static string RegionOf(CultureInfo culture) =>
        culture.Name.Split('-').Skip(1).FirstOrDefault(part => part.Length == 2) ?? DeviceFacts.Unknown;

    private static string ReadModel()
    {
        // Where this file is absent, blank or unreadable, the model is Unknown.
        const string ProductName = "/sys/devices/virtual/dmi/id/product_name";
        try
        {
            return File.Exists(ProductName) && File.ReadAllText(ProductName).Trim() is { Length: > 0 } model ? model : DeviceFacts.Unknown;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return DeviceFacts.Unknown;
        }
    }
}
