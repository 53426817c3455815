using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests;

public sealed class AssetTests
{
    [Fact]
    public void A_label_with_a_failing_asset_holds_nothing_and_can_be_loaded_again()
    {
        using var game = HeadlessGame.StartEmpty();
        AssetLoader assets = game.App.Assets;
        assets.Register("first", () => "1", "pair");
        assets.Register("other", () => "x");
        assets.Register("second", () => "2", "pair");
        assets.BeforeLoad = key => key == "second" ? Task.FromException(new IOException()) : Wait.Frames(2);

        Assert.Throws<IOException>(() => game.Await(assets.LoadLabelledAsync<string>("pair")));
        Assert.Equal((0, 0), (assets.UsersOf("first"), assets.UsersOf("second")));

        assets.BeforeLoad = null;
        Task<AssetHandle<string>[]> again = assets.LoadLabelledAsync<string>("pair");
        Assert.True(again.IsCompleted);
        Assert.Equal(["1", "2"], game.Await(again).Select(handle => handle.Value));
    }
}
