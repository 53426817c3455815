/*
 * Exercises the desktop program's dealings with the operating system: which links may be opened,
 * where the window goes, what the device is called and how a second start reaches the first. The
 * link, placement and culture tests are tables of inputs with expected results. The last test
 * plays out a whole hand-over on a real named pipe, with two bad callers connected ahead of the
 * good one.
 */
using System.Globalization;
using System.IO.Pipes;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

public sealed class SystemTests
{
    [Theory]
    [InlineData("https://example.com/a b?x=\"1\"", "https://example.com/a%20b?x=%221%22")]
    [InlineData("mailto:help@example.com", "mailto:help@example.com")]
    [InlineData("market://details/?id=a.b", "market://details/?id=a.b")]
    [InlineData("file:///etc/passwd", null)]
    [InlineData("/usr/bin/xterm", null)]
    [InlineData("javascript:alert(1)", null)]
    [InlineData("--help", null)]
    [InlineData("https://example.com/\nrm", null)]
    [InlineData("", null)]
    public void Only_web_mail_and_store_links_reach_the_system(string link, string? opened) =>
        Assert.Equal(opened, SafeLink.Parse(link)?.AbsoluteUri);

    [Theory]
    [InlineData("exit 0", true)]
    [InlineData("sleep 1; exit 3", false)]
    [InlineData("exec sleep 5", true)]
    public void A_link_is_open_unless_the_opener_fails_soon(string opener, bool isOpen)
    {
        // The script plays the opener. One that fails after a second must still be noticed, so
        // TryOpen has to wait longer than that before it answers true.
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Elsewhere the system itself answers.");
        Assert.Equal(isOpen, LinuxDesktop.TryOpen(new Uri("https://example.com"), "sh", "-c", opener));
    }

    [Theory]
    [InlineData(1080, 1, 100, 100, 50, 400, 700)]
    [InlineData(1080, 1, 2500, 690, 60, 540, 960)] // Left on a screen that is gone.
    [InlineData(704, 1, 100, 780, 32, 360, 640)] // The screen is lower now.
    [InlineData(1008, 1.5, 2500, 704, 48, 513, 912)] // Windows at 150 %: its title bar is 46 pixels high.
    public void The_window_returns_to_its_place_if_that_is_still_on_a_screen(
        int screenHeight, float scale, int leftAt, int x, int y, int width, int height)
    {
        // Only the first row keeps its place. The others get a 9:16 window in the middle of the
        // screen, as 540 x 960 on 1920 x 1080 gives x = (1920 - 540) / 2 = 690 and y = 60. In the
        // third row the remembered window would end at 50 + 960 = 1010, below a screen of 704.
        var remembered = new WindowPlacement(SKRectI.Create(leftAt, 50, 400, screenHeight == 704 ? 960 : 700));

        Assert.Equal(
            SKRectI.Create(x, y, width, height), WindowPlacement.Choose(remembered, [SKRectI.Create(1920, screenHeight)], scale).Bounds);
    }

    [Theory]
    [InlineData("fa-IR", "Persian", "IR")]
    [InlineData("zh-Hans-CN", "Chinese", "CN")]
    [InlineData("tr", "Turkish", "unknown")]
    [InlineData("", "unknown", "unknown")]
    public void Language_and_region_are_named_or_unknown(string culture, string language, string region) =>
        Assert.Equal((language, region), (ThisDevice.LanguageOf(new CultureInfo(culture)), ThisDevice.RegionOf(new CultureInfo(culture))));

    /// <summary>The model, the language and the region may be; the game has words for that.</summary>
    [Fact]
    public void Nothing_that_the_game_relies_on_is_unknown_of_this_machine()
    {
        DeviceFacts facts = ThisDevice.ReadFacts();
        string[] known = [facts.Name, facts.OperatingSystem, facts.DeviceClass, facts.BuildId];
        Assert.DoesNotContain(DeviceFacts.Unknown, known);
        Assert.Equal(Environment.MachineName, facts.Name);
    }

    [Fact]
    public async Task Neither_a_silent_caller_nor_an_endless_one_keeps_a_second_start_from_being_heard()
    {
        DirectoryInfo folder = Directory.CreateTempSubdirectory("quorvanta-");
        // Continuations run elsewhere, so the rest of the test, which disposes the listener, does
        // not run inside the listener's own callback.
        var heard = new TaskCompletionSource<string[]>(TaskCreationOptions.RunContinuationsAsynchronously);
        using (SingleInstance first = SingleInstance.ClaimOrHandOver(folder.FullName, [])!)
        {
            first.Listen(arguments => heard.TrySetResult(arguments), _ => { });
            using NamedPipeClientStream endless = Connect();
            // The write can only fail if the listener stops reading and closes the pipe; otherwise
            // it would block or go through.
            Assert.Throws<IOException>(() => endless.Write(new byte[20_000_000]));
            using NamedPipeClientStream silent = Connect();

            // Null says that another instance holds the folder and has been given the arguments.
            // The first claim, on a fresh folder, is therefore not null.
            Assert.Null(SingleInstance.ClaimOrHandOver(folder.FullName, ["link"]));

            Assert.Equal(["link"], await heard.Task.WaitAsync(TimeSpan.FromMinutes(1)));
        }

        folder.Delete(recursive: true);

        NamedPipeClientStream Connect()
        {
            // The name depends on the folder, so the temporary folder also gives this test a pipe
            // of its own.
            var pipe = new NamedPipeClientStream(".", SingleInstance.PipeName(folder.FullName), PipeDirection.Out);
            pipe.Connect(TimeSpan.FromMinutes(1));
            return pipe;
        }
    }
}
