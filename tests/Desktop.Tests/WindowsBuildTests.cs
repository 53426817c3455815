using System.Diagnostics;
using Quorvanta.Headless;

namespace Quorvanta.Desktop.Tests;

/// <summary>The published folder for Windows, run by Wine.</summary>
public sealed class WindowsBuildTests : IDisposable
{
    private const string Wine = "/usr/lib/wine/wine64", WineServer = "/usr/lib/wine/wineserver64";

    /// <summary>In the very start that sets it up, Wine sometimes takes the display for a smaller one.</summary>
    private const string StartScript = $"""
        unset SDL_VIDEO_DRIVER
        export WINEPREFIX="$1/wine" WINEDEBUG=-all WINEDLLOVERRIDES=mshtml= DOTNET_EnableWriteXorExecute=0
        {Wine} wineboot; {WineServer} -k; exec {Wine} "$1/game/Quorvanta.exe"
        """;

    private static readonly string PublishedFolder = Environment.GetEnvironmentVariable("PUBLISHED_GAME") + "-windows";

    /// <summary>No code page of Windows has the letters of both languages.</summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-ışık-بهار-").FullName;

    public void Dispose()
    {
        if (Path.Combine(_folder, "wine") is var windows && Directory.Exists(windows))
            Process.Start("env", [$"WINEPREFIX={windows}", WineServer, "-k"]).WaitForExit();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void A_newcomer_with_Turkish_and_Persian_letters_in_the_path_can_read_the_first_question()
    {
        Assert.SkipWhen(
            !(File.Exists(Wine) && Directory.Exists(PublishedFolder)) && !VirtualDisplay.IsRequired, "Needs Wine and the published game.");
        using var display = new VirtualDisplay();
        using HeadlessGame rehearsed = HeadlessGame.Launch();
        var reader = new Choreography(rehearsed);
        reader.See("SelectLanguage/Arabic/Name", "windows", leeway: 0.05); // Windows smooths letters in a way of its own.

        // Through a link, the game would find the path behind it.
        Process.Start("cp", ["-r", PublishedFolder, Path.Combine(_folder, "game")]).WaitForExit();
        using var game = new RealGame(display, _folder, command: ["sh", "-c", StartScript, "sh", _folder]);
        reader.Perform(game);
    }
}
