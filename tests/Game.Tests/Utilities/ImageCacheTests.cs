/*
 * Checks the picture cache from both sides: what its static calls return, and what they leave on
 * disk and ask of the network. A test starts an empty headless game, sets up a network answer
 * where one is needed, and hands the cache's tasks to the game's Await, which gives back their
 * results. Widths, request counts and the files under the data folder then show whether a picture
 * came from the network or from the cache.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Utilities;

public sealed class ImageCacheTests
{
    private const string Url = "https://a.example/banners/spring.png?size=2";

    [Fact]
    public void A_picture_is_downloaded_once_and_again_only_when_its_file_is_damaged()
    {
        using var game = HeadlessGame.StartEmpty();
        using var surface = SKSurface.Create(new SKImageInfo(3, 2));
        game.Machine.Network.Answer("spring.png", 200, surface.Snapshot().Encode().ToArray());

        Assert.Equal(3, game.Await(ImageCache.LoadAsync(Url, useCache: false))?.Width);
        // Without useCache the picture is returned but leaves no file.
        Assert.False(ImageCache.Exists(Url));
        Assert.Equal(3, game.Await(ImageCache.LoadAsync(Url, useCache: true))?.Width);
        // Served from the file that the previous load stored, so the count stays at two: the
        // uncached load and the first cached one.
        Assert.Equal(3, game.Await(ImageCache.LoadAsync(Url, useCache: true))?.Width);
        Assert.Equal(2, game.Machine.Network.Requests.Count);
        // These share the file name with Url but differ in query, folder or host, so the name
        // alone cannot be the cache key.
        string[] others =
        [
            "https://a.example/banners/spring.png?size=3", "https://a.example/2026/spring.png?size=2", "https://b.example/spring.png",
        ];
        Assert.DoesNotContain(others, ImageCache.Exists);

        // The file still exists but cannot be decoded, so a width of 3 can only come from a new
        // download.
        File.WriteAllText(ImageCache.GetLocalPath(Url)!, "no picture");
        Assert.Equal(3, game.Await(ImageCache.LoadAsync(Url, useCache: true))?.Width);
        Assert.True(ImageCache.Remove(Url));
        Assert.False(ImageCache.Remove(Url));
    }

    /// <summary>
    /// Percent codes hide a parent folder, a slash, a backslash and a zero character; NUL.png is a
    /// reserved device name on Windows.
    /// </summary>
    [Theory]
    [InlineData("https://a.example/")]
    [InlineData("https://a.example/x/%2e%2e")]
    [InlineData("https://a.example/x%2f..")]
    [InlineData("https://a.example/..%2fplayer.db")]
    [InlineData("https://a.example/..%5cplayer.db")]
    [InlineData("https://a.example/a%00b")]
    [InlineData("https://a.example/NUL.png")]
    public void No_address_writes_outside_the_cache_folder(string url)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Machine.Network.Answer("", body: "bytes");

        Assert.True(game.Await(ImageCache.CacheAsync(url)));

        string file = Assert.Single(Directory.GetFiles(game.App.DataFolder, "*", SearchOption.AllDirectories));
        // The dot after images matches either path separator, and the rest allows only lower-case
        // hex digits.
        Assert.Matches(@"^images.[0-9a-f]+$", Path.GetRelativePath(game.App.DataFolder, file));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("not an address")]
    [InlineData("file:///etc/hostname")]
    public void A_malformed_address_is_answered_with_no(string? url)
    {
        using var game = HeadlessGame.StartEmpty();

        Assert.Null(game.Await(ImageCache.LoadAsync(url, useCache: true)));
        Assert.False(game.Await(ImageCache.CacheAsync(url)));
    }

    [Fact]
    public void A_small_file_with_too_many_pixels_is_neither_decoded_nor_kept()
    {
        using var game = HeadlessGame.StartEmpty();
        // Nine million pixels of one colour make a small PNG, so a limit on bytes alone would let
        // it through.
        using var huge = new SKBitmap(3000, 3000, SKColorType.Gray8, SKAlphaType.Opaque);
        huge.Erase(SKColors.Black);
        game.Machine.Network.Answer("spring.png", 200, huge.Encode(SKEncodedImageFormat.Png, 100).ToArray());

        Assert.Null(game.Await(ImageCache.LoadAsync(Url, useCache: true)));
        Assert.False(ImageCache.Exists(Url));
    }
}
