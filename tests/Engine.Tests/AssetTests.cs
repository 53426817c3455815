/*
 * Makes the first load of an asset fail through the BeforeLoad hook, then checks that no user is
 * counted and that the same registration loads once the hook is gone.
 */
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests;

public sealed class AssetTests
{
    [Fact]
    public void An_asset_that_fails_is_not_held_and_can_be_loaded_again()
    {
        using var game = HeadlessGame.StartEmpty();
        AssetLoader assets = game.App.Assets;
        assets.Register("first", () => "1");
        assets.BeforeLoad = _ => Task.FromException(new IOException());

        Assert.Throws<IOException>(() => game.Await(assets.LoadAsync<string>("first")));
        Assert.Equal(0, assets.UsersOf("first"));

        assets.BeforeLoad = null;
        Task<AssetHandle<string>> again = assets.LoadAsync<string>("first");
        // Without the hook the load completes within the call itself.
        Assert.True(again.IsCompleted);
        Assert.Equal("1", game.Await(again).Value);
    }
}
