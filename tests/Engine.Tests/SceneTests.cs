/*
 * Runs scenes in a headless game and checks component callbacks, stage layout, drawing and the
 * counting of asset users. xUnit builds a new instance of the class for each test case, so each
 * case starts with an empty game of its own and disposes it afterwards. The tests hang objects
 * below the stage's root, move time on by frames or by the machine's clock, and compare what the
 * engine did. Diary is the component that writes down its own callbacks for the first test.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Engine.Tests;

public sealed class SceneTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    private SceneObject Root => _game.App.Stage.Root;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_component_hears_its_life_in_order_and_its_work_ends_with_it()
    {
        // The branch does not hang below the root yet, so its leaf hears nothing, not even its
        // creation, until SetParent.
        var branch = new SceneObject("Branch");
        Diary diary = branch.AddChild("Leaf").Add<Diary>();
        Assert.Empty(diary.Lines);

        branch.SetParent(Root);
        _game.Frame();
        // Switching the parent off and on reaches the component in the leaf. It gives a second
        // "enabled" but no second "start".
        branch.SetActive(false);
        branch.SetActive(true);
        diary.Enabled = false;
        // The component is disabled by now, so this frame adds no "update". Quitting and
        // destruction are still heard, without another "disabled".
        _game.Frame();
        _game.Quit();
        branch.Destroy();

        Assert.Equal(
            "created enabled start update resized finally disabled enabled finally disabled quit destroyed",
            string.Join(' ', diary.Lines));
    }

    /// <summary>
    /// At 540 by 960 a stage unit is half a pixel: 100 and 60 units become 50 pixels from the start
    /// edge and 30 from the bottom, which gives (50, 930), or x = 540 - 50 = 490 from right to
    /// left. A window 1920 wide keeps a stage of 540 pixels in its middle, which adds (1920 - 540)
    /// / 2 = 690 to x. An inset of 200 units lifts the corner by 100 pixels: 1060 - 100 - 30 = 930.
    /// </summary>
    [Theory]
    [InlineData(540, 960, false, 0, 50, 930)]
    [InlineData(540, 960, true, 0, 490, 930)]
    [InlineData(1920, 960, false, 0, 740, 930)]
    [InlineData(540, 1400, false, 0, 50, 1370)]
    [InlineData(540, 1060, false, 200, 50, 930)]
    public void A_corner_of_the_stage_follows_window_direction_and_inset(
        int width, int height, bool rightToLeft, float inset, float x, float y)
    {
        SceneObject corner = Root.AddChild("Corner").At(Anchor.BottomStart, 100, -60).Sized(40);
        SceneObject overlay = corner.AddChild("Overlay");
        // Such an object takes the window's place and size instead of its parent's, so it begins
        // at pixel (0, 0) even where the stage leaves margins.
        overlay.CoversWindow = true;
        Stage stage = _game.App.Stage;

        (stage.IsRightToLeft, stage.BottomInset) = (rightToLeft, inset);
        _game.Resize(width, height);

        Assert.Equal(new Vector2(x, y), stage.ToPixels(corner.WorldCentre));
        Assert.Equal(Vector2.Zero, stage.ToPixels(overlay.WorldRect.Location));
        Assert.Equal(new Vector2(width, height), overlay.Size * stage.PixelScale);
    }

    [Fact]
    public void Drawing_only_the_changes_gives_the_same_pixels_as_drawing_everything_and_allocates_nothing()
    {
        // Tiles of 200 units stand 90 apart across and 70 down, so neighbours overlap and a change
        // to one uncovers or hides parts of others.
        SceneObject[] tiles =
            [.. Enumerable.Range(0, 6).Select(i => Root.AddChild("Tile").At(Anchor.Top, 90 * i - 200, 300 + 70 * i).Sized(200))];
        foreach (SceneObject tile in tiles)
            tile.Add(new Image { Picture = _game.App.Assets.Picture("coin") });
        tiles[0].MoveTo(new Vector2(300, 900), 4);
        tiles[1].RotateTo(720, 4);
        tiles[2].FadeTo(0, 0.3f);
        Tween.After(0.2f, tiles[3].Destroy);
        Tween.After(0.3f, () => tiles[4].Sorting = new Sorting(1));
        Tween.After(0.4f, () => tiles[5].SiblingIndex = 0);
        using var window = new SKBitmap(540, 960);
        using var canvas = new SKCanvas(window);
        // Forty frames are 0.67 seconds. The destruction and both changes of order, the last due
        // at 0.4, are over before allocations are counted, while moving and turning go on for 4
        // seconds.
        Play(40);

        long before = GC.GetAllocatedBytesForCurrentThread();
        Play(30);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        using SKBitmap whole = _game.Picture();
        Assert.True(whole.Pixels.Zip(window.Pixels).All(pair => Math.Abs(pair.First.Red - pair.Second.Red) <= 2));
        // Four more seconds end the last tweens. The first draw paints what they changed, and the
        // second must find nothing left to paint.
        _game.Advance(4);
        _game.App.Draw(canvas);
        Assert.True(_game.App.Draw(canvas).IsEmpty);

        void Play(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                _game.Machine.Clock.Advance(TimeSpan.FromSeconds(1 / 60.0));
                _game.App.RunFrame();
                _game.App.Draw(canvas);
            }
        }
    }

    [Fact]
    public async Task An_asset_is_loaded_once_and_let_go_with_its_last_user()
    {
        AssetLoader assets = _game.App.Assets;
        int loads = 0;
        assets.BeforeLoad = _ => Task.FromResult(loads++);
        assets.RegisterTemplate("Card", card => card.AddChild("Face"));

        SceneObject first = await assets.InstantiateAsync("Card", Root);
        // An inactive instance counts as a user too, which is why one user remains after the first
        // is destroyed.
        SceneObject second = await assets.InstantiateAsync("Card", Root, active: false);
        first.Destroy();
        Assert.Equal((1, 1), (loads, assets.UsersOf("Card")));

        second.Destroy();
        Assert.Equal(0, assets.UsersOf("Card"));
    }

    private sealed class Diary : Component
    {
        public List<string> Lines { get; } = [];

        protected override void OnCreated() => Lines.Add("created");

        protected override void OnEnabled()
        {
            Lines.Add("enabled");
            RunWhileEnabled(async disabled =>
            {
                try
                {
                    // The wait is far longer than the test plays, so cancellation is what leads to
                    // the finally block. It comes before OnDisabled, hence "finally" before
                    // "disabled".
                    await Wait.Seconds(100, disabled);
                }
                finally
                {
                    Lines.Add("finally");
                }
            });
        }

        protected override void OnStart() => Lines.Add("start");

        protected override void Update() => Lines.Add("update");

        protected override void OnResized() => Lines.Add("resized");

        protected override void OnDisabled() => Lines.Add("disabled");

        protected override void OnApplicationQuit() => Lines.Add("quit");

        protected override void OnDestroyed() => Lines.Add("destroyed");
    }
}
