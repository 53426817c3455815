/*
 * Plays the real program on a virtual display and checks what it shows, plays, prints, returns and
 * leaves in its data folder. Stored data is prepared or read through Rehearsal.OnStoredData only
 * while no game runs on the folder, so the usual order is prepare, start, play, end, read. Where
 * positions must be known beforehand, a headless game is played first, either by Rehearsal or
 * through a Choreography, whose steps are then performed on the real window. For that to fit, both
 * games need the same past and the same calendar.
 */
using System.Diagnostics;
using Quorvanta.Desktop.Notifications;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;
using Quorvanta.Services;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

public sealed class RealWindowTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, each row of a theory included, so no case
    /// sees another's data. Within a case, games, servers and the browser script share this folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    /// <summary>
    /// Runs after the test method has left its using scopes, so the games and servers held there
    /// have ended before their folder goes.
    /// </summary>
    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void The_game_opens_follows_its_window_hears_a_second_start_and_comes_back_where_it_was()
    {
        using var display = new VirtualDisplay();
        // Unlike the 540 by 960 of a first start, so the last assertion cannot pass with a window
        // that merely opened at its default.
        var wide = SKRectI.Create(40, 60, 1200, 700);
        using (var game = new RealGame(display, _folder))
        {
            Assert.Equal(new SKSizeI(540, 960), game.Bounds.Size);
            // IsPainted looks at every fifth pixel both ways, here 108 x 192 = 20736 of them, and
            // wants more than 500 different colours.
            game.WaitForPicture("the garden", picture => IsPainted(picture, SKRectI.Create(540, 960)));

            game.Place(wide);
            // The width is compared first because the picture may still be of the old window, in
            // which the columns from 900 on do not exist.
            game.WaitForPicture(
                "scenery beside the stage", picture => picture.Width == wide.Width && IsPainted(picture, new SKRectI(900, 0, 1200, 700)));

            // The argument with a space must arrive as one, or the count in the first game's
            // output would be 3. The second start exits with 0 instead of opening its own game.
            using var second = new RealGame(display, _folder, ["one", "two words"]);
            Assert.Equal(0, second.WaitForExit());
            game.WaitForOutput("handed over 2 argument(s)");

            // The first game has to end before the third start, which would otherwise hand over to
            // it as the second did.
            Assert.Equal(0, game.Terminate());
            Assert.DoesNotContain("Exception", game.Output, StringComparison.Ordinal);
        }

        using var again = new RealGame(display, _folder);
        Assert.Equal(wide, again.Bounds);
    }

    [Fact]
    public void A_level_swiped_with_a_real_pointer_is_seen_heard_and_saved()
    {
        using var display = new VirtualDisplay();
        string sound = Path.Combine(_folder, "sound.raw");
        var rehearsal = new Rehearsal();
        Rehearsal.OnStoredData(_folder, Rehearsal.MakeNewPlayer);

        using (var game = new RealGame(display, _folder, soundFile: sound))
        {
            rehearsal.WinFirstLevel(game);
            Assert.Equal(0, game.Terminate());
        }

        // Silence is all zeros in the raw samples. The file is read after the game's end, when
        // nothing more is written to it.
        Assert.Contains(File.ReadAllBytes(sound), sample => sample != 0);
        Rehearsal.OnStoredData(_folder, () => Assert.Equal(1, Prefs.GetMainLevel("Persian")));
    }

    [Fact]
    public void Sound_comes_with_a_server_that_starts_late_and_comes_back_after_its_restart()
    {
        using var display = new VirtualDisplay();
        SKPoint letter = new Rehearsal().Letter;
        // Opens the game on the first level, where the letter stands, but leaves the music on,
        // unlike MakeNewPlayer.
        Rehearsal.OnStoredData(_folder, () => Prefs.FirstAskLanguage = true);
        using var game = new RealGame(display, _folder, soundServer: _folder);
        // Makes sure that the game has already looked for a device in vain before a server exists.
        game.WaitForOutput("No sound device");

        // The first round is the late start. Its server is killed at the end of the round, so the
        // second round is the restart, met by the same running game.
        for (int starts = 0; starts < 2; starts++)
        {
            using var server = new SoundServer(_folder);
            game.WaitUntil("a sound", () =>
            {
                game.Tap(letter);
                return server.IsHeard();
            });

            // By now, only the music has not died away.
            Assert.True(server.IsHeard() && server.IsHeard(), "The music has not come back.");
        }
    }

    [Fact]
    public void Under_a_window_manager_the_shortest_click_counts_once()
    {
        using var display = new VirtualDisplay();
        display.StartWindowManager();
        using var machine = new TestMachine { Prepare = _ => GivePast("Persian") };
        using var headless = HeadlessGame.Start(machine);
        var player = new Choreography(headless);
        player.Click("OpenSettings");
        player.Click("Settings/Sound");
        // With the ordinary click before, these make 13. If each switches once, sound that was on
        // ends off; one click lost or counted twice would leave it on.
        for (int clicks = 0; clicks < 12; clicks++)
            player.ClickBriefly("Settings/Sound");
        player.See("Settings/Sound");
        // The same past as the headless machine got, or the recorded steps would meet other
        // screens.
        Rehearsal.OnStoredData(_folder, () => GivePast("Persian"));

        using (var game = new RealGame(display, _folder, startsAt: machine.Clock.GetUtcNow()))
        {
            player.Perform(game);
            Assert.Equal(0, game.Terminate());
        }

        Rehearsal.OnStoredData(_folder, () => Assert.False(Prefs.IsSoundOn));
    }

    [Theory]
    [InlineData("English")]
    [InlineData("Arabic")]
    [InlineData("Turkish")]
    public async Task A_player_signs_in_through_the_browser_to_an_account_service_behind_HTTPS(string language)
    {
        using var display = new VirtualDisplay();
        using var machine = new TestMachine { Prepare = _ => GivePast(language) };
        using var headless = HeadlessGame.Start(machine);

        // Recorded anew for each language, since texts and the places of buttons may differ with
        // it.
        var signIn = new Choreography(headless);
        signIn.Click("OpenSettings");
        signIn.Click("SaveGame");
        signIn.Click("LoginPanel/Google");
        headless.ChooseInBrowser(headless.WaitForBrowser(), "Rose");
        headless.AdvanceUntil(() => !headless.Shows("LoginPanel"), mostSeconds: 60, realTime: true);
        signIn.See("SaveGame", $"signed-in-{language}");

        var services = new LocalServices(
            new ServiceContext(ServiceStore.InMemory(), machine.Clock, machine.Settings.Get, AppOptions.ShippedContent));
        using var server = new HttpsServer(services, _folder);
        await using var pages = new LoopbackServer(services);
        Rehearsal.OnStoredData(_folder, () => GivePast(language));
        // Has to be there before the game starts. The game itself talks to the HTTPS server, while
        // the browser's page comes from the other server over the same services. The path is
        // appended without a slash, so that address must end in one.
        File.WriteAllText(Path.Combine(_folder, Settings.FileName), $$"""
            {
              "Account": { "Address": "{{server.Address}}" },
              "Google": { "AuthorizeUrl": "{{pages.Address}}signin/authorize" }
            }
            """);
        // Runs beside the performance, which cannot get past the sign-in until this task has
        // chosen an identity. Awaiting it later also brings up its exceptions.
        Task browser = Task.Run(() => ChooseIdentityAsync("Rose"));

        using var game = new RealGame(display, _folder, startsAt: machine.Clock.GetUtcNow());
        signIn.Perform(game);
        await browser;
        Assert.DoesNotContain("Exception", game.Output, StringComparison.Ordinal);
    }

    [Fact]
    public void A_running_game_follows_the_player_into_another_time_zone()
    {
        using var display = new VirtualDisplay();
        Rehearsal.OnStoredData(_folder, () => DiagnosticsPreferences.UserDebugMode = true); // The first letter comes after 30 seconds.
        // Must come before the start: SetEnvironment points TZ to the zone file only if that
        // exists, and only then can a later move reach the running game.
        RealGame.MoveTo(hoursEast: -11, _folder);
        using var game = new RealGame(display, _folder);
        game.WaitForOutput("The first screen is shown");

        RealGame.MoveTo(hoursEast: 13, _folder);
        // The game may go on using the zone it has read for this long.
        Thread.Sleep(SystemClock.ZoneLifetime);
        Assert.Equal(0, game.Terminate());

        DateTime due = new ScheduleFile(_folder).Read().Min(letter => letter.Time);
        // Letter times are local clock times, so subtracting the UTC time leaves the zone's offset
        // plus the short delay of the letter. Thirty seconds are under 0.01 hours, well within the
        // tolerance; the old zone would give about -11.
        Assert.Equal(13, (due - TimeProvider.System.GetUtcNow().DateTime).TotalHours, tolerance: 0.1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void When_its_terminal_closes_the_game_saves_and_quits_unless_it_ignores_that_and_plays_on(bool isDisowned)
    {
        using var display = new VirtualDisplay();

        // Said either way, for the tests themselves may run under nohup.
        string command = $"echo $$; exec env --{(isDisowned ? "ignore" : "default")}-signal=HUP {string.Join(' ', RealGame.Command)}";
        // Runs the command in a pudo-terminal and passes on its output at once, keeping no
        // transcript.
        var start = new ProcessStartInfo("script", ["-qfc", command, "/dev/null"])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
        };
        RealGame.SetEnvironment(start, display, _folder, busAddress: null);
        using Process terminal = Process.Start(start)!;
        // The shell prints its own process number first, and exec keeps that number, so it is the
        // game's.
        using var game = Process.GetProcessById(int.Parse(terminal.StandardOutput.ReadLine()!));
        try
        {
            while (terminal.StandardOutput.ReadLine() is { } line && !line.Contains("first frame is shown", StringComparison.Ordinal))
                continue;

            // With its owner gone the pseudo-terminal closes, and the system sends SIGHUP to the
            // game.
            terminal.Kill();
            if (isDisowned)
            {
                // Still running after three seconds means that the signal was ignored. SIGTERM
                // then ends this case too, so both share the checks below.
                Assert.False(game.WaitForExit(TimeSpan.FromSeconds(3)));
                VirtualDisplay.Signal(game.Id, "TERM");
            }

            Assert.True(game.WaitForExit(TimeSpan.FromSeconds(30)), "The game goes on.");
            Assert.True(File.Exists(Path.Combine(_folder, "window.txt")));
            // SQLite removes its write-ahead log when the last connection closes properly; one
            // left behind shows that the game ended without that.
            Assert.False(File.Exists(Path.Combine(_folder, SqliteMedium.FileName + "-wal")), "The store was not closed.");
        }
        finally
        {
            // Disposing a Process does not end the program, so after a failed check the game would
            // play on.
            game.Kill();
        }
    }

    [Theory]
    [InlineData(null, "Quorvanta needs a display")]
    [InlineData("libXext.so.6", "Quorvanta needs the library libXext.so.6")]
    public void Without_a_display_or_its_library_the_game_says_so_and_fails(string? missingLibrary, string sentence)
    {
        using VirtualDisplay? display = missingLibrary is null ? null : new VirtualDisplay();
        using var game = new RealGame(display, _folder, missingLibrary: missingLibrary);

        Assert.Equal(1, game.WaitForExit());
        // RealGame queues the end of each output stream as an empty line, which may even come
        // first; Trim takes it away.
        Assert.StartsWith(sentence, game.Output.Trim(), StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("game.lock", "cannot use its data folder")]
    [InlineData(SqliteMedium.FileName, "could not start")]
    [InlineData("game.lock", null)]
    public void A_start_that_fails_says_so_in_a_box_until_that_is_closed_also_when_its_output_is_on_a_full_disk(
        string blockedFile, string? sentence)
    {
        using var display = new VirtualDisplay();
        // A folder under the file's name keeps the game from opening that file.
        Directory.CreateDirectory(Path.Combine(_folder, blockedFile));
        // Every write to /dev/full fails for lack of space, so in this case the box alone can tell
        // of the failure.
        using var game = new RealGame(display, _folder, outputFile: sentence is null ? "/dev/full" : null);
        if (sentence is not null)
            game.WaitForOutput(sentence);

        // The box stands in the upper half, where the game's window stood too. Without a window manager it gets no keys.
        game.WaitUntil("the box", () => Bottom() is > 0 and < 900);
        // Clicks 30 pixels above the box's lower edge, at 530 if that is at 560, and repeats in
        // case the box was not ready. A black column gives -1 and ends the loop.
        for (int clicks = 0; Bottom() is > 0 and int bottom && clicks < 100; clicks++)
            display.Do($"mousemove 800 {bottom - 30} sleep 0.1 click 1 sleep 0.1");

        Assert.Equal(1, game.WaitForExit());

        int Bottom()
        {
            using SKBitmap middle = display.Picture(SKRectI.Create(800, 0, 1, 1200));
            // The picture is one pixel wide, so the index of a pixel is its row.
            return Array.FindLastIndex(middle.Pixels, pixel => pixel != SKColors.Black);
        }
    }

    /// <summary>Stands in for the desktop's browser, whichever page it is asked to open first.</summary>
    private async Task ChooseIdentityAsync(string identity)
    {
        // SetEnvironment puts this folder first in the game's PATH, so this script is found before
        // the system's own xdg-open.
        string opener = Path.Combine(_folder, "xdg-open"), opened = Path.Combine(_folder, "opened");
        // The address is written under another name and then moved, so that the loop below never
        // reads half of it.
        File.WriteAllText(opener, $"#!/bin/sh\necho \"$1\" >{opened}.part && mv {opened}.part {opened}");
        Process.Start("chmod", ["+x", opener]).WaitForExit();
        while (!File.Exists(opened))
            await Task.Delay(50);
        await HeadlessGame.ChooseInBrowserAsync(new Uri(File.ReadAllText(opened)), identity);
    }

    private static void GivePast(string language)
    {
        // Comes first because later lines build on it. Prefs belong to the game that is current,
        // headless or opened on stored data, so this works for both.
        Rehearsal.MakeNewPlayer();
        Prefs.Language = Prefs.CurrentLanguage = language;
        Prefs.UnlockedLevel = 2; // Past the question about the language.
        Prefs.SetPlayedGame();
        Prefs.ClaimedGift("garden_gift_1");
    }

    /// <summary>A drawn scene has hundreds of colours; an empty window or a bare sky has not.</summary>
    private static bool IsPainted(SKBitmap picture, SKRectI area) =>
        (from x in Enumerable.Range(0, area.Width / 5)
         from y in Enumerable.Range(0, area.Height / 5)
         select picture.GetPixel(area.Left + x * 5, area.Top + y * 5))
        .Distinct().Count() > 500;
}
