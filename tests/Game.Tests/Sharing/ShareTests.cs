/*
 * Checks sharing from the request to the sheet: the poster or screenshot is written to the data
 * folder, then the sheet offers to copy or save it. The tests compare those files with what
 * reaches the fake platform's clipboard and pictures folder. They also cover a picture that cannot
 * be made and a panel closed too early. Prefs.InviteCount shows how many shares were counted.
 */
using Quorvanta.Game.Sharing;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Sharing;

public sealed class ShareTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.Start();

    private FakePlatform Platform => _game.Machine.Platform;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_poster_is_shown_copied_and_saved_and_only_its_first_share_counts()
    {
        SharePoster();
        byte[] poster = File.ReadAllBytes(InDataFolder("Share-Fa.jpg"));
        Assert.Equal(new SKSizeI(1080, 1350), SKBitmap.DecodeBounds(poster).Size);

        _game.Tap("ShareSheet/CopyText");
        Assert.Contains(Prefs.Username, Platform.ClipboardText);
        Assert.EndsWith(RemoteConfigController.Instance.ShareConfig.Link, Platform.ClipboardText);
        _game.Tap("ShareSheet/CopyPicture");
        Assert.Equal(poster, Platform.ClipboardPicture);
        _game.Tap("ShareSheet/SavePicture");
        // The second tap must not save a second copy: the folder is expected to hold a single
        // file.
        _game.Tap("ShareSheet/SavePicture");
        _game.Advance(0.6);
        _game.SavePicture("share/saved");
        Assert.Equal(poster, File.ReadAllBytes(Assert.Single(Directory.GetFiles(Platform.PicturesFolder))));
        Assert.EndsWith("Quorvanta-2026-07-15.png", _game.TextIn("ErrorToast"), StringComparison.Ordinal);

        _game.Tap("ShareSheet/Close");
        _game.Advance(1);
        // Closing the sheet has to release the poster, or its picture would stay in memory.
        Assert.Equal(0, _game.App.Assets.UsersOf("Share-Fa"));
        SharePoster();
        _game.Tap("ShareSheet/SavePicture");
        _game.Advance(0.2);
        // The new sheet may save again, which makes two files, but the second share leaves the
        // count at 1.
        Assert.Equal((1, 2), (Prefs.InviteCount, Directory.GetFiles(Platform.PicturesFolder).Length));
    }

    [Fact]
    public void A_screenshot_shows_the_screen_from_before_the_sheet_which_opens_above_the_panel()
    {
        SceneObject panel = _game.Await(_game.Get<IUiManager>().ShowPanel(ViewNames.Settings, ShowOrder.STACK))!.Object;
        panel.AddIconButton("Share", Icons.Share).Object.Add(new InviteFriendBtn(InviteFriendBtn.ShareAction.ShareLeaderBoard));
        _game.Advance(1);
        using SKBitmap before = _game.Picture();

        _game.Tap("Settings/Share");
        _game.Advance(1);

        _game.SavePicture("share/screenshot");
        using var shared = SKBitmap.Decode(InDataFolder("screenshot.png"));
        using SKBitmap now = _game.Picture();
        Assert.Equal(before.Info.Size, shared.Info.Size);
        // The saved picture must match the screen from before the tap and differ from the present
        // one, which has the sheet on it.
        Assert.Equal(Column(before), Column(shared));
        Assert.NotEqual(Column(now), Column(shared));
        _game.Press(Key.Escape);
        _game.Advance(1);
        Assert.Equal((true, false, 1), (_game.CanTap("Settings/Share"), _game.Shows("ShareSheet"), Prefs.InviteCount));

        // Compares a strip of 300 pixels, x 150 and y 330 to 629, instead of the whole picture.
        static SKColor[] Column(SKBitmap picture) => [.. Enumerable.Range(330, 300).Select(y => picture.GetPixel(150, y))];
    }

    [Theory]
    [InlineData("screenshot.png")]
    [InlineData("Share-Fa.jpg")]
    [InlineData("Share-Fa")]
    public void Without_its_picture_the_text_is_shared_alone_and_no_part_of_a_file_stays(string broken)
    {
        // A directory with this name blocks the temporary file, so writing the picture fails. For
        // "Share-Fa" it is the asset load on the next line that fails instead.
        Directory.CreateDirectory(InDataFolder(broken + "~"));
        _game.App.Assets.BeforeLoad = key => key == broken ? throw new IOException("Unreadable.") : Task.CompletedTask;

        if (broken == "screenshot.png")
            ShareController.Instance.ShareWithScreenShot();
        else
            ShareController.Instance.ShareWithPosterImage();
        _game.Advance(1);

        _game.SavePicture("share/text-alone");
        Assert.Equal((true, false, 1), (_game.CanTap("ShareSheet/CopyText"), _game.Shows("SavePicture"), Prefs.InviteCount));
        Assert.DoesNotContain(["screenshot.png", "Share-Fa.jpg"], name => File.Exists(InDataFolder(name)));
    }

    [Fact]
    public void No_sheet_opens_for_a_panel_that_was_closed_while_the_picture_was_written()
    {
        IUiManager ui = _game.Get<IUiManager>();
        _game.Await(ui.ShowPanel(ViewNames.InviteFriends, ShowOrder.STACK));
        _game.Advance(1);
        _game.Tap("InviteFriends/Share");
        // The panel is closed before any game time passes, so the share is still under way.
        ui.HideCurrentPanel();
        _game.Advance(1);
        Assert.False(_game.Shows("ShareSheet"));
        // A dropped share must not block the next: this call waits for a sheet and fails without
        // one.
        SharePoster();
    }

    private string InDataFolder(string name) => Path.Combine(_game.Machine.DataFolder, name);

    private void SharePoster()
    {
        ShareController.Instance.ShareWithPosterImage();
        // The second request comes while the first is under way, as with a double tap, and must
        // neither disturb it nor be counted.
        ShareController.Instance.ShareWithPosterImage();
        _game.WaitFor("ShareSheet");
        _game.Advance(0.7);
    }
}
