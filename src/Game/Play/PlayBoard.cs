using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play;

/// <summary>The middle of every play screen: the grid above, the wheel below, and what passes between them.</summary>
public sealed record PlayBoard(BaseWordRegion Grid, Pan Wheel, Fireworks Fireworks)
{
    private const float GridTop = 170;
    private const float GridFoot = 985;

    /// <param name="headroom">What the screen needs between its top row and the grid.</param>
    public static PlayBoard AddTo(SceneObject screen, Func<GridVoices, BaseWordRegion> createGrid, float headroom = 0)
    {
        // The swipe area is added first, so that every button lies in front of it.
        SceneObject swipeArea = screen.AddChild("SwipeArea");
        float margin = Tokens.Space.SafeMargin;
        SceneObject grid = screen.AddChild("Grid").Stretch(margin, GridTop + headroom, margin, GridFoot);
        Pan wheel = AboveFoot("Wheel", Tokens.Wheel.Center.Y).Add<Pan>();

        // The notice lies at the word bubble, where the player is looking, but behind it: the next word may begin before it has faded.
        SceneObject noticePlace = AboveFoot("Notice", Tokens.Wheel.PreviewCenter.Y);
        TextPreview preview = AboveFoot("Preview", Tokens.Wheel.PreviewCenter.Y).Add<TextPreview>();
        LineDrawer drawer = swipeArea.Add(new LineDrawer(wheel, preview));
        Notice notice = noticePlace.Add(new Notice(drawer));
        Compliment compliment = AboveFoot("Compliment", Tokens.Wheel.PreviewCenter.Y - 8).Add(new Compliment(drawer));
        BaseWordRegion region = grid.Add(createGrid(new GridVoices(preview, compliment, notice)));
        SceneObject sky = screen.AddChild("Fireworks").Stretch();
        sky.Sorting = new Sorting(SortingLayers.Content, 1);
        return new PlayBoard(region, wheel, sky.Add<Fireworks>());

        SceneObject AboveFoot(string name, float y) => screen.AddChild(name).At(Anchor.Bottom, 0, y - Stage.DesignHeight);
    }
}
