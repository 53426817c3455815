/*
 * Checks how the loader fetches a window of chapter banners, the requested one and two before it,
 * when requests overlap or pictures fail. BeforeLoad delays or breaks single assets, and UsersOf
 * shows what is still held.
 */
using Quorvanta.Game.Chapters;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Chapters;

public sealed class BannerLoaderTests
{
    /// <summary>
    /// The windows are 1 to 3 and 2 to 4. Banner 2 is still loading for both, so the newer request
    /// has to wait for it, while banner 1 is released.
    /// </summary>
    [Fact]
    public void An_overtaken_request_answers_empty_and_the_newer_one_waits_for_its_loads()
    {
        using var game = HeadlessGame.StartEmpty();
        using ChapterBannerWindowLoader loader = CreateLoader();
        var slow = new TaskCompletionSource();
        game.App.Assets.BeforeLoad = key => key is "Chapter_0001" or "Chapter_0002" ? slow.Task : Task.CompletedTask;

        var first = loader.LoadWindowAsync(3);
        var second = loader.LoadWindowAsync(4);
        game.Frame(5);
        slow.SetResult();

        Assert.Empty(game.Await(first));
        Assert.Equal([2, 3, 4], game.Await(second).Keys.Order());
        Assert.Equal(0, game.App.Assets.UsersOf("Chapter_0001"));
    }

    /// <summary>
    /// The window is 14 to 16. Banner 14 fails and is logged once; a banner without a picture
    /// borrows Chapter_0000.
    /// </summary>
    [Fact]
    public void A_missing_banner_is_the_first_one_and_a_broken_one_is_left_out()
    {
        using var game = HeadlessGame.StartEmpty();
        using ChapterBannerWindowLoader loader = CreateLoader();
        game.App.Assets.BeforeLoad = key => key == "Chapter_0014" ? Task.FromException(new IOException()) : Task.CompletedTask;

        Assert.Equal([15, 16], game.Await(loader.LoadWindowAsync(16)).Keys.Order());
        Assert.Equal(1, game.App.Assets.UsersOf("Chapter_0000"));
        Assert.Contains("Chapter_0014", Assert.Single(game.Errors));
    }

    private static ChapterBannerWindowLoader CreateLoader() =>
        new(index => $"Chapter_{index:0000}", backCount: 2, minIndex: 0, maxIndex: 30);
}
