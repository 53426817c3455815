/*
 * Draws one small picture, red within a blue frame, through an Image component and reads back
 * single pixels of the rendered window. The constructor puts the image into a 400 x 400 mask.
 * Tests change a property of the image and compare Corners, which renders through At and turns
 * four pixels into letters. Baking ahead is tested frame by frame, because there the result
 * appears later than the change.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Engine.Tests;

public sealed class PictureTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly SKImage _picture = RedInBlueFrame();
    private readonly Image _image;

    public PictureTests()
    {
        _image = _game.App.Stage.Root.AddChild("Mask").Sized(400).AddChild("Image").Stretch().Add(new Image { Picture = _picture });
    }

    /// <summary>Near the corners, clockwise from the top right: Blue, Red, Grey, or a dot for nothing.</summary>
    private string Corners => string.Concat(At(180, -180), At(180, 180), At(-180, 180), At(-180, -180));

    public void Dispose()
    {
        // The scene still uses the picture, so the game goes first.
        _game.Dispose();
        _picture.Dispose();
    }

    /// <summary>
    /// Corners begins at the top right, so the left half reads "..BB". A radial fill starts at the
    /// top and runs clockwise even from right to left: 0.75 covers the first three corners.
    /// </summary>
    [Theory]
    [InlineData(FillKind.Horizontal, 0.5f, false, "..BB")]
    [InlineData(FillKind.Horizontal, 0.5f, true, "BB..")]
    [InlineData(FillKind.Radial, 0, false, "....")]
    [InlineData(FillKind.Radial, 0.25f, false, "B...")]
    [InlineData(FillKind.Radial, 0.75f, true, "BBB.")]
    public void A_fill_grows_from_the_start_side_or_clockwise(FillKind kind, float amount, bool rightToLeft, string expected)
    {
        _game.App.Stage.IsRightToLeft = rightToLeft;
        (_image.FillKind, _image.FillAmount) = (kind, amount);

        Assert.Equal(expected, Corners);
    }

    [Fact]
    public void A_picture_can_be_sliced_greyed_and_masked_with_round_corners()
    {
        Assert.Equal("BBBB", Corners);
        _image.SliceCentre = new SKRectI(10, 10, 20, 20);
        // Stretched whole, the frame is 400 / 3 = 133 wide and covers the corners. Sliced, it
        // keeps its narrow width: 20 from the edge is red already, 4 from it still blue.
        Assert.Equal(("RRRR", 'B'), (Corners, At(196, 0)));
        _image.IsGrey = true;
        Assert.Equal("GGGG", Corners);
        (_image.Object.Parent!.ClipsChildren, _image.Object.Parent.ClipCornerRadius) = (true, 150);
        // The rounding is centred at (50, 50), and (180, 180) lies 184 away from that, beyond the
        // radius of 150. The middle of the right side is not rounded.
        Assert.Equal(("....", 'G'), (Corners, At(180, 0)));
    }

    [Fact]
    public void What_bakes_ahead_comes_late_and_stays_through_a_resize()
    {
        _image.BakesAhead = true;
        _game.Frame();
        // In the first frame the bitmap is not ready and nothing is drawn in its place.
        Assert.Equal("....", Corners);
        _game.Frame();
        Assert.Equal("BBBB", Corners);

        _game.Resize(700, 1300);
        // Until a bitmap of the new size is ready, the old one goes on being shown.
        Assert.Equal("BBBB", Corners);

        // The bitmap for the new size is under way, and out of date when it arrives.
        _image.IsGrey = true;
        _game.Frame(3);
        Assert.Equal("GGGG", Corners);
    }

    private static SKImage RedInBlueFrame()
    {
        using var pixels = new SKBitmap(30, 30);
        pixels.Erase(SKColors.Blue);
        pixels.Erase(SKColors.Red, new SKRectI(10, 10, 20, 20));
        return SKImage.FromBitmap(pixels);
    }

    /// <summary>
    /// Takes a point relative to the image's centre, with y downwards, and renders the window anew
    /// on each call, so it sees the latest state.
    /// </summary>
    private char At(float x, float y)
    {
        using SKBitmap window = _game.Picture();
        Vector2 pixel = _game.App.Stage.ToPixels(_image.Object.ToWorld(new Vector2(x, y)));
        SKColor colour = window.GetPixel((int)pixel.X, (int)pixel.Y);
        // Black is asked for first, since it has equal red and blue too and would pass for grey.
        return colour == SKColors.Black ? '.' : colour.Red == colour.Blue ? 'G' : colour.Red > colour.Blue ? 'R' : 'B';
    }
}
